/*
 * Sets up the shared web view for the page of more games and opens it over the running scene.
 */
#include "screens/buttonbar/MoreGames.h"

#include "device/KLocalytics.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"
#include "services/web/WebViewReact.h"

namespace zu {

MoreGames MoreGames::create(std::function<void()> onClose)
{
    MoreGames page;
    page.onClose = std::move(onClose);
    return page;
}

void MoreGames::show(const std::string& productId) const
{
    KLocalytics::tagEvent("Main Menu Click", "action", "More Games Clicked");
    // The view is a shared instance, so each call sets parent, game, page and callback again
    // before showSoon.
    WebViewReact* view = WebViewReact::getInstance();
    view->setParent(pelio2d::Director::shared().runningScene());
    view->setSelectedGame(productId);
    view->setView("more-games");
    view->setOnHideCallback(onClose);
    view->showSoon();
}

} // namespace zu
