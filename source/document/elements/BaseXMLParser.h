#pragma once

#include "document/values/Dictionary.h"
#include "document/values/String.h"

#include <set>
#include <string_view>
#include <vector>

namespace Folio::Core {

class Stream;

/// Cuts markup into tags and text, and tells a subclass of each as it is read.
///
/// It reads until the outermost tag closes and leaves the stream right behind it. No entity is decoded here: texts and
/// values arrive as written. The content of registered tags ("script") is read raw, whatever it looks like.
class BaseXMLParser {
public:
    BaseXMLParser() = default;
    virtual ~BaseXMLParser() noexcept(false) = default;

    void RegisterCDATATag(const String& tag);
    void Parse(Stream* stream);
    int GetLineNumber() const { return line_number; }

    virtual void HandleElementStart(const String& name, const Dictionary& attributes);
    virtual void HandleElementEnd(const String& name);
    virtual void HandleData(const String& data);

protected:
    Stream* source = nullptr;

private:
    void ReadBody();
    bool ReadOpenTag();
    bool ReadCloseTag();
    bool ReadAttributes(Dictionary& attributes);
    bool ReadRawContent(const String& tag);
    void ReportText();

    /// Whether that many characters are left; they are in the buffer then.
    bool Require(size_t count) { return fill - cursor >= count || Refill(count); }
    bool Refill(size_t count);
    /// The next word, without consuming what ends it.
    bool FindWord(String& word, const char* terminators);
    /// Consumes up to and including the pattern; what stood before it is appended to the text.
    bool FindString(std::string_view pattern, String& text);
    /// Where the pattern ends when it comes next, white space aside, or 0.
    size_t MatchAhead(size_t offset, std::string_view pattern);
    bool ConsumeString(std::string_view pattern);

    std::vector<char> buffer;
    size_t cursor = 0;
    size_t fill = 0;
    int line_number = 0;
    int depth = 0;
    String pending_text;
    std::set<String> raw_tags;
};

} // namespace Folio::Core
