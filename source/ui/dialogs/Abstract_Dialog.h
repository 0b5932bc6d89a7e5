#pragma once

#include "core/KeyDelegate.h"
#include "platform/engine/scene/Layer.h"
#include "ui/widgets/BackKeyController.h"

#include <functional>

namespace zu {

/// Base of modal dialogs: while one is open, no touch and no key reaches what lies below it.
///
/// Any callback of a dialog may close it, close all dialogs or replace the scene; the dialog lives until the handler
/// that called back has returned.
class Abstract_Dialog : public pelio2d::Layer, public BackKeyDelegate, public KeyDelegate {
public:
    /// Runs in `close`, while the dialog is still on the screen.
    void setCloseCallback(std::function<void()> callback) { closeCallback = std::move(callback); }
    using BackKeyDelegate::getKeypadPriority;

    /// Does nothing when the dialog is not open.
    virtual void close();
    virtual void open();
    bool backPressed() override;
    bool keyPressed(int code) override { return true; }

    void onEnter() override;
    void onExit() override;
    bool onTouchBegan(pelio2d::Touch&, pelio2d::Event&) override { return true; }
    bool onWheel(const pelio2d::Touch&, int) override { return true; }

private:
    std::function<void()> closeCallback;
    bool closing = false;
};

} // namespace zu
