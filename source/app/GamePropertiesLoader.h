#pragma once

namespace zu {

/// Reads the product properties from `KavoInfo.plist`:
///
///     GameName           text
///     GameId             text
///     LevelsCount        integer
///     ExtraLevelsCount   integer, optional
///     AutoUpdaterKey     text, optional: without it no content is fetched in the background
///     MenuUpdaterKey     text, optional, see Product.h
///     PageAfterDownload  text, optional, see Product.h
///     languages          list of the language packs that can be downloaded
class GamePropertiesLoader {
public:
    /// Sets up the director as well. Raises `std::runtime_error` when a key is missing.
    static void loadProperties();
};

} // namespace zu
