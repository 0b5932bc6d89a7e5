#pragma once

#include "device/VXWebView.h"
#include "ui/dialogs/Abstract_Dialog.h"

namespace zu {

/// A dialog with the Java side's web view in its middle, 800 x 600 and without a page. A phone shows no view.
class WebViewDialog : public Abstract_Dialog {
public:
    /// Not in the autorelease pool: the caller owns the one reference.
    [[nodiscard]] static WebViewDialog* create();

    void show() { open(); }
    /// The page's "playSound".
    void viewCallback(VXWebView* sender, const VXWebView::Parameters& parameters);

    void onEnter() override;
    void onExit() override;
    virtual void onCloseCallbacks() {}
    virtual void callbacksWithFalse() {}
    virtual void setTouchPriorities(int) {}

private:
    pelio2d::Ref<VXWebView> bridge;
};

} // namespace zu
