/*
 * Sets up the shared web view for the parents' page: it gets its parent, its page and the callback
 * first, and is shown last.
 */
#include "services/web/ForParents.h"

#include "device/KLocalytics.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"
#include "services/web/WebViewReact.h"

namespace zu {

using namespace pelio2d;

std::unique_ptr<ForParents> ForParents::create(std::function<void()> callback)
{
    auto opener = std::make_unique<ForParents>();
    opener->callback = std::move(callback);
    return opener;
}

void ForParents::show()
{
    KLocalytics::tagEvent("Main Menu Click", "action", "For Parents Clicked");
    WebViewReact* view = WebViewReact::getInstance();
    // Looked up on each call, so the page opens over whatever scene is running then.
    view->setParent(Director::shared().runningScene());
    view->setView("for-parents");
    view->setOnHideCallback(callback);
    view->showSoon();
}

} // namespace zu
