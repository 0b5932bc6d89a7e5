#pragma once

#include "desktop/DesktopHost.h"
#include "platform/engine/base/Colour.h"

namespace desktop {

/// A host without a window: the book draws with real OpenGL ES 2.0 into a framebuffer.
///
/// Tests of every module use it to get a GL context:
///
///     desktop::HeadlessHost host;                           // 1366 x 768
///     Director::shared().setView(View::create("test"));     // or Application::start(host)
///     Director::shared().runWithScene(scene);
///     host.frames(2);                                       // each 1/60 s, whatever the clock says
///     host.picture().pixels()                               // what was drawn
///
/// Sound keeps step with the frames too, and is heard only by `HostOptions::audioRecording`.
///
/// Link with `host`. One host lives at a time. It may follow another in the same process: whatever still lives then
/// finds its textures and programs in the new context.
class HeadlessHost : public DesktopHost {
public:
    explicit HeadlessHost(HostOptions options = {});
    ~HeadlessHost() override;

    void frames(int count);
    /// One pixel of the picture: design units, origin at the bottom left.
    pelio2d::ByteColour colourAt(float x, float y) const;
    /// Throws the context away, as a phone does in the background, and goes on in a new one.
    void loseContext();

    /// Null, after a log line, when the driver has no OpenGL ES 2.0.
    std::unique_ptr<pelio2d::View> openView(const std::string& title, const pelio2d::GlAttributes& attributes) override;
};

} // namespace desktop
