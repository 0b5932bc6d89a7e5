/*
 * Covers the screen with a translucent black layer that turns a touch or the back key into one
 * callback. It takes the keys on entering the scene and releases them on leaving.
 */
#include "services/accounts/ScreenFader.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/KeyLayer.h"

namespace zu {

using namespace pelio2d;

ScreenFader* ScreenFader::create(std::function<void()> callback)
{
    auto* fader = pooled(new ScreenFader);
    return fader->initWithColour({0, 0, 0, 168}) && fader->init(std::move(callback)) ? fader : nullptr;
}

bool ScreenFader::init(std::function<void()> callback)
{
    // The parent stands in the centre, so the layer moves back by half the screen: with a centre
    // of (512, 384) it goes to (-512, -384).
    setPosition(-pelio2d::Director::shared().visibleArea().centre());
    fadeCallback = std::move(callback);
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
    return true;
}

void ScreenFader::onEnter()
{
    takeKeys(this, KeyLayer::ProfileChooser);
    ColourLayer::onEnter();
}

void ScreenFader::onExit()
{
    releaseKeys(this);
    stopActions();
    ColourLayer::onExit();
}

bool ScreenFader::onTouchBegan(Touch&, Event&)
{
    // The callback removes this layer, which should first swallow the touch.
    if (Scene* scene = pelio2d::Director::shared().runningScene(); scene && fadeCallback)
        scene->runAction(CallFunc::create(fadeCallback));
    return true;
}

bool ScreenFader::backPressed()
{
    // The callback may remove this layer and its `fadeCallback` with it, so a local copy is
    // called.
    if (const auto callback = fadeCallback)
        callback();
    return true;
}

} // namespace zu
