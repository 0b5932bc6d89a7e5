#pragma once

#include "core/Translator.h"
#include "device/NativeManager.h"
#include "platform/package/Files.h"

#include <cmath>

/// What the introduction and the diploma have in common.
namespace zu {

/// A book's entry in the maker's catalogue; empty without one.
///
///     and_store, amz_store, urlscheme    where to get it, and what opens it
///     skill_image                        a sprite frame, for the diploma
///     next_game                          icon (a sprite frame), id ("0": none), name
///     elements                           list of image, pos_x, pos_y (from the centre of the screen)
inline pelio2d::Value diplomaDataOf(const std::string& gameId)
{
    return pelio2d::Files::properties("zulists/DiplomaData.plist")[gameId];
}

/// In this device's store.
inline std::string storeLinkOf(const pelio2d::Value& book)
{
    return book[NativeManager::shared()->isAmazon() ? "amz_store" : "and_store"].asText();
}

/// The analytics event for the outcome of a parental gate before another application.
inline std::string gateEvent(bool installed, bool passed)
{
    return std::string("GATING - ") + (installed ? "OPEN" : "DOWNLOAD") +
           (passed ? " - SUCCESSFUL" : " - UNSUCCESSFUL");
}

/// A measure of the layout that translators may set.
inline float translatedNumber(const std::string& key, float otherwise)
{
    const std::string text = tr[key].getText();
    char* end = nullptr;
    const float number = std::strtof(text.c_str(), &end);
    return !text.empty() && *end == '\0' && std::isfinite(number) ? number : otherwise;
}

} // namespace zu
