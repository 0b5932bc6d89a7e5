#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include <string>
#include <vector>

namespace pelio2d {

/// A font file, read by what it holds and not by its ending. Of a collection the first face counts.
///
/// The system's own font is a chain of files, so that what a person types is shown in any script. It ends with fonts of
/// the package, and each file is read when a letter needs it.
class Font {
public:
    /// The same one for the same file, kept for the life of the process. An empty name means the system's font.
    /// Null, with one log line, when the file is missing or damaged.
    static Font* load(const std::string& file);

    /// In pixels; holds until the next call.
    void setSize(float size);
    /// Above the baseline, and from one baseline to the next.
    float ascender() const;
    float height() const;
    float size() const { return _size; }
    /// The first of the chain that has the character, else the first of all.
    FT_Face faceFor(char32_t character);

private:
    Font() = default;
    float pixels(int fontUnits) const;
    /// The next file of the chain that can be read. False at its end.
    bool openNext();
    bool open(const std::string& file);

    /// The last one is next.
    std::vector<std::string> _unopened;
    /// The faces read from these bytes as long as they live.
    std::vector<std::vector<unsigned char>> _files;
    std::vector<FT_Face> _faces;
    float _size = 0;
};

} // namespace pelio2d
