/*
 * Converts between XML property lists and `Value` by way of the library's node tree. Reading first
 * scans the raw text for its depth, then parses it and copies the tree recursively through
 * `valueOf`, `listOf` and `mapOf`; writing builds a tree with `nodeOf` and prints it. Either tree
 * is freed here after its contents have been copied out.
 */
#include "platform/package/PropertyList.h"

#include "platform/package/Unicode.h"

#include <algorithm>
#include <memory>
#include <plist/plist.h>
#include <string_view>

namespace pelio2d {
namespace {

// The pointer type picks the way to free: iterators and keys are held as void and go to `free`,
// the printed XML is held as char and goes to the library.
struct Freed {
    void operator()(void* memory) const { std::free(memory); }
    void operator()(char* memory) const { plist_to_xml_free(memory); }
};
using Tree = std::unique_ptr<std::remove_pointer_t<plist_t>, void (*)(plist_t)>;

/// The library frees its tree by recursion, so a hostile list must be refused before it is read.
///
/// The count errs on the safe side: a start tag counts wherever it stands, an end tag only where the library reads it
/// as one, and markup that could hide an end tag in another way is refused.
bool nestsTooDeep(std::string_view bytes)
{
    constexpr int deepest = 200;
    int depth = 0;
    size_t literalEnd = 0;
    for (size_t at = bytes.find('<'); at != bytes.npos; at = bytes.find('<', at + 1)) {
        const std::string_view rest = bytes.substr(at + 1);
        const auto begins = [&](std::string_view text) { return rest.substr(0, text.size()) == text; };
        // Ends at the next angle bracket. A ">" inside quotes thus leaves an odd number of quotes,
        // and a tag cut off by "<" or the end of the text has no ">" behind it; both are refused
        // below.
        const std::string_view tag = rest.substr(0, rest.find_first_of("<>"));
        const bool isMarkup = at >= literalEnd;
        if (begins("array") || begins("dict")) {
            // "<dict/>" opens no level. With a quote in the tag the slash may belong to an
            // attribute, so it counts as open.
            const bool isEmpty = tag.back() == '/' && tag.find('"') == tag.npos;
            // 200 open levels pass, the next one is refused.
            if (!isEmpty && ++depth > deepest)
                return true;
        }
        if (!isMarkup)
            continue;
        if (begins("!--") || begins("![CDATA["))
            literalEnd = bytes.find(begins("!--") ? "-->" : "]]>", at + 4);
        else if (std::count(tag.begin(), tag.end(), '"') % 2 || rest.substr(tag.size(), 1) != ">" ||
                 (depth > 0 && (begins("!") || begins("?"))))
            return true;
        else if (depth > 0 && (begins("/array") || begins("/dict")))
            --depth;
    }
    return false;
}

// Declared ahead because lists and maps call back into it for their entries.
Value valueOf(plist_t node);

Value listOf(plist_t node)
{
    plist_array_iter entries = nullptr;
    plist_array_new_iter(node, &entries);
    const std::unique_ptr<void, Freed> owned(entries);
    Value::List list;
    plist_t item = nullptr;
    // The library reports the end with a null item, which the comma operator tests after each
    // call.
    while (plist_array_next_item(node, entries, &item), item)
        list.push_back(valueOf(item));
    return list;
}

Value mapOf(plist_t node)
{
    plist_dict_iter entries = nullptr;
    plist_dict_new_iter(node, &entries);
    const std::unique_ptr<void, Freed> owned(entries);
    Value::Map map;
    plist_t item = nullptr;
    char* key = nullptr;
    while (plist_dict_next_item(node, entries, &key, &item), item) {
        // The library allocates each key anew, so it is freed at the end of each round.
        const std::unique_ptr<void, Freed> ownedKey(key);
        map[key] = valueOf(item);
    }
    return map;
}

Value valueOf(plist_t node)
{
    uint64_t length = 0;
    switch (plist_get_node_type(node)) {
    case PLIST_BOOLEAN: {
        uint8_t flag = 0;
        plist_get_bool_val(node, &flag);
        return flag != 0;
    }
    case PLIST_UINT: {
        uint64_t integer = 0;
        plist_get_uint_val(node, &integer);
        // The cast keeps the bits, so 2^64 - 1 becomes -1; `nodeOf` casts the other way.
        return int64_t(integer);
    }
    case PLIST_REAL: {
        double number = 0;
        plist_get_real_val(node, &number);
        return number;
    }
    case PLIST_STRING: {
        const char* text = plist_get_string_ptr(node, &length);
        return std::string(text, length);
    }
    case PLIST_DATA: {
        const char* data = plist_get_data_ptr(node, &length);
        // Data becomes text like a string, so what `nodeOf` stores as data comes back as the same
        // kind of value.
        return std::string(data, length);
    }
    case PLIST_ARRAY:
        return listOf(node);
    case PLIST_DICT:
        return mapOf(node);
    // Types without a case, such as dates, become the empty value.
    default:
        return {};
    }
}

/// XML has no control characters, and readers are free to change white space at the ends of a text.
bool isPlainText(const std::string& text)
{
    const std::u32string characters = toUtf32(text);
    for (const char32_t character : characters)
        if (character < 0x20 || character == 0x7f || (character >= 0xfffd && character <= 0xffff))
            return false;
    // Only spaces need a test here, since tabs and line breaks were refused above. The first test
    // keeps `front()` from an empty text.
    return text.empty() || (text.front() != ' ' && text.back() != ' ');
}

plist_t nodeOf(const Value& value)
{
    switch (value.kind()) {
    case Value::Kind::Bool:
        return plist_new_bool(value.asBool());
    case Value::Kind::Integer:
        return plist_new_uint(uint64_t(value.asInt()));
    case Value::Kind::Real:
        return plist_new_real(value.asFloat());
    case Value::Kind::Map: {
        plist_t map = plist_new_dict();
        // The map takes each new node over, as a list does, so freeing the root frees them all.
        for (const std::string& key : value.keys())
            plist_dict_set_item(map, key.c_str(), nodeOf(value[key]));
        return map;
    }
    case Value::Kind::List: {
        plist_t list = plist_new_array();
        for (size_t i = 0; i < value.size(); i++)
            plist_array_append_item(list, nodeOf(value[i]));
        return list;
    }
    default: {
        const std::string text = value.asText();
        // A string node is made from a terminated text and would end at a zero byte; `isPlainText`
        // refuses those, and data carries its length.
        return isPlainText(text) ? plist_new_string(text.c_str()) : plist_new_data(text.data(), text.size());
    }
    }
}

} // namespace

std::optional<Value> readPropertyList(const std::string& bytes)
{
    plist_t root = nullptr;
    if (!nestsTooDeep(bytes))
        plist_from_xml(bytes.data(), uint32_t(bytes.size()), &root);
    // A refused or unparsable text leaves the root null, which gives no value at all; a root of an
    // unsupported type gives an empty one.
    const Tree owned(root, plist_free);
    return root ? std::optional(valueOf(root)) : std::nullopt;
}

std::string writePropertyList(const Value& value)
{
    const Tree root(nodeOf(value), plist_free);
    char* text = nullptr;
    uint32_t length = 0;
    plist_to_xml(root.get(), &text, &length);
    const std::unique_ptr<char, Freed> owned(text);
    // Copied into the result before `owned` frees the text.
    return {text, length};
}

} // namespace pelio2d
