/*
 * Reads the product's property list and derives from it what differs between products. The readers
 * go through `newestList`, which chooses between an update's list and the package's.
 * `readProperties` copies the main values into `Shared`, and the last two functions here consult
 * those copies, so it has to run before them.
 */
#include "core/Product.h"

#include "core/Shared.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <stdexcept>

namespace zu {

using pelio2d::Files;
using pelio2d::Value;

namespace {

constexpr auto listName = "KavoInfo.plist";
const std::vector<const char*> requiredKeys{"GameName", "LevelsCount", "GameId"};
constexpr auto firstBook = "book.lanterns", pageOfFirstBook = "rml/page10.rml";
constexpr auto productWithPlainMoves = "5";

/// Null when there is none.
const char* missingKey(const Value& list, const std::vector<const char*>& keys)
{
    for (const char* key : keys)
        if (!list.has(key))
            return key;
    return nullptr;
}

std::string propertyOr(const char* key, const std::string& older)
{
    // A key that is present wins even when its text is empty; the older value stands in for a
    // missing key only.
    const Value properties = Product::properties();
    return properties.has(key) ? properties[key].asText() : older;
}

} // namespace

Value Product::newestList(const std::string& name, const std::vector<const char*>& requiredKeys)
{
    const std::string path = Files::fullPath(name);
    const Value newest = Files::properties(path);
    const char* key = missingKey(newest, requiredKeys);
    // A path that begins with a slash lies outside the package; one within it is relative, such as
    // "assets/KavoInfo.plist".
    const bool isDownloaded = path.compare(0, 1, "/") == 0;
    // The package's own list is returned even when it is incomplete, as there is nothing further
    // to fall back on. Callers that depend on a key have to check for it.
    if (!key || !isDownloaded)
        return newest;
    pelio2d::logWarning("%s has no %s, so that of the package is read", path.c_str(), key);
    return Files::properties("assets/" + name);
}

Value Product::properties()
{
    return newestList(listName, requiredKeys);
}

void Product::readProperties()
{
    const Value list = properties();
    // Nothing has been stored in `Shared` yet when this throws, so its earlier values stay whole.
    if (const char* key = missingKey(list, requiredKeys))
        throw std::runtime_error(std::string(listName) + " has no " + key);
    Shared::setNumberOfLevelsCount(int(list["LevelsCount"].asInt()), int(list["ExtraLevelsCount"].asInt()));
    Shared::setGameId(list["GameId"].asText());
    Shared::autoUpdaterKey = list["AutoUpdaterKey"].asText();
}

std::string Product::menuUpdaterKey()
{
    return propertyOr("MenuUpdaterKey", firstBook);
}

std::string Product::pageAfterDownload()
{
    return propertyOr("PageAfterDownload", Shared::autoUpdaterKey == firstBook ? pageOfFirstBook : "");
}

bool Product::hasPlainMoves()
{
    return Shared::getGameId() == productWithPlainMoves;
}

} // namespace zu
