#include "File.h"
#include "animation/Core.h"
#include "animation/gl/HandOver.h"
#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/package/Package.h"

#include <cstdlib>

namespace {

void start()
{
    static desktop::HeadlessHost& host = *new desktop::HeadlessHost({64, 64, 160, "en", "", "", ""});
    pelio2d::Package::setFolder(BOOK_TEST_PACKAGE "/");
    pelio2d::Director::shared().setView(pelio2d::View::create("fuzz"));
    host.frames(1);
}

void play(const std::string& path)
{
    DUD::HandOver gl;
    // Drawing is not what is tested here, so all pictures are small.
    DUD::Dao dao(path);
    dao.open();
    float side = std::max(dao.getBoundingSize().x, dao.getBoundingSize().y);
    DUD::Core core(path, side > 64 ? 64 / side : 1);
    core.setEndAction(DUD::Core::END_ACTION_REPEAT);
    core.play(0, DUD::Core::ANIM_SEEK_END);
    for (int frame = 0; frame < 8; ++frame)
        core.update(1e9f);
    core.setAnimSet("middle");
    core.setVisibilitySet("bare");
    core.setColorPalette("night");
}

/// Of those made since the last call. Names are counted upwards.
bool texturesLeft()
{
    static GLuint before = 0;
    GLuint next;
    glGenTextures(1, &next);
    glDeleteTextures(1, &next);
    bool left = false;
    for (GLuint name = before + 1; before && name < next; ++name)
        left |= glIsTexture(name);
    before = next;
    return left;
}

} // namespace

/// Any file plays or is refused, and leaves no GL object behind.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size)
{
    static const bool started = (start(), true);
    File file(data, size);
    try {
        play(file.path());
    } catch (const DUD::Exception&) {
    } catch (const KBF::Exception&) {
    }
    if (!started || texturesLeft())
        std::abort();
    return 0;
}
