/*
 * Plays one animation into a texture that documents draw like any other. The constructor lends GL
 * to the player, wraps the player's texture name in a picture and the picture in a counted
 * texture, and starts the animation from its first frame, repeating. The texture's pointer back to
 * this object also tells whether the animation is released: `release` clears it, and `callBack`
 * looks at it before it calls anything. `dropGl` and `makeGl` switch `hasGl`, and `update` moves
 * the player only while that is set.
 */
#include "pages/DudInstance.h"

#include "animation/gl/HandOver.h"
#include "animation/programs/ShaderCache.h"
#include "animation/shaders/GLPFactory.h"
#include "core/Shared.h"
#include "document/media/MediaCommands.h"
#include "scripting/GILGuard.h"

using DUD::Core;
using pelio2d::ShaderProgram;
using pelio2d::Size;
using pelio2d::Vec2;

namespace {

/// GL belongs to the animation player for a while. Its frames are drawn whole, whatever is clipped around them.
class GlLoan {
public:
    GlLoan() { begin(); }
    ~GlLoan() { end(); }
    GlLoan(const GlLoan&) = delete;
    GlLoan& operator=(const GlLoan&) = delete;

    static void begin()
    {
        DUD::HandOver::toAnimation();
        scissorWasOn = glIsEnabled(GL_SCISSOR_TEST);
        glDisable(GL_SCISSOR_TEST);
    }
    static void end()
    {
        DUD::HandOver::toEngine();
        if (scissorWasOn)
            glEnable(GL_SCISSOR_TEST);
    }

private:
    // Static, because the player gets `begin` and `end` as plain functions without an object.
    // Loans must not nest: a second `begin` would find the scissor test already off, and no `end`
    // would turn it on again.
    inline static bool scissorWasOn = false;
};

/// Shows all animations, for the life of the process. Without its file the engine's own program does, and smooths
/// nothing.
ShaderProgram* dudProgram()
{
    // Made at the first call and kept, also when the choice fell on the standard program.
    static ShaderProgram* const program = [] {
        ShaderProgram* made = GLPFactory::createGLPPLProgram("zuGLP/FolioGLMAA.glp");
        if (!made || !made->link())
            return ShaderProgram::standard(ShaderProgram::Standard::Textured);
        return made;
    }();
    return program;
}

} // namespace

RML::DudInstance::DudInstance(RML& node, const std::string& path) : node(node)
{
    const int retina = zu::Shared::isRetina() ? 2 : 1;
    {
        // The player has no render callbacks yet while it is being constructed, so GL is lent by
        // hand. The block ends the loan before anything else is done.
        const GlLoan loan;
        core = std::make_unique<Core>(path, float(2 * retina));
    }
    core->setRenderCallbacks(GlLoan::begin, GlLoan::end);
    // Both callbacks name the member, not its present function, so a function that a later command
    // sets is found without registering again.
    core->addCallback(
        *new DUD::Callback(DUD::Callback::CALLBACK_TYPE_ENDFRAME, [this](auto*) { callBack(&DudInstance::onEnd); }));
    core->addCallback(*new DUD::Callback(DUD::Callback::CALLBACK_TYPE_EVERYFRAME,
                                         [this](auto*) { callBack(&DudInstance::onEveryFrame); }));

    const Size stage = stageSize();
    picture = pelio2d::Ref<DUD::GLAPLTexture>::adopt(new DUD::GLAPLTexture);
    // A stage of 300 by 200 becomes a picture of 600 by 400 on a retina screen, and stays 300 by
    // 200 elsewhere.
    picture->initWithName(GLuint(core->getTexture()->getName()), int(stage.width) * retina, int(stage.height) * retina);
    texture = pelio2d::Ref<TextureRef>::adopt(TextureRef::fromPelio(picture.get()));
    texture->isDud = true;
    texture->animation = this;
    dudProgramState = pelio2d::ProgramState::create(dudProgram());
    // The stage's own size serves until an "elementSize" command brings the size that is really
    // shown.
    smooth(stage);

    core->setEndAction(Core::END_ACTION_REPEAT);
    core->play(Core::ANIM_SEEK_START, Core::ANIM_SEEK_END);
}

