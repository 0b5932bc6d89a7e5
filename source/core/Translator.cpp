/*
 * Loads a language's texts and label layouts from the search folders and looks them up by key. For
 * each folder setLanguage reads the .res file, the .cfg layouts, the .json file and, where needed,
 * the .ini file. A key that is already present is not replaced, so earlier folders and earlier
 * formats take precedence. Lookups go through Result, which copies the text and its layout out of
 * the maps. Text files share one line parser, while .json and .cfg go through a pool that lives
 * only during the load.
 */
#include "core/Translator.h"

#include "core/Debugger.h"
#include "core/Report.h"
#include "network/json/Pool.h"
#include "platform/package/Files.h"
#include "platform/package/Unicode.h"

#include <algorithm>

namespace zu {

using pelio2d::Files;
using pelio2d::logError;
using pelio2d::logLine;
using pelio2d::logWarning;

namespace {

std::string withoutBlanks(std::string_view text)
{
    while (!text.empty() && isspace_(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && isspace_(text.back()))
        text.remove_suffix(1);
    return std::string(text);
}

// The search goes on behind the inserted text, so a replacement that contains the searched text is
// not replaced again. The searched text must not be empty, as that would match at every position.
void replaceAll(std::string& text, std::string_view from, std::string_view to)
{
    for (size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
}

/// What stands behind the equals sign. The file may lack it, and then the whole rest of the line is the value.
std::string iniValue(const std::string& rest)
{
    const size_t sign = rest.find('=');
    if (sign == rest.npos)
        ZU_REPORT("Lang Parser: missing '='");
    if (rest.empty())
        ZU_REPORT("Lang Parser: unexpected end of string reached");
    if (rest.size() <= 1)
        return {};
    const size_t start = sign == rest.npos ? 0 : sign + 1;
    // Drops a single space after the sign and keeps further ones: "= Hello" gives "Hello", while
    // two spaces leave one in front.
    std::string value = rest.substr(start < rest.size() && rest[start] == ' ' ? start + 1 : start);
    replaceAll(value, "\\n", "\r\n");
    return value;
}

/// A blank line within a text stays visible in labels only with a space in it.
void continueText(std::string& text, int pendingBlankLines, const std::string& line)
{
    for (int i = 0; i <= pendingBlankLines; i++)
        text += !text.empty() && text.back() == '\n' ? " \n" : "\n";
    text += line;
}

} // namespace

const Translator::Result Translator::emptyResult;

Translator& Translator::global()
{
    // Not destroyed at exit, so lookups made while other static objects are torn down still work.
    static auto* translator = new Translator;
    return *translator;
}

Translator::Result::Result(const std::string& key) : text(key)
{
    const auto translation = tr.texts.find(key);
    if (translation == tr.texts.end())
        return;
    text = translation->second;
    const auto layout = tr.meta.find(key);
    if (layout != tr.meta.end())
        meta = layout->second;
}

bool Translator::setLanguage(const char* code)
{
    texts.clear();
    meta.clear();
    // It points into meta, whose entries have just been destroyed.
    allMeta = nullptr;
    bool isComplete = true;
    for (const std::string& folder : searchPaths) {
        const std::string base = folder + "/" + code;
        if (load(base + ".res"))
            logLine("Translator: loaded res file (%s)", (base + ".res").c_str());
        if (!loadMeta(base))
            logLine("No %s file", (base + ".cfg").c_str());
        if (!loadJson(base)) {
            logLine("Translator: could not load file (%s)", (base + ".json").c_str());
            isComplete = false;
        }
        // As long as nothing has failed, a folder whose .json was read does not need its .ini.
        if (isComplete)
            continue;
        isComplete = loadIni(base + ".ini");
        if (!isComplete)
            logLine("Translator: could not load file (%s)", (base + ".ini").c_str());
    }
    // A failed call leaves language and initialized as they were, although the old texts are gone
    // by then.
    if (isComplete) {
        initialized = true;
        language = code;
    }
    return isComplete;
}

Translator::Result Translator::operator[](const std::string& key) const
{
    if (initialized)
        return Result(key);
    ZU_REPORT("Translator not initialized");
    return Result("key");
}

std::string Translator::getAsJson() const
{
    json::Pool pool;
    json::Struct& document = pool.Struct();
    // The files are not checked when they are read, and JSON cannot carry invalid UTF-8.
    const auto valid = [](const std::string& bytes) {
        const std::u16string units = pelio2d::toUtf16(bytes);
        return pelio2d::toUtf8(units.data(), units.size());
    };
    // Repairing can make two keys equal. Collecting them in a map first keeps one of them, so the
    // document gets no duplicate member.
    std::map<std::string, std::string> validTexts;
    for (const auto& [key, text] : texts)
        validTexts.emplace(valid(key), valid(text));
    for (const auto& [key, text] : validTexts)
        document.append(key, text);
    return pool.marshall(document);
}

bool Translator::load(const std::string& path)
{
    return loadLines(path, Format::Res);
}

bool Translator::loadIni(const std::string& path)
{
    return loadLines(path, Format::Ini);
}

// A line that starts without a blank opens an entry: its key runs to the first blank and the rest
// is the text. An indented line continues the latest entry. So "Title = Hello" in an .ini file
// gives the key "Title" and the value "Hello".
bool Translator::loadLines(const std::string& path, Format format)
{
    if (!Files::exists(path))
        return false;
    std::string file = Files::text(path);
    // Files with Windows line ends would otherwise carry a '\r' at the end of lines.
    file.erase(std::remove(file.begin(), file.end(), '\r'), file.end());

    const std::string_view comments = format == Format::Ini ? "#[;" : "#;";
    std::string key;
    int pendingBlankLines = 0;
    // The last line needs no line break: find then returns npos, min cuts it to the file's size,
    // and start = end + 1 ends the loop.
    for (size_t start = 0; start <= file.size();) {
        const size_t end = std::min(file.find('\n', start), file.size());
        const std::string_view whole(file.data() + start, end - start);
        start = end + 1;

        const std::string line = withoutBlanks(whole);
        if (line.empty()) {
            // Only counted here, because blank lines matter just when an indented line follows; a
            // new key discards them.
            pendingBlankLines++;
        } else if (comments.find(line[0]) != comments.npos) {
            // Tested on the trimmed line, so an indented comment does not end up in a text. In
            // .ini files this also skips section headers such as "[main]".
            continue;
        } else if (!isspace_(whole[0])) {
            const size_t keyEnd = size_t(std::find_if(line.begin(), line.end(), isspace_) - line.begin());
            key = line.substr(0, keyEnd);
            const std::string rest = withoutBlanks(std::string_view(line).substr(keyEnd));
            texts.emplace(key, format == Format::Ini ? iniValue(rest) : rest);
            pendingBlankLines = 0;
        } else if (const auto entry = texts.find(key); !key.empty() && entry != texts.end()) {
            continueText(entry->second, pendingBlankLines, line);
            pendingBlankLines = 0;
        }
    }
    return true;
}

bool Translator::loadJson(const std::string& path)
{
    const std::string file = path + ".json";
    if (!Files::exists(file))
        return false;
    // In this test setting each text is replaced by its own key, so labels show which key they
    // use.
    const bool showsKeys = Debugger::languageOnOff && Debugger::languageText == "labels";
    try {
        json::Pool pool;
        // Filled apart from texts, so that a file that fails halfway adds nothing.
        std::map<std::string, std::string> loaded;
        for (const auto& [key, text] : pool.unmarshall(Files::text(file)))
            loaded.emplace_hint(loaded.end(), key, showsKeys ? key : json::cast::String(*text));
        // Moves over only the keys that texts does not have yet.
        texts.merge(loaded);
        return true;
    } catch (const std::exception& failure) {
        // It may have come by download, and must not keep the book from starting.
        logError("translator: bad .json file: %s (%s)", file.c_str(), failure.what());
        return false;
    }
}

// The result tells whether a file with "labels" was found. A file that fails while being read
// still returns true, and the labels read before the failure stay.
bool Translator::loadMeta(const std::string& path)
{
    const std::string file = path + ".cfg";
    if (!Files::exists(file))
        return false;
    try {
        json::Pool pool;
        const json::Value* labels = pool.unmarshall(Files::text(file)).get("labels");
        if (!labels)
            return false;
        for (const auto& [label, value] : json::cast::Struct(*labels)) {
            const json::Struct& members = json::cast::Struct(*value);
            // Members may be left out: scale is then 1, both offsets 0, and fontSize -1.
            const auto number = [&](const char* name, float missing) {
                const json::Value* member = members.get(name);
                return member ? float(json::cast::Double(*member)) : missing;
            };
            meta.emplace(label, MetaData{number("scale", 1), number("fontSize", -1), number("offsetX", 0),
                                         number("offsetY", 0)});
        }
    } catch (const std::exception&) {
        logWarning("translator: bad .cfg file: %s", file.c_str());
    }
    // The label "*" holds a layout that is not tied to one key. It is looked up after each file,
    // and since emplace keeps existing entries, the first folder that has one decides.
    const auto all = meta.find("*");
    if (all != meta.end())
        allMeta = &all->second;
    return true;
}

} // namespace zu
