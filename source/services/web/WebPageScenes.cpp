/*
 * Shows one local page over a white layer and puts sound, settings and keys in order when the
 * scene is left. Entering shows the progress wheel, creates the page's node at the size of the
 * view's frame and takes the keys; leaving hides the wheel and releases the keys. The ways back to
 * the menu all go through WebViewNode::goToMenu.
 */
#include "services/web/WebPageScenes.h"

#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "device/ProgressWheel.h"
#include "platform/audio/SimpleAudio.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/widgets/Menu.h"
#include "platform/java/Java.h"
#include "sound/SoundsController.h"
#include "sound/VolumeKeys.h"
#include "ui/widgets/KeyLayer.h"
#include "ui/widgets/MenuItemText.h"
#include "ui/widgets/Mirroring.h"

namespace zu {

using namespace pelio2d;

namespace {
constexpr int simpleAudioType = 0;
}

Scene* WebPageLayer::sceneAround(WebPageLayer* layer)
{
    Scene* scene = Scene::create();
    // The scene holds the layer from here on; the pool gives up the reference that came from new.
    scene->addChild(pooled(layer));
    return scene;
}

void WebPageLayer::onEnter()
{
    Layer::onEnter();
    addChild(ColourLayer::create({255, 255, 255, 255}));
    ProgressWheel::show(false);
    page = Ref<WebViewNode>::adopt(WebViewNode::createWithFile(pelio2d::Director::shared().view()->frameSize(), file));
    page->setScroll(true);
    // The desktop's Java side sends this when its browser has failed, and the page's close button with it.
    page->addCallback("closeFailedView", [](VXWebView*, VXWebView::Parameters) { WebViewNode::goToMenu(); });
    addChild(page);
    if (!Java::vm())
        addCross();
    takeKeys(this, KeyLayer::Scene);
}

void WebPageLayer::addCross()
{
    const pelio2d::Director& director = pelio2d::Director::shared();
    // The cross is centred 60 units in from both edges: a visible area that ends at (1024, 768)
    // gives (964, 708), before mirroring.
    const Vec2 corner = director.visibleArea().topRight() - Vec2(60, 60);
    MenuItemText* cross = MenuItemText::create(
        std::string("\uF00D"), [](Object*) { WebViewNode::goToMenu(); }, {96, 96}, 60, colours::grey, fonts::icons);
    if (place(*place(*this, Menu::create(), {}), cross, mirrored(corner, director.windowSize().width)))
        cross->setName("close");
}

bool WebPageLayer::backPressed()
{
    if (!Java::vm())
        WebViewNode::goToMenu();
    return true;
}

void WebPageLayer::onExit()
{
    Layer::onExit();
    ProgressWheel::hide();
    // Only this audio type gets its effects volume back from the settings here.
    if (Shared::getAudioType() == simpleAudioType)
        audio::SimpleAudio::shared().setEffectsVolume(storedVolume(keys::effectsVolume));
    UserDefaults::setBool(keys::inHtml, false);
    // Written out at once, so the cleared flag is stored even if the application ends soon
    // afterwards.
    UserDefaults::flush();
    SoundsController::shared()->resumeBackgroundMusic();
    releaseKeys(this);
}

} // namespace zu
