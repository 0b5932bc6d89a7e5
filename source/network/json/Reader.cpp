/*
 * Turns JSON text into values of a pool. read() drives readDocument(), which opens the topmost
 * struct and then calls readNext() until the stack of containers is empty; readValue() makes
 * scalars at once and pushes a container for a nested array or struct. Struct members gather in
 * their container and reach the struct, sorted, in close(). The reading methods share the position
 * `at`, an offset, because receive() may move the text when it appends what a stream delivers.
 */
#include "network/json/Reader.h"

#include "network/json/MemberOrder.h"
#include "network/json/Number.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <endian.h>

namespace json {
namespace {

/// Deeper texts are no data of ours, but meant to exhaust whoever walks the values.
constexpr size_t deepest = 512;

bool isDigit(char byte)
{
    return byte >= '0' && byte <= '9';
}

/// The first of the two from an offset on, or the end. A language file is nearly all text, so sixteen bytes are looked
/// at together.
size_t findQuoteOrEscape(std::string_view text, size_t from)
{
    using Block = unsigned char __attribute__((vector_size(16)));
    for (; from + sizeof(Block) <= text.size(); from += sizeof(Block)) {
        Block block;
        std::memcpy(&block, text.data() + from, sizeof block);
        const auto hits = (block == '"') | (block == '\\');
        uint64_t halves[2];
        std::memcpy(halves, &hits, sizeof halves);
        if (halves[0] | halves[1]) {
            // Hits are bytes of 0xFF among zeros. With the first one in byte 10, half 0 is zero
            // and half 1 has its lowest set bit at 16: 8 + 16 / 8 = 10. le64toh() puts the
            // earliest byte into the lowest bits on either byte order.
            const size_t half = halves[0] == 0;
            return from + half * 8 + size_t(__builtin_ctzll(le64toh(halves[half]))) / 8;
        }
    }
    while (from < text.size() && text[from] != '"' && text[from] != '\\')
        from++;
    return from;
}

/// What a letter behind a backslash stands for, or 0: then both vanish.
char meaningOf(char letter)
{
    switch (letter) {
    case '"':
    case '/':
    case '\\':
        return letter;
    case 'b':
        return '\b';
    case 'f':
        return '\f';
    case 'n':
        return '\n';
    case 'r':
        return '\r';
    case 't':
        return '\t';
    default:
        return 0;
    }
}

/// As UTF-8; answers where the next byte goes.
char* writeCharacter(char* out, unsigned point)
{
    if (point < 0x80) {
        *out++ = char(point);
        return out;
    }
    // 0x20AC has two following bytes: 0xE0 | 0x2 gives 0xE2, then come 0x82 and 0xAC.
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
        // Digits past the end read as 0 and raise, so a caller may step over four bytes after a
        // return.
        const char digit = i < digits.size() ? digits[i] : '\0';
        const char letter = digit | 0x20;
        if (!isDigit(digit) && (letter < 'a' || letter > 'f'))
            throw error("Invalid JSON string");
        unit = unit << 4 | unsigned(isDigit(digit) ? digit - '0' : letter - 'a' + 10);
    }
    return unit;
}

/// The character of a backslash-u escape, whose digits begin at `from`; moves behind it and behind a second half.
unsigned unicodeEscape(const char*& from, const char* end)
{
    const unsigned unit = unitOf({from, size_t(end - from)});
    from += 4;
    const std::string_view rest(from, size_t(end - from));
    // Only a first half directly followed by another such escape can form a pair. Otherwise the
    // unit is returned as it is, and textOf() decodes the next escape by itself.
    if (unit < 0xD800 || unit >= 0xDC00 || rest.substr(0, 2) != "\\u")
        return unit;
    const unsigned low = unitOf(rest.substr(2));
    if (low < 0xDC00 || low >= 0xE000)
        return unit;
    from += 6;
    // 0xD83D and 0xDE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600.
    return 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00);
}

} // namespace

Reader::Reader(std::string_view text, Pool& pool, Struct& document) : pool(pool), document(document), text(text) {}

Reader::Reader(std::streambuf& source, Pool& pool, Struct& document) : pool(pool), document(document), source(&source)
{
}

void Reader::read()
{
    // On an error, closing the containers also hands over the members found so far. A `key_error`
    // from close() then replaces the error being handled.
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
    // On a stream this waits for its end. Anything but blanks behind the document is reported at
    // the document's start.
    skipBlanks();
    if (!isEnd())
        fail(start);
}

