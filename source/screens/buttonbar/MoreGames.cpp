#include "screens/buttonbar/MoreGames.h"

#include "device/KLocalytics.h"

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
    // MOREGAMES
    onClose();
}

} // namespace zu
