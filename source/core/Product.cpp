#include "core/Product.h"

#include "core/Shared.h"
#include "platform/package/Files.h"

namespace zu {

namespace {

constexpr auto firstBook = "book.lanterns", pageOfFirstBook = "rml/page10.rml";
constexpr auto productWithPlainMoves = "5";

std::string propertyOr(const char* key, const std::string& older)
{
    const pelio2d::Value properties = pelio2d::Files::properties("KavoInfo.plist");
    return properties.has(key) ? properties[key].asText() : older;
}

} // namespace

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
