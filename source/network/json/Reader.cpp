#include "network/json/Reader.h"

#include "network/json/MemberOrder.h"
#include "network/json/Number.h"

#include <algorithm>
#include <cstdlib>

namespace json {
namespace {

/// Deeper texts are no data of ours, but meant to exhaust whoever walks the values.
constexpr size_t deepest = 512;

bool isDigit(char byte)
{
    return byte >= '0' && byte <= '9';
}

/// As UTF-8; answers where the next byte goes.
char* writeCharacter(char* out, unsigned point)
{
    if (point < 0x80) {
        *out++ = char(point);
        return out;
    }
    const int following = point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
    constexpr unsigned leads[] = {0, 0xC0, 0xE0, 0xF0};
    *out++ = char(leads[following] | point >> 6 * following);
    for (int i = following - 1; i >= 0; i--)
        *out++ = char(0x80 | (point >> 6 * i & 0x3F));
    return out;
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

/// The character of a backslash-u escape, whose digits begin at `raw`; moves behind it and behind a second half.
unsigned unicodeEscape(std::string_view& raw)
{
    const unsigned unit = unitOf(raw);
    raw.remove_prefix(4);
    if (unit < 0xD800 || unit >= 0xDC00 || raw.substr(0, 2) != "\\u")
        return unit;
    const unsigned low = unitOf(raw.substr(2));
    if (low < 0xDC00 || low >= 0xE000)
        return unit;
    raw.remove_prefix(6);
    return 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00);
}

std::string decoded(std::string_view raw)
{
    // No escape is shorter than what it stands for.
    std::string text(raw.size(), '\0');
    char* out = text.data();
    for (size_t escape; (escape = raw.find('\\')) != raw.npos;) {
        out = std::copy_n(raw.data(), escape, out);
        const char letter = raw[escape + 1];
        raw.remove_prefix(escape + 2);
        switch (letter) {
        case '"':
        case '/':
        case '\\':
            *out++ = letter;
            break;
        case 'b':
            *out++ = '\b';
            break;
        case 'f':
            *out++ = '\f';
            break;
        case 'n':
            *out++ = '\n';
            break;
        case 'r':
            *out++ = '\r';
            break;
        case 't':
            *out++ = '\t';
            break;
        case 'u':
            out = writeCharacter(out, unicodeEscape(raw));
            break;
        default:
            break; // An unknown escape vanishes.
        }
    }
    out = std::copy(raw.begin(), raw.end(), out);
    text.resize(size_t(out - text.data()));
    return text;
}

} // namespace

Reader::Reader(std::string_view text, Pool& pool, Struct& document) : pool(pool), document(document), text(text) {}

Reader::Reader(std::streambuf& source, Pool& pool, Struct& document) : pool(pool), document(document), source(&source)
{
}

void Reader::read()
{
    try {
        readDocument();
    } catch (...) {
        // A key that was named twice before the error comes first.
        while (!containers.empty())
            close();
        throw;
    }
}

void Reader::readDocument()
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
    if (byteAt(at) != (container.elements ? ']' : '}'))
        fail(at);
    at++;
    close();
}

bool Reader::readMember()
{
    if (byteAt(at) != '"')
        return false;
    key = textOf(readQuoted());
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
        const Quoted value = readQuoted();
        requireContainer();
        add(pool.String(textOf(value)));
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

std::string Reader::textOf(const Quoted& quoted)
{
    return quoted.isPlain ? std::string(quoted.raw) : decoded(quoted.raw);
}

Reader::Quoted Reader::readQuoted()
{
    const size_t start = ++at;
    const auto nextQuote = [&](size_t from) {
        size_t quote = text.find('"', from);
        while (quote == text.npos) {
            from = text.size();
            if (!receive())
                fail(from);
            quote = text.find('"', from);
        }
        return quote;
    };
    const auto nextEscape = [&](size_t from, size_t end) {
        const size_t escape = text.substr(from, end - from).find('\\');
        return escape == text.npos ? escape : from + escape;
    };

    size_t quote = nextQuote(start);
    size_t escape = nextEscape(start, quote);
    const bool isPlain = escape == text.npos;
    while (escape != text.npos) {
        const size_t behind = escape + 2;
        if (behind > quote)
            quote = nextQuote(behind);
        escape = nextEscape(behind, quote);
    }
    at = quote + 1;
    return {text.substr(start, quote - start), isPlain};
}

void Reader::open(Struct* target, Array* elements)
{
    if (containers.size() == deepest)
        throw error("JSON data is nested too deeply");
    containers.push_back({target, elements, {}});
}

void Reader::close()
{
    Container closed = std::move(containers.back());
    containers.pop_back();
    if (closed.elements)
        return;
    sortMembers(closed.members);
    const auto sameKey = [](const Member& one, const Member& other) { return one.first == other.first; };
    if (std::adjacent_find(closed.members.begin(), closed.members.end(), sameKey) != closed.members.end())
        throw key_error("Key already exists");
    if (closed.target->empty())
        closed.target->adopt_sequence(boost::container::ordered_unique_range, std::move(closed.members));
    else
        for (Member& member : closed.members)
            closed.target->append(std::move(member.first), *member.second);
}

void Reader::add(const Value& value)
{
    Container& container = containers.back();
    if (container.elements)
        container.elements->push_back(value);
    else
        container.members.emplace_back(std::move(key), &value);
}

void Reader::requireContainer() const
{
    if (containers.empty())
        throw error("Topmost JSON data must be struct");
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
