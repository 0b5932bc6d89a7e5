/*
 * Runs the book on frames instead of real time: the constructor fixes Director's step at 1/60 s
 * and has the same updates drive the sound mixer. openView supplies the framebuffer view; colourAt
 * and loseContext work on the view Director holds, so set it first.
 */
#include "desktop/HeadlessHost.h"

#include "desktop/HeadlessView.h"
#include "platform/audio/Mixer.h"
#include "platform/engine/base/Application.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/engine/render/GlResource.h"

#include <cmath>

namespace desktop {

using namespace pelio2d;

HeadlessHost::HeadlessHost(HostOptions options) : DesktopHost(std::move(options))
{
    Director::shared().setFixedStep(1 / 60.0);
    audio::Mixer::shared().start({audio::MixerSettings::Clock::Frames, this->options().audioRecording});
    // The address of this host is the key by which the destructor removes the update again.
    Director::shared().services().addUpdate(static_cast<const void*>(this),
                                            [](float seconds) { audio::Mixer::shared().step(seconds); });
}

HeadlessHost::~HeadlessHost()
{
    Director::shared().services().removeUpdate(static_cast<const void*>(this));
    audio::Mixer::shared().stop();
    Director::shared().setView(nullptr);
}

std::unique_ptr<View> HeadlessHost::openView(const std::string& title, const GlAttributes& attributes)
{
    // onFrameDrawn is looked up at each frame, so it may be set after the view is open.
    auto view = HeadlessView::open(options().width, options().height, attributes, [this] {
        if (onFrameDrawn)
            onFrameDrawn();
    });
    // What an earlier host left alive.
    if (view)
        GlResource::recreateAll();
    return view;
}

void HeadlessHost::frames(int count)
{
    while (count--)
        Director::shared().runFrame();
}

ByteColour HeadlessHost::colourAt(float x, float y) const
{
    const View& view = *Director::shared().view();
    Rect visible = view.visibleArea();
    uint8_t colour[4] = {};
    // Both sides count from the bottom left, so y is not flipped. With a visible origin of 10 and
    // a scale of 2, x = 15.3 gives 10.6 and reads column 10.
    glReadPixels(std::floor((x - visible.origin.x) * view.scaleX()), std::floor((y - visible.origin.y) * view.scaleY()),
                 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, colour);
    return {colour[0], colour[1], colour[2], colour[3]};
}

void HeadlessHost::loseContext()
{
    if (static_cast<HeadlessView*>(Director::shared().view())->renewContext())
        Application::recreateGl();
}

} // namespace desktop