RML::DudInstance::~DudInstance()
{
    release();
}

void RML::DudInstance::release()
{
    // Only the link is cut. The texture itself lives on for those who still hold a reference to
    // it.
    texture->animation = nullptr;
}

bool RML::DudInstance::isReleased() const
{
    return !texture->animation;
}

RML::TextureRef* RML::DudInstance::makeTexture()
{
    texture->retain();
    return texture;
}

Size RML::DudInstance::stageSize() const
{
    return Size(core->getFileHeader().width, core->getFileHeader().height);
}

std::pair<Vec2, Vec2> RML::DudInstance::boundingBox() const
{
    const DUD::Dao& file = *core->getDaoHandler();
    const auto& offset = file.getBoundingOffset(core->getRealLastRenderedFrame() - 1);
    const auto& size = file.getBoundingSize();
    return {{offset.x, offset.y}, {size.x, size.y}};
}

void RML::DudInstance::update(float seconds)
{
    // Time that passes without GL is not made up for later: the player goes on from where it
    // stood.
    if (hasGl)
        core->update(seconds);
    // Done at each update, since the node's scale may have changed. A size with a zero side is
    // left out, as `smooth` divides by both.
    if (elementSize.width && elementSize.height)
        smooth(elementSize);
}

// The name decides what `data` must point at: a `DudRange` for "ab", a `DudCallback` for the two
// callbacks, a `DudElementSize` for "elementSize". The others don't look at it. It is read only
// during the call.
bool RML::DudInstance::command(const std::string& name, void* data)
{
    namespace Commands = Folio::Core::MediaCommands;

    // Some commands draw a frame.
    makeGl();
    if (name == "play") {
        core->resume();
    } else if (name == "stop") {
        core->pause();
    } else if (name == "repeat") {
        core->setEndAction(Core::END_ACTION_REPEAT);
    } else if (name == "norepeat") {
        core->setEndAction(Core::END_ACTION_PAUSE);
    } else if (name == "ab") {
        const auto& range = *static_cast<const Commands::DudRange*>(data);
        // Each end may be open by itself: a first frame of 10 with an unlimited last one plays
        // from 10 to the animation's end.
        const uint32_t first = range.first == range.UNLIMITED ? Core::ANIM_SEEK_START : range.first;
        core->setAB(first, range.last == range.UNLIMITED ? Core::ANIM_SEEK_END : range.last);
        core->seek(first);
    } else if (name == "everyFrameCallback") {
        onEveryFrame = *static_cast<const Commands::DudCallback*>(data);
    } else if (name == "endCallback") {
        onEnd = *static_cast<const Commands::DudCallback*>(data);
    } else if (name == "elementSize") {
        const auto& size = *static_cast<const Commands::DudElementSize*>(data);
        elementSize = {size.x, size.y};
    } else {
        return false;
    }
    return true;
}

/// The program looks half a pixel around, as large as the picture is shown.
void RML::DudInstance::smooth(const Size& shown)
{
    // Half a pixel as a part of the whole picture: 200 units wide at a scale of 2 are 400 pixels,
    // which gives 0.5 / 400 = 0.00125.
    dudProgramState->set("u_blurSize",
                         Vec2(0.5f / (shown.width * node.getScaleX()), 0.5f / (shown.height * node.getScaleY())));
}

void RML::DudInstance::callBack(Function DudInstance::*function)
{
    // The function may replace itself, and may let the document release this animation.
    if (const Function present = isReleased() ? nullptr : this->*function) {
        const GILGuard lock;
        present();
    }
}

void RML::DudInstance::dropGl()
{
    // Going to the background and losing the context may both ask for this. The exchange lets only
    // the first one through, and `makeGl` does the same in the other direction.
    if (!std::exchange(hasGl, false))
        return;
    DUD::GLP::ShaderCache::getInstance().clear();
    core->clearGLResources();
}

void RML::DudInstance::makeGl()
{
    if (std::exchange(hasGl, true))
        return;
    core->initializeGLResources();
    // The player's new texture may have another name. The picture takes it over in place, so
    // textures that documents already hold need not be replaced.
    picture->setTextureName(GLuint(core->getTexture()->getName()));
}
