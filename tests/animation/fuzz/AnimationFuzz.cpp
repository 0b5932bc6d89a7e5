#include "File.h"
#include "Screen.h"
#include "animation/Core.h"
#include "animation/gl/HandOver.h"

#include <cstdlib>

namespace {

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

extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    openScreen(BOOK_TEST_PACKAGE);
    return 0;
}

/// Any file plays or is refused, and leaves no GL object behind.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size)
{
    File file(data, size);
    try {
        play(file.path());
    } catch (const DUD::Exception&) {
    } catch (const KBF::Exception&) {
    }
    if (texturesLeft())
        std::abort();
    return 0;
}
