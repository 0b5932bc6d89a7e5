/*
 * Sets up the engine's shared director: a view if none exists yet, the design size, picture scale
 * and frame rate, then the first sprite sheet. The steps build on each other, since the scale
 * follows from the retina mode, which follows from the view's frame height. getDirectorInstance
 * hands out a different object, the game's own director, made at the first call and kept until the
 * process ends.
 */
#include "core/Director.h"
#include "core/Shared.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/SpriteSheets.h"

#include <stdexcept>

namespace zu {

zu::Director* Shared::getDirectorInstance()
{
    static auto* director = new zu::Director;
    return director;
}

void Shared::initPLDirector()
{
    constexpr float smallScreen = 768, largePictures = 1536;
    constexpr double framesPerSecond = 60;

    auto& director = pelio2d::Director::shared();
    if (!director.view())
        director.setView(pelio2d::View::create(getGameName()));
    if (!director.view())
        throw std::runtime_error("there is no screen to draw on");
    director.view()->setDesignSize(pelio2d::View::standardDesign);
    // A height of exactly 768 still counts as small. The next line reads the mode back: retina
    // gives a scale of 1536 / 768 = 2.
    setRetinaMode(retinaAllowed && director.view()->frameSize().height > smallScreen);
    director.setContentScale(isRetina() ? largePictures / smallScreen : 1);
    director.setAnimationInterval(1 / framesPerSecond);
    loadSpritesToCache();
}

void Shared::loadSpritesToCache()
{
    pelio2d::SpriteSheets::add("images/general1.plist");
}

} // namespace zu
