/*
 * Loads fonts through FreeType and keeps one shared `Font` for each path, so `setSize` affects
 * everyone who loaded the same one. A font is a list of faces: a named font has one, while the
 * system font starts with the first usable file of the chain and opens further ones only when a
 * character is missing. Metrics come from the first face, whichever face supplies the letter.
 */
#include "platform/engine/text/Font.h"

#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <iterator>
#include <map>
#include <memory>

namespace pelio2d {

namespace {

// Those of desktops and phones, then the package's own for what they lack. The first that is there gives the metrics.
const char* const systemChain[] = {
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
    "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc",
    "/system/fonts/Roboto-Regular.ttf",
    "/system/fonts/NotoNaskhArabic-Regular.ttf",
    "/system/fonts/NotoSansHebrew-Regular.ttf",
    "/system/fonts/NotoSansCJK-Regular.ttc",
    "/system/fonts/DroidSansFallback.ttf",
    "zufonts/NotoSans-Regular.ttf",
    "zufonts/DroidSansFallback.ttf",
};

bool isThere(const std::string& file)
{
    return file[0] == '/' ? std::filesystem::exists(file) : Files::exists(file);
}

FT_Library library()
{
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

} // namespace

Font* Font::load(const std::string& file)
{
    static auto& fonts = *new std::map<std::string, std::unique_ptr<Font>>;
    std::string path = file.empty() ? file : Files::fullPath(file);
    if (path.empty() && !file.empty())
        return nullptr;
    // This makes an empty entry for a new path. It stays null if loading fails, so the next call
    // tries again.
    std::unique_ptr<Font>& known = fonts[path];
    if (known)
        return known.get();

    std::unique_ptr<Font> font(new Font);
    // Reversed, because `openNext` takes files from the back.
    if (path.empty())
        font->_unopened.assign(std::rbegin(systemChain), std::rend(systemChain));
    if (path.empty() ? !font->openNext() : !font->open(path)) {
        if (file.empty())
            logError("Neither this system nor the package has one of the known fonts");
        return nullptr;
    }
    known = std::move(font);
    return known.get();
}

bool Font::openNext()
{
    while (!_unopened.empty()) {
        const std::string file = std::move(_unopened.back());
        _unopened.pop_back();
        // A file that is damaged is skipped like one that is absent. Each file is tried once, as
        // it has already left the list.
        if (isThere(file) && open(file))
            return true;
    }
    return false;
}

bool Font::open(const std::string& file)
{
    std::vector<unsigned char> bytes = Files::bytes(file);
    FT_Face face = nullptr;
    if (FT_Error error = FT_New_Memory_Face(library(), bytes.data(), FT_Long(bytes.size()), 0, &face)) {
        logError("The font %s is damaged (FreeType error %d)", file.c_str(), error);
        return false;
    }
    // FreeType doesn't copy the bytes, so they must live as long as the face. Moving the vector
    // keeps its storage, and with it the address that the face uses.
    _files.push_back(std::move(bytes));
    _faces.push_back(face);
    // A face opened late must get the size that the others already have.
    setSize(_size);
    return true;
}

void Font::setSize(float size)
{
    _size = size;
    // FreeType counts in 64ths of a point, and at 72 dpi a point is a pixel: 12.5 becomes 800.
    // Adding 0.5 rounds to the nearest step.
    for (FT_Face face : _faces)
        FT_Set_Char_Size(face, 0, FT_F26Dot6(size * 64 + 0.5f), 72, 72);
}

float Font::pixels(int fontUnits) const
{
    // The scale is 16.16 fixed point and yields 64ths of a pixel. With 2048 units per em at size
    // 16 it is 32768, so 1024 units give 512, or 8 pixels.
    return FT_MulFix(fontUnits, _faces.front()->size->metrics.y_scale) / 64.f;
}

float Font::ascender() const
{
    return pixels(_faces.front()->ascender);
}

float Font::height() const
{
    // Some fonts give the depth of their letters without its sign, and a height that follows from it.
    const FT_Face face = _faces.front();
    // With ascender 1900 and descender 500 or -500 the height is at least 2400 units.
    return pixels(std::max(int(face->height), face->ascender + std::abs(face->descender)));
}

FT_Face Font::faceFor(char32_t character)
{
    // When the faces run out, a successful `openNext` appends exactly one, so `_faces[at]` exists
    // again. If no face has the character, the first one is returned and its missing-glyph sign is
    // what can be drawn.
    for (size_t at = 0; at < _faces.size() || openNext(); ++at)
        if (FT_Get_Char_Index(_faces[at], character))
            return _faces[at];
    return _faces.front();
}

} // namespace pelio2d
