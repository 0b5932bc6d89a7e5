#pragma once

#include "platform/engine/widgets/Menu.h"
#include "screens/settings/KavoListView.h"

#include <set>

namespace zu {

/// What the language pickers share: a scrolling grid of flags with the languages' names, and the switch itself.
///
/// "zulists/Languages.plist" gives the languages and their order; "KavoInfo.plist" says which of them the book ships.
/// The tag of a flag is its index in `languages`.
class LanguageGrid : public pelio2d::Node {
public:
    virtual void languageButtonCallback(pelio2d::Object* sender) = 0;
    /// Stores the choice and goes to the main menu. English stands in for a language without texts.
    void setLanguage(const std::string& code);

protected:
    struct Language {
        std::string code, name;
    };
    struct Layout {
        const char* flagFolder;
        float flagSide;
        int columns;
        float margin, rowHeight;
        /// Of the first row's centres, below the top.
        float flagDepth, nameDepth;
        float nameSize;
        pelio2d::Size nameBox;
        /// Right-to-left, the grid moves by this to make room for the scroll bar.
        float rtlShift;
    };

    /// These codes in the book's list allow no language.
    void readLanguages(const std::set<std::string>& ignored);
    /// The screen below the header of a large dialog.
    void fillLargeDialog();
    /// Of a grid on a large dialog.
    float largeGridHeight(const Layout& layout) const;
    /// A list of the picker's size, with a bar on a grey track when the grid is higher. Returns the width that is left.
    float addLargeList(float gridHeight);
    void makeList(const pelio2d::Size& size);
    /// Flags go into the menu; the menu and the names go into the parent. Returns the flags.
    std::vector<pelio2d::Ref<pelio2d::Node>> addFlags(pelio2d::Node& parent, pelio2d::Menu& menu, const Layout& layout,
                                                      const pelio2d::Size& grid, const std::string& hiddenCode = "");
    /// The offered language that is being read. The device may name another region, as in "en" or "en_US" for "en_GB".
    std::string currentCode() const;
    /// The code of a tapped flag, after a click. Empty when the picker is busy or the language is the current one; else
    /// the picker is busy from now on.
    std::string accept(const pelio2d::Object* flag);

    std::vector<Language> languages;
    bool ready = true;
    pelio2d::Ref<KavoListView> list;
};

} // namespace zu
