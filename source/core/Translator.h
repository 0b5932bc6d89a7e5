#pragma once

#include <map>
#include <string>
#include <vector>

namespace zu {

/// Turns keys into the texts of the current language, with the layout that labels apply to them.
///
/// Texts come from four kinds of file for each language and search path: NAME.res, NAME.json, NAME.ini where the JSON
/// file is missing, and the layout in NAME.cfg. The first definition of a key wins, over paths and over kinds. Lookups
/// only read; `setLanguage` must not run beside them.
///
/// A .res file has one entry a line, the key first; indented lines go on with its text:
///
///     # comment
///     greeting  Hello
///               world
///
/// An .ini file has the same form with "= " before the text, and section headers that mean nothing. There a key must
/// have a blank behind it.
class Translator {
public:
    /// Negative values are not set.
    struct MetaData {
        float scale = -1;
        float fontSize = -1;
        float offsetX = 0;
        float offsetY = 0;
    };

    /// A text, changeable, with its layout.
    class Result {
    public:
        Result() = default;
        /// The translation from `tr`; a key without one is its own text.
        Result(const std::string& key);
        Result(const char* key) : Result(std::string(key)) {}

        operator const char*() const { return text.c_str(); }
        operator const std::string&() const { return text; }
        std::string& getText() { return text; }
        const std::string& getText() const { return text; }
        const MetaData& getMeta() const { return meta; }

    private:
        std::string text;
        MetaData meta;
    };

    /// For dialogs that want no text in some place.
    static const Result emptyResult;

    virtual ~Translator() = default;

    /// Replaces all texts. False when a search path has no texts for this language; then the old language's name stays.
    bool setLanguage(const char* code);
    /// For the next `setLanguage`.
    void addSearchPath(const std::string& folder) { searchPaths.push_back(folder); }
    std::string getLanguage() const { return language; }

    Result operator[](const std::string& key) const;
    /// Of "key_suffix".
    Result operator()(const std::string& key, const std::string& suffix) const { return (*this)[key + "_" + suffix]; }

    std::map<std::string, std::string> getData() const { return texts; }
    std::string getAsJson() const;
    /// The layout for the whole language, or null.
    const MetaData* getAllMeta() const { return allMeta; }

    /// Each returns false when the file is missing. The last two are named without their ending.
    bool load(const std::string& path);
    bool loadIni(const std::string& path);
    bool loadJson(const std::string& path);
    bool loadMeta(const std::string& path);

    static Translator& global();

private:
    enum class Format { Res, Ini };
    bool loadLines(const std::string& path, Format format);

    bool initialized = false;
    std::string language;
    std::map<std::string, std::string> texts;
    std::map<std::string, MetaData> meta;
    std::vector<std::string> searchPaths;
    const MetaData* allMeta = nullptr;
};

/// The one that every screen uses. Each file has its own name for it, so that its static objects may use it too.
[[maybe_unused]] static Translator& tr = Translator::global();

/// Blank in the text files of the translator.
constexpr bool isspace_(char byte)
{
    return byte == '\t' || byte == '\n' || byte == '\r' || byte == ' ';
}

} // namespace zu
