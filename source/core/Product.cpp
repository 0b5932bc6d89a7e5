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
constexpr const char* requiredKeys[] = {"GameName", "LevelsCount", "GameId"};
constexpr auto firstBook = "book.lanterns", pageOfFirstBook = "rml/page10.rml";
constexpr auto productWithPlainMoves = "5";

/// Null when there is none.
const char* missingKey(const Value& properties)
{
    for (const char* key : requiredKeys)
        if (!properties.has(key))
            return key;
    return nullptr;
}

std::string propertyOr(const char* key, const std::string& older)
{
    const Value properties = Product::properties();
    return properties.has(key) ? properties[key].asText() : older;
}

} // namespace

Value Product::properties()
{
    const Value newest = Files::properties(listName);
    const char* key = missingKey(newest);
    if (!key)
        return newest;
    pelio2d::logWarning("%s has no %s, so that of the package is read", listName, key);
    return Files::properties(std::string("assets/") + listName);
}

void Product::readProperties()
{
    const Value list = properties();
    if (const char* key = missingKey(list))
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
