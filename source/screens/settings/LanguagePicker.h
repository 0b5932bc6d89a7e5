#pragma once

#include "screens/settings/LanguageGrid.h"
#include "ui/dialogs/AlertDialog2.h"

namespace zu {

/// The flags for a finger: in a frame on tablets, filling a large dialog on phones. It asks before it switches.
class LanguagePicker : public LanguageGrid {
public:
    /// Anchored at its centre.
    static LanguagePicker* create();
    /// The tablet's layout.
    bool init() override;
    bool initPhone();
    void loadLanguages() { readLanguages({"en", "en_XX"}); }
    void languageButtonCallback(pelio2d::Object* sender) override;

private:
    void addGrid(pelio2d::Menu& menu, const Layout& layout, const pelio2d::Size& grid);
    bool isOutsideFrame(const pelio2d::Node& flag) const;

    /// Null on phones.
    pelio2d::Ref<pelio2d::Node> background;
};

/// Asks whether to change to the language whose flag it shows.
///
/// The callback hears the answer, and then false once more when the dialog closes.
class LanguageConfirmDialog : public AlertDialog2 {
public:
    static LanguageConfirmDialog* create(Callback callback, const std::string& code);
    void initContent(Callback callback, const std::string& code);
};

/// A phone's screen of flags.
class LanguageDialogMobile : public StandardDialogLarge {
public:
    static LanguageDialogMobile* create();
    void initContent();
};

} // namespace zu