/// The next element or member of the innermost container, or its end.
void Reader::readNext()
{
    // Not to be used once readValue() or readMember() has answered true, as opening a container
    // may move the stack.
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
    // The name lies in `text` or `decoded`, which reading the value may change, so a copy goes to
    // `keys`.
    const std::string_view name = textOf(readQuoted());
    auto* const kept = static_cast<char*>(keys.take(name.size()));
    std::copy(name.begin(), name.end(), kept);
    key = {kept, name.size()};
    skipBlanks();
    // The key is taken already, so from here on a gap raises instead of answering false.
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
            // add() has to come before open(): it uses the innermost container and the last key,
            // which must still be the parent's.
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
        const std::string_view quoted = readQuoted();
        requireContainer();
        const std::string_view value = textOf(quoted);
        add(pool.String(value.data(), unsigned(value.size())));
        return true;
    }
    default:
        break;
    }
    if (readNumber())
        return true;
    if (const bool isTrue = readWord("true"); isTrue || readWord("false")) {
        requireContainer();
        add(pool.Bool(isTrue));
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

    // Cut only now, since measuring may receive more and move the text.
    const std::string_view literal = text.substr(at, end - at);
    int integer = 0;
    double number = 0;
    // An integer beyond `int`, such as 3000000000, is not taken, and the caller reports its first
    // byte.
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
    // The longer word is tried first; else "inf" would match and leave "inity" behind.
    if (!hasWhole && (isDouble = word("nan") || word("infinity") || word("inf")))
        return true;
    if (byteAt(end) == '.') {
        end++;
        // digits() must stand first, or a whole part would skip it and "1.5" would end behind the
        // point. "5." and ".5" are doubles, "." is no number.
        isDouble = digits() || hasWhole;
    }
    if (!hasWhole && !isDouble)
        return false;

    // In "2e+" no digits follow the e, so the number ends behind the 2 as an Int, and readNext()
    // fails at the e.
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

std::string_view Reader::textOf(std::string_view quoted)
{
    if (escapes.empty())
        return quoted;
    // No escape is shorter than what it stands for.
    if (decoded.size() < quoted.size())
        decoded.resize(quoted.size());
    char* out = decoded.data();
    const char* from = quoted.data();
    const char* const end = from + quoted.size();
    // Each round copies the stretch before a backslash and then writes what the escape means; the
    // copy after the loop adds the rest. readQuoted() records a backslash only with a byte behind
    // it, so backslash[1] exists.
    for (const size_t escape : escapes) {
        const char* const backslash = quoted.data() + escape;
        if (backslash < from)
            continue; // The second half of the character before.
        out = std::copy(from, backslash, out);
        from = backslash + 2;
        if (backslash[1] == 'u')
            out = writeCharacter(out, unicodeEscape(from, end));
        else if (const char meaning = meaningOf(backslash[1]))
            *out++ = meaning;
    }
    out = std::copy(from, end, out);
    return {decoded.data(), size_t(out - decoded.data())};
}

std::string_view Reader::readQuoted()
{
    const size_t start = ++at;
    escapes.clear();
    for (;;) {
        at = findQuoteOrEscape(text, at);
        const bool isEscape = at < text.size() && text[at] == '\\';
        // The byte behind a backslash belongs to it, whatever it is.
        if (at + isEscape >= text.size()) {
            if (!receive())
                fail(text.size());
        } else if (isEscape) {
            // Counted from the first byte between the quotes, as textOf() expects; a pointer might
            // not outlast receive().
            escapes.push_back(at - start);
            at += 2;
        } else {
            return text.substr(start, at++ - start);
        }
    }
}

void Reader::open(Struct* target, Array* elements)
{
    if (containers.size() == deepest)
        throw error("JSON data is nested too deeply");
    containers.push_back({target, elements, {}});
}

void Reader::close()
{
    // Popped before the sorting, which may raise, so that read() doesn't close this container
    // again.
    Container closed = std::move(containers.back());
    containers.pop_back();
    if (closed.elements)
        return;
    std::vector<Member> members = inKeyOrder(closed.members);
    // Adopting replaces the whole content and relies on sorted, unique keys, which inKeyOrder()
    // has ensured. A target that already has members is extended one by one, and a key it has
    // raises `key_error`.
    if (closed.target->empty())
        closed.target->adopt_sequence(boost::container::ordered_unique_range, std::move(members));
    else
        for (Member& member : members)
            closed.target->append(std::move(member.first), *member.second);
}

void Reader::add(const Value& value)
{
    Container& container = containers.back();
    if (container.elements)
        container.elements->push_back(value);
    else
        container.members.push_back({key, &value});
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
    const size_t before = received.size();
    size_t arrived = 0;
    try {
        if (source->sgetc() != std::streambuf::traits_type::eof()) {
            // sgetc() waits for one byte without taking it; in_avail() then tells how many more
            // can be had without waiting, and an answer below 1 counts as 1.
            const std::streamsize ready = std::max<std::streamsize>(source->in_avail(), 1);
            received.resize(before + size_t(ready));
            arrived = size_t(source->sgetn(received.data() + before, ready));
        }
    } catch (...) {
        // A broken connection ends the text, which then is incomplete.
    }
    // Drops the room that was not filled, which is all of it after an exception. `text` is then
    // set anew, as the resizing may have moved the bytes.
    received.resize(before + arrived);
    text = received;
    // A connection that timed out would wait once more.
    if (arrived == 0)
        source = nullptr;
    return arrived > 0;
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
            // A tab goes to the next stop: from column 1 or 3 to column 5.
            column += byte == '\t' ? tabStop - (column - 1) % tabStop : 1;
        }
    }
    throw error("Invalid JSON data at line " + std::to_string(line) + " column " + std::to_string(column));
}

} // namespace json
