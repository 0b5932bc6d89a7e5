/*
 * Absolute paths of installed fonts as compile-time constants, so that tests can ask for a plain,
 * bold, monospaced, Arabic, Chinese or symbol font by a short name.
 */
#pragma once

/// Font files of the Debian packages in setup/packages/book.txt.
namespace support::fonts {

constexpr auto sans = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
constexpr auto sansBold = "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf";
constexpr auto mono = "/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf";
constexpr auto arabic = "/usr/share/fonts/opentype/fonts-hosny-amiri/Amiri-Regular.ttf";
constexpr auto chinese = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
constexpr auto symbols = "/usr/share/fonts/truetype/font-awesome/fontawesome-webfont.ttf";

} // namespace support::fonts
