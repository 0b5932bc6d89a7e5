#pragma once

#include "core/AppLifeListener.h"
#include "core/KeyDelegate.h"
#include "platform/engine/base/WeakRef.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/scene/Sprite.h"
#include "ui/widgets/BackKeyController.h"
#include "ui/widgets/MMenu.h"
#include "ui/widgets/MenuItemText.h"

#include <array>

namespace zu {

/// Holds the nodes of one slide.
class SlidePage : public pelio2d::Sprite {
public:
    static SlidePage* create();
};

/// The introduction of the first run: a modal card of three slides, which only the last one lets the user close.
///
/// There is one layout for all devices and both writing directions. On a screen that shows less than the design height
/// the card shrinks, so that its buttons stay within reach.
class IntroDialog : public pelio2d::ColourLayer, public BackKeyDelegate, public KeyDelegate, public AppLifeListener {
public:
    /// The dialog appears after 1.2 s, with a call of `onShown`. Null on later runs: the user is then told, once, when
    /// the updater has seen another build of the application.
    static IntroDialog* show(Node* parent, SenderCallback onShown, SenderCallback onClose);
    void show();
    bool initDialog();
    /// Only the first call counts.
    void dismiss();

    /// Without a sender there is no analytics event.
    void nextSlide(Object* sender);
    void previousSlide(Object* sender);
    void closeCallback(Object* sender);
    void onGoToGame();
    void onClickGtw(Object* sender);
    void onParentalLock(bool passed);
    static void downloadUpgrade(bool accepted);

    void enableButton();
    void showProgressWheel();
    void hideProgressWheel();

    void onEnter() override;
    void onExit() override;
    bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event) override { return touchBegan(touch, event); }
    bool touchBegan(pelio2d::Touch& touch, pelio2d::Event& event);
    bool onWheel(const pelio2d::Touch&, int) override { return true; }
    bool backPressed() override { return true; }
    bool keyPressed(int) override { return true; }

private:
    static constexpr int slideCount = 3, lastSlide = slideCount - 1;

    static void showUpdateNotice(Node& parent);
    void addCard();
    void addNavigation();
    void addActions(Node& page);
    /// By one slide, forward or back.
    void turn(int step);
    void reveal(MenuItemText* item);
    template <class... Arguments>
    std::function<void(Arguments...)> bind(void (IntroDialog::*method)(Arguments...));

    SenderCallback onClose;
    pelio2d::WeakRef<Node> parentNode;
    pelio2d::Ref<Node> card, activeDot;
    pelio2d::Ref<MMenu> navigation;
    /// Null without any font.
    pelio2d::Ref<MenuItemText> backItem, nextItem, closeItem;
    std::array<pelio2d::Ref<SlidePage>, slideCount> pages;
    int slide = 0;
    float revealDelay = 0;
    bool dismissed = false;
};

} // namespace zu
