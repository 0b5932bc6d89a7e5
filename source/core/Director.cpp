/*
 * Passes scene and loop calls on to the engine's shared director. Only the splash screen does work
 * of its own: it clears directly through GL and needs no scene.
 */
#include "core/Director.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"

#include <GLES2/gl2.h>

namespace zu {

void Director::runWithSplashScene(pelio2d::Scene* scene)
{
    pelio2d::Director::shared().runWithScene(scene);
}

void Director::drawSplashScreen()
{
    view = pelio2d::Director::shared().view();
    if (!view)
        return;
    glClearColor(1, 1, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    // The clear fills the back buffer, so nothing shows before this swap.
    view->swapBuffers();
}

void Director::runFrame()
{
    pelio2d::Director::shared().runFrame();
}

void Director::setAnimationInterval(double seconds)
{
    pelio2d::Director::shared().setAnimationInterval(float(seconds));
}

void Director::startLoop()
{
    pelio2d::Director::shared().startLoop();
}

void Director::stopLoop()
{
    pelio2d::Director::shared().stopLoop();
}

} // namespace zu
