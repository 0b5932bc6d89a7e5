#pragma once

#include "network/json/Arena.h"
#include "network/json/MemberOrder.h"
#include "network/json/Pool.h"

#include <streambuf>
#include <string_view>
#include <vector>

namespace json {

/// The grammar behind `Unmarshaller`: one document into one struct.
///
/// It walks the text with a stack of open containers instead of calling itself, and works out line and column only
/// for an error, from the text that it has read. From a stream it takes what has arrived, and never waits for more
/// than the next byte.
class Reader {
public:
    Reader(std::string_view text, Pool& pool, Struct& document);
    Reader(std::streambuf& source, Pool& pool, Struct& document);

    void read();

private:
    struct Container {
        /// One of the two.
        Struct* target;
        Array* elements;
        /// Of the struct, in the order of the text, until it ends.
        std::vector<FoundMember> members;
        bool isFirst = true;
    };

    void readNext();
    /// These two answer false when nothing of the kind stands here, and then take nothing.
    bool readMember();
    bool readValue();
    bool readWord(std::string_view word);
    bool readNumber();
    bool measureNumber(size_t& end, bool& isDouble);
    /// What stands between two quotes, and its text. Valid until more is read.
    std::string_view readQuoted();
    std::string_view textOf(std::string_view quoted);

    void readDocument();
    void open(Struct* target, Array* elements);
    void close();
    void add(const Value& value);
    void requireContainer() const;

    /// Of the byte at an offset, or 0 past the end, which is no part of any token.
    char byteAt(size_t offset)
    {
        while (offset >= text.size())
            if (!receive())
                return 0;
        return text[offset];
    }
    bool isEnd() { return at >= text.size() && !receive(); }
    bool receive();
    void skipBlanks()
    {
        for (char byte = byteAt(at); byte == ' ' || byte == '\t' || byte == '\r' || byte == '\n'; byte = byteAt(at))
            at++;
    }
    [[noreturn]] void fail(size_t offset);

    Pool& pool;
    Struct& document;
    std::streambuf* source = nullptr;
    std::string received;
    std::string_view text;
    size_t at = 0;
    std::vector<Container> containers;
    /// The last one read. All of them lie in `keys` until their structs are complete, since the text may move.
    std::string_view key;
    Arena keys;
    /// Where backslashes stand in what was quoted last.
    std::vector<size_t> escapes;
    std::string decoded;
};

} // namespace json
