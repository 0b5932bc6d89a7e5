#include "network/json/Reader.h"

#include "network/json/Number.h"

#include <cstdint>
#include <cstdlib>
#include <cstring>

namespace json {
namespace {

/// Deeper texts are no data of ours, but meant to exhaust whoever walks the values.
constexpr size_t deepest = 512;

bool isDigit(char byte)
{
    return byte >= '0' && byte <= '9';
}

bool isBlank(char byte)
{
    return byte == ' ' || byte == '\t' || byte == '\r' || byte == '\n';
}

/// The first double quote or backslash from `at` on, eight bytes at a time: texts are most of what is read.
size_t endOfPlainText(std::string_view text, size_t at)
{
    constexpr uint64_t ones = 0x0101010101010101, highs = 0x8080808080808080;
    const auto holdsZero = [](uint64_t bytes) { return (bytes - ones) & ~bytes & highs; };
    for (uint64_t bytes; at + sizeof bytes <= text.size(); at += sizeof bytes) {
        std::memcpy(&bytes, text.data() + at, sizeof bytes);
        if (holdsZero(bytes ^ ones * '"') | holdsZero(bytes ^ ones * '\\'))
            break;
    }
    while (at < text.size() && text[at] != '"' && text[at] != '\\')
        at++;
    return at;
}

void appendCharacter(std::string& text, unsigned point)
{
    if (point < 0x80) {
        text += char(point);
        return;
    }
    const int following = point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
    constexpr unsigned leads[] = {0, 0xC0, 0xE0, 0xF0};
    text += char(leads[following] | point >> 6 * following);
    for (int i = following - 1; i >= 0; i--)
        text += char(0x80 | (point >> 6 * i & 0x3F));
}

/// The code unit of the four digits at the start.
unsigned unitOf(std::string_view digits)
{
    unsigned unit = 0;
    for (size_t i = 0; i < 4; i++) {
        const char digit = i < digits.size() ? digits[i] : '\0';
        const char letter = digit | 0x20;
        if (!isDigit(digit) && (letter < 'a' || letter > 'f'))
            throw error("Invalid JSON string");
        unit = unit << 4 | unsigned(isDigit(digit) ? digit - '0' : letter - 'a' + 10);
    }
    return unit;
}

std::string decoded(std::string_view raw)
{
    std::string text;
    text.reserve(raw.size());
    for (;;) {
        const size_t escape = raw.find('\\');
        text += raw.substr(0, escape);
        if (escape == raw.npos)
            return text;
        const char letter = raw[escape + 1];
        raw.remove_prefix(escape + 2);
        switch (letter) {
        case '"':
        case '/':
        case '\\':
            text += letter;
            break;
        case 'b':
            text += '\b';
            break;
        case 'f':
            text += '\f';
            break;
        case 'n':
            text += '\n';
            break;
        case 'r':
            text += '\r';
            break;
        case 't':
            text += '\t';
            break;
        case 'u': {
            unsigned point = unitOf(raw);
            raw.remove_prefix(4);
            if (point >= 0xD800 && point < 0xDC00 && raw.substr(0, 2) == "\\u") {
                const unsigned low = unitOf(raw.substr(2));
                if (low >= 0xDC00 && low < 0xE000) {
                    point = 0x10000 + ((point - 0xD800) << 10) + (low - 0xDC00);
                    raw.remove_prefix(6);
                }
            }
            appendCharacter(text, point);
            break;
        }
        default:
            break; // An unknown escape vanishes.
        }
    }
}

} // namespace

Reader::Reader(std::string_view text, Pool& pool, Struct& document) : pool(pool), document(document), text(text) {}

Reader::Reader(std::streambuf& source, Pool& pool, Struct& document) : pool(pool), document(document), source(&source)
{
}

void Reader::read()
{
    skipBlanks();
    const size_t start = at;
    if (!readValue())
        fail(start);
    while (!containers.empty())
        readNext();
    skipBlanks();
    if (!isEnd())
        fail(start);
}

/// The next element or member of the innermost container, or its end.
void Reader::readNext()
{
    Container& container = containers.back();
    const bool isFirst = container.isFirst;
    container.isFirst = false;
    skipBlanks();
    const size_t comma = at;
    const bool isMore = !isFirst && byteAt(at) == ',';
    if (isMore) {
        at++;
        skipBlanks();
    }

    if (isFirst || isMore) {
        if (container.elements ? readValue() : readMember())
            return;
        // A missing member is reported where the comma ends, a missing element where it should stand.
        if (isMore)
            fail(container.elements ? at : comma + 1);
    }
    if (byteAt(at) != (container.members ? '}' : ']'))
        fail(at);
    at++;
    containers.pop_back();
}

bool Reader::readMember()
{
    if (byteAt(at) != '"')
        return false;
    key = decoded(readQuoted());
    skipBlanks();
    if (byteAt(at) != ':')
        fail(at);
    at++;
    skipBlanks();
    if (!readValue())
        fail(at);
    return true;
}

/// A container is only opened.
bool Reader::readValue()
{
    switch (byteAt(at)) {
    case '{':
        at++;
        if (containers.empty()) {
            open(&document, nullptr);
        } else {
            Struct& members = pool.Struct();
            add(members);
            open(&members, nullptr);
        }
        return true;
    case '[': {
        at++;
        requireContainer();
        Array& elements = pool.Array();
        add(elements);
        open(nullptr, &elements);
        return true;
    }
    case '"': {
        const std::string_view value = readQuoted();
        requireContainer();
        add(pool.String(decoded(value)));
        return true;
    }
    default:
        break;
    }
    if (readNumber())
        return true;
    if (readWord("true") || readWord("false")) {
        const bool value = text[at - 2] == 'u';
        requireContainer();
        add(pool.Bool(value));
        return true;
    }
    if (!readWord("null"))
        return false;
    requireContainer();
    add(pool.Null());
    return true;
}

bool Reader::readWord(std::string_view word)
{
    for (size_t i = 0; i < word.size(); i++)
        if (byteAt(at + i) != word[i])
            return false;
    at += word.size();
    return true;
}

bool Reader::readNumber()
{
    size_t end = at;
    bool isDouble = false;
    if (!measureNumber(end, isDouble))
        return false;

    const std::string_view literal = text.substr(at, end - at);
    int integer = 0;
    double number = 0;
    if (!isDouble && !readWhole(literal, integer))
        return false;
    if (isDouble && !readWhole(literal, number)) // Too large or too small: infinity or zero.
        number = std::strtod(std::string(literal).c_str(), nullptr);
    requireContainer();
    at = end;
    if (isDouble)
        add(pool.Double(number));
    else
        add(pool.Int(integer));
    return true;
}

/// Moves `end` behind the number that begins there.
bool Reader::measureNumber(size_t& end, bool& isDouble)
{
    const auto sign = [&] { end += byteAt(end) == '+' || byteAt(end) == '-'; };
    const auto digits = [&] {
        const size_t first = end;
        while (isDigit(byteAt(end)))
            end++;
        return end > first;
    };
    const auto word = [&](std::string_view lowerCase) {
        for (size_t i = 0; i < lowerCase.size(); i++)
            if ((byteAt(end + i) | 0x20) != lowerCase[i])
                return false;
        end += lowerCase.size();
        return true;
    };

    sign();
    const bool hasWhole = digits();
    if (!hasWhole && (isDouble = word("nan") || word("infinity") || word("inf")))
        return true;
    if (byteAt(end) == '.') {
        end++;
        isDouble = digits() || hasWhole;
    }
    if (!hasWhole && !isDouble)
        return false;

    const size_t mantissa = end;
    if ((byteAt(end) | 0x20) != 'e')
        return true;
    end++;
    sign();
    if (digits())
        isDouble = true;
    else
        end = mantissa;
    return true;
}

std::string_view Reader::readQuoted()
{
    const size_t start = ++at;
    for (;;) {
        at = endOfPlainText(text, at);
        if (isEnd())
            fail(at);
        if (text[at] == '"')
            return text.substr(start, at++ - start);
        if (text[at] != '\\')
            continue;
        at++;
        if (isEnd())
            fail(at);
        at++;
    }
}

void Reader::open(Struct* members, Array* elements)
{
    if (containers.size() == deepest)
        throw error("JSON data is nested too deeply");
    containers.push_back({members, elements});
}

void Reader::add(const Value& value)
{
    Container& container = containers.back();
    if (container.members)
        container.members->append(std::move(key), value);
    else
        container.elements->push_back(value);
}

void Reader::requireContainer() const
{
    if (containers.empty())
        throw error("Topmost JSON data must be struct");
}

char Reader::byteAt(size_t offset)
{
    while (offset >= text.size())
        if (!receive())
            return 0;
    return text[offset];
}

bool Reader::receive()
{
    if (!source)
        return false;
    try {
        if (source->sgetc() == std::streambuf::traits_type::eof())
            return false;
        const auto arrived = size_t(std::max<std::streamsize>(source->in_avail(), 1));
        const size_t before = received.size();
        received.resize(before + arrived);
        received.resize(before + size_t(source->sgetn(received.data() + before, std::streamsize(arrived))));
        text = received;
        return received.size() > before;
    } catch (...) {
        // A broken connection ends the text, which then is incomplete.
        source = nullptr;
        return false;
    }
}

void Reader::skipBlanks()
{
    while (isBlank(byteAt(at)))
        at++;
}

void Reader::fail(size_t offset)
{
    constexpr int tabStop = 4;
    int line = 1;
    int column = 1;
    for (size_t i = 0; i < offset; i++) {
        const char byte = text[i];
        if (byte == '\r' && i + 1 < text.size() && text[i + 1] == '\n')
            continue;
        if (byte == '\n' || byte == '\r') {
            line++;
            column = 1;
        } else {
            column += byte == '\t' ? tabStop - (column - 1) % tabStop : 1;
        }
    }
    throw error("Invalid JSON data at line " + std::to_string(line) + " column " + std::to_string(column));
}

} // namespace json
