/*
 * Chooses the product that the more games button advertises, and opens the pages and addresses
 * behind the bar's buttons. For parents goes through the parental gate first, more games opens
 * directly; both pages get a callback that enables the menu, which the press had disabled. The
 * cross-promotion runs on const_: promoAnimation sets it from a response and may show the item,
 * and lockParent and onParentalLock open the product it stands for.
 */
#include "core/Shared.h"
#include "device/KLocalytics.h"
#include "device/NativeManager.h"
#include "network/http/Addresses.h"
#include "platform/engine/base/Host.h"
#include "platform/engine/base/WeakRef.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "screens/buttonbar/MoreGames.h"
#include "screens/buttonbar/StandardButtons.h"
#include "services/web/ForParents.h"
#include "services/web/WebViewReact.h"
#include "ui/dialogs/ParentalLock.h"

#include <algorithm>
#include <cstdlib>
#include <set>

namespace zu {

using namespace pelio2d;

namespace {

struct Product {
    std::string id, icon;
    bool isPromoted, isBook, isInstalled;
};
using Products = std::vector<Product>;

// A product counts as installed when the device can open its URL scheme.
bool isInstalled(const Value& product)
{
    return NativeManager::shared()->canOpenUrl(product["urlscheme"].asText());
}

std::set<std::string> bookIds()
{
    const Value list = Addresses::all()["books"];
    std::set<std::string> ids;
    for (size_t i = 0; i < list.size(); i++)
        ids.insert(list[i].asText());
    return ids;
}

Products notInstalled(Products::const_iterator begin, Products::const_iterator end)
{
    Products result;
    std::copy_if(begin, end, std::back_inserter(result), [](const Product& one) { return !one.isInstalled; });
    return result;
}

/// The first group that has a member: for a book the books that are not installed, then promoted products that are
/// not, the others that are not, the promoted ones, all.
Products bestCandidates(Products all, bool forBook)
{
    const auto booksEnd = std::partition(all.begin(), all.end(), [](const Product& one) { return one.isBook; });
    // Copied now, because the next partition reorders the products and booksEnd then no longer
    // marks the books.
    const Products books = forBook ? notInstalled(all.begin(), booksEnd) : Products();
    // A promoted book falls behind promotedEnd, among the others.
    const auto promotedEnd =
        std::partition(all.begin(), all.end(), [](const Product& one) { return one.isPromoted && !one.isBook; });
    for (const Products& group : {books, notInstalled(all.begin(), promotedEnd), notInstalled(promotedEnd, all.end()),
                                  Products(all.begin(), promotedEnd)})
        if (!group.empty())
            return group;
    // Reached when all products are installed and none but books is promoted. So a list with
    // members never gives an empty result, and pickMoreGamesIcon can divide by its size.
    return all;
}

/// By the state of the cross-promotion, 1 or 2.
Value promotedProduct(int state)
{
    // State 1 is element 0, so callers rule out states other than 1 and 2 first.
    return Addresses::all()["promoted"][state - 1];
}

void openAddress(const char* key)
{
    Host::current()->openUrl(Addresses::all()[key].asText());
}

} // namespace

Sprite* StandardButtons::pickMoreGamesIcon()
{
    const std::set<std::string> books = bookIds();
    const Value list = Files::properties("zulists/Promo.plist");
    Products products;
    for (const std::string& id : list.keys())
        products.push_back(
            {id, list[id]["icon"].asText(), list[id]["promo"].asBool(), books.count(id) > 0, isInstalled(list[id])});
    if (products.empty())
        return nullptr;

    const Products candidates = bestCandidates(std::move(products), books.count(Shared::getGameId()));
    const Product& chosen = candidates[size_t(lrand48()) % candidates.size()];
    Sprite* icon = Sprite::create("icons/" + chosen.icon + ".png");
    if (icon)
        icon->setName(chosen.id);
    return icon;
}

// The gate may outlast the bar, so its answer is dropped once the bar is gone.
void StandardButtons::showParentalLockForParents(Object*)
{
    ParentalLock::ask(ParentalLock::Section::ForParents,
                      whileAlive(this, [this](bool passed) { onParentalLockForParents(passed); }));
}

// A refusal ends here, so the menu is enabled at once; after a pass that is left to the page's
// callback.
void StandardButtons::onParentalLockForParents(bool passed)
{
    if (passed)
        openForParents();
    else
        enableMenu();
}

void StandardButtons::openForParents()
{
    ForParents::create(whileAlive(this, [this] { enableMenu(); }))->show();
}

void StandardButtons::openMoreGames(Object* sender)
{
    const auto* item = dynamic_cast<Node*>(sender);
    MoreGames::create(whileAlive(this, [this] { enableMenu(); })).show(item ? item->getName() : "");
}

void StandardButtons::closeWebView()
{
    if (WebViewReact::isInitiated())
        WebViewReact::getInstance()->removeWebView();
}

void StandardButtons::moreGamesWin()
{
    openAddress("storeSearch");
}

void StandardButtons::forParentsWin()
{
    openAddress("maker");
}

void StandardButtons::promoAnimation(AsyncURLRequest*, const std::string& response, int, int statusCode)
{
    constexpr int promotionTag = 246810, ok = 200;
    // atoi gives 0 for text that does not start with a number, and 0 promotes nothing.
    const_ = std::atoi(response.c_str());
    logLine("Cross-promotion: response code %i, state %i", statusCode, const_);
    MenuItem* item = button(promotionTag);
    if (statusCode != ok || !item)
        return;
    // State 1 keeps the item's own pictures and shows it if the product is not installed.
    if (const_ == 1 && !isInstalled(promotedProduct(1)))
        item->setVisible(true);
    // State 2 needs no such test, since onParentalLock can open a product that is installed. The
    // remainder is 0 or 1, so the pictures are 1.png and 1_hover.png or 2.png and 2_hover.png.
    if (auto* pictures = dynamic_cast<MenuItemSprite*>(item); pictures && const_ == 2) {
        const std::string name = "images/newapp/" + std::to_string(lrand48() % 2 + 1);
        pictures->setNormalImage(Sprite::create(name + ".png"));
        pictures->setSelectedImage(Sprite::create(name + "_hover.png"));
        pictures->setVisible(true);
    }
}

void StandardButtons::lockParent(Object*)
{
    ParentalLock::ask(ParentalLock::Section::Store, onParentalLock);
}

void StandardButtons::onParentalLock(bool passed)
{
    if (!passed)
        return;
    KLocalytics::tagEvent("Cross Promo", "Cross Promo - Download", "succesful");
    if (const_ != 1 && const_ != 2)
        return;
    const Value product = promotedProduct(const_);
    // An installed product in state 2 opens through its URL scheme; state 1 leads to the store in
    // either case.
    NativeManager::shared()->openUrl(product[const_ == 2 && isInstalled(product) ? "urlscheme" : "store"].asText());
}

} // namespace zu
