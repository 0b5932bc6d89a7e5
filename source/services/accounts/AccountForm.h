#pragma once

#include "platform/engine/widgets/TextField.h"
#include "ui/dialogs/StandardDialog.h"

namespace zu {

class Button9png;

/// What the login and the forgot-password dialog share: input boxes, buttons, and the status line that tells how a
/// request goes.
///
/// Positions are in the body's space. On a phone that is wider than 16:9 the body is too low for the form, so the body
/// and the form's menu items are scaled down.
class AccountForm {
protected:
    enum class Box { Email, Password };

    ~AccountForm() = default;

    void attachTo(StandardDialog& dialog, pelio2d::Menu& menu);
    pelio2d::Node& formBody() const { return *dialog->getBody(); }
    const pelio2d::Size& formSize() const { return formBody().getContentSize(); }

    /// In the middle of the body's width. Null without a font.
    pelio2d::TextField* addBox(Box kind, float y, const pelio2d::RgbColour& iconColour);
    /// A null item is left out.
    void addItem(pelio2d::Node* item, const pelio2d::Vec2& anchor, const pelio2d::Vec2& position);
    static Button9png* makeMainButton(const char* key, SenderCallback action);
    static std::string textOf(const pelio2d::TextField* field) { return field ? field->getString() : ""; }

    /// These take the key of a translation.
    void addStatus(const char* key, float y);
    void showStatus(const char* key);
    void showError(const char* key);
    void showConnecting();

    StandardDialog* dialog = nullptr;
    pelio2d::Ref<Label> statusLabel;

private:
    void setStatus(const Translator::Result& text, const pelio2d::RgbColour& colour);

    pelio2d::Menu* items = nullptr;
};

} // namespace zu
