/*
 * Pins down how JSON text is read into values and written back. Many checks send a text through a
 * pool and compare what comes out, the rewritten document or the message of the exception, so good
 * and bad texts fit the same kind of table. Other tests build values directly in a pool to check
 * casts, merging, freeing and the exact bytes of the writer. Values are handed out as references,
 * so a pool stays in scope while they are used.
 */
#include "network/json/Marshaller.h"
#include "network/json/Unmarshaller.h"

#include <gtest/gtest.h>
#include <limits>
#include <sstream>

using namespace json;

namespace {

/// The text as the writer gives it back, or the message of the error.
std::string rewritten(const std::string& text)
{
    Pool pool;
    try {
        return pool.marshall(pool.unmarshall(text));
    } catch (const std::exception& failure) {
        return failure.what();
    }
}

template <class Call>
std::string messageOf(Call&& call)
{
    try {
        call();
        return "nothing thrown";
    } catch (const std::exception& failure) {
        return failure.what();
    }
}

TEST(JsonReader, ReadsGoodTexts)
{
    const std::pair<std::string, std::string> rows[] = {
        {R"( {"b":1,"a":[true,false,null,"x"],"c":{"d":-2.5e1}} )",
         R"({"a":[true,false,null,"x"],"b":1,"c":{"d":-25}})"},
        {"\r\n{}\t\n", "{}"},
        {R"({"a":[1, 1., .5, 1e2, +7, 007, -2147483648, nan, -Infinity]})",
         R"({"a":[1,1,0.5,100,7,7,-2147483648,nan,-inf]})"},
        {R"({"a":"  x","b":"\"\\\/\b\f\n\r\t\q"})", R"({"a":"  x","b":"\"\\\/\b\f\n\r\t"})"},
        {R"({"a":"\u00e9\u20AC\ud83d\ude00\ud83dx"})", R"({"a":"\u00e9\u20ac\ud83d\ude00\ud83dx"})"},
        {R"({"":"","\u0061\n":"a long text with \"quotes\", and more behind them"})",
         R"({"":"","a\n":"a long text with \"quotes\", and more behind them"})"},
        {"{\"a\":\"\n\xC3\xA9\"}", R"({"a":"\n\u00e9"})"},
    };
    for (const auto& [text, expected] : rows)
        EXPECT_EQ(rewritten(text), expected) << text;

    Pool pool;
    // The spelling decides the type, not the value: 1.0 and 1e0 become doubles although both equal
    // 1.
    const Struct& numbers = pool.unmarshall("{\"int\":1,\"double\":1.0,\"exponent\":1e0}");
    EXPECT_EQ(numbers["int"].type(), Type::Int);
    EXPECT_EQ(numbers["double"].type(), Type::Double);
    EXPECT_EQ(numbers["exponent"].type(), Type::Double);
}

// A number that cannot be taken, such as a lone minus or 2147483648, is reported at its start, and
// text behind the finished document at the document's opening brace. After a comma, an object
// reports the place right behind it, so {"a":1, } gives 8, while an array skips the blank first,
// so {"a":[1, ]} gives 10. A tab at column 1 leads to column 5; \r\n is one line break, \r\r are
// two.
TEST(JsonReader, NamesThePlaceOfEveryError)
{
    const struct {
        std::string text;
        int line, column;
    } rows[] = {
        {"", 1, 1},
        {"\n", 2, 1},
        {"  x", 1, 3},
        {"{\"a\":1,}", 1, 8},
        {"{\"a\":1, }", 1, 8},
        {"{\"a\" 1}", 1, 6},
        {"{\"a\":1 \"b\":2}", 1, 8},
        {"{\"a\":}", 1, 6},
        {"{\"a\": 2147483648}", 1, 7},
        {"{\"a\":-}", 1, 6},
        {"{\"a\":1e}", 1, 7},
        {"{\"a\":truex}", 1, 10},
        {"{\"a\":True}", 1, 6},
        {"{\"a\":[1, ]}", 1, 10},
        {"{\"a\":[1 2]}", 1, 9},
        {"{\"a\":[1}", 1, 8},
        {"{\"a", 1, 4},
        {"{\"a\\", 1, 5},
        {"{\"a\":\"\\\"}", 1, 10},
        {" {} x", 1, 2},
        {"{\"a\":1}{}", 1, 1},
        {"{\n\tx", 2, 5},
        {"{\r\n\r\n  x", 3, 3},
        {"{\r\r x", 3, 2},
        {"{a:1}", 1, 2},
        {"{\"a\":1", 1, 7},
    };
    for (const auto& row : rows) {
        const std::string place = "line " + std::to_string(row.line) + " column " + std::to_string(row.column);
        EXPECT_EQ(rewritten(row.text), "Invalid JSON data at " + place) << row.text;
    }
}

// The order of the checks shows here: the topmost type is judged before the broken escape, and a
// repeated key is refused before its value is read, so the x in the seventh row is not what gets
// reported. The 100000 brackets have to end in a message, not in an exhausted stack.
TEST(JsonReader, RefusesWhatIsNoDocument)
{
    const std::pair<std::string, std::string> rows[] = {
        {"[1]", "Topmost JSON data must be struct"},
        {"\"\\u12\"", "Topmost JSON data must be struct"},
        {"null", "Topmost JSON data must be struct"},
        {"{\"a\":\"\\u12\"}", "Invalid JSON string"},
        {"{\"a\":\"\\u12G4\"}", "Invalid JSON string"},
        {"{\"b\":1,\"a\":2,\"b\":3}", "Key already exists"},
        {"{\"a\":1,\"a\":[x", "Key already exists"},
        {"{\"a\":" + std::string(100000, '['), "JSON data is nested too deeply"},
    };
    for (const auto& [text, message] : rows)
        EXPECT_EQ(rewritten(text), message) << text.substr(0, 40);
}

// Keys must be compared over their full length: three share 18 characters, and the one that ends
// there sorts before those that go on.
TEST(JsonReader, SortsLongKeysThatShareTheirBeginning)
{
    EXPECT_EQ(rewritten(R"({"LABEL_DIALOG_TITLE_2":2,"LABEL_DIALOG_TITLE_1":1,"B":4,"LABEL_DIALOG_TITLE":0,"A":3})"),
              R"({"A":3,"B":4,"LABEL_DIALOG_TITLE":0,"LABEL_DIALOG_TITLE_1":1,"LABEL_DIALOG_TITLE_2":2})");
}

/// A connection that hands out one byte at a time, and then breaks or is silent for long.
struct Connection : std::streambuf {
    Connection(std::string text, bool breaks) : text(std::move(text)), breaks(breaks) {}
    int_type underflow() override
    {
        if (at == text.size() && breaks)
            throw std::runtime_error("connection lost");
        // The end may be met only once. Asking a silent connection again could block for long, so
        // a second call here fails the test.
        if (at == text.size()) {
            EXPECT_EQ(silences++, 0) << "waits again";
            return traits_type::eof();
        }
        setg(&text[at], &text[at], &text[at] + 1);
        at++;
        return traits_type::to_int_type(*gptr());
    }
    std::string text;
    bool breaks;
    size_t at = 0;
    int silences = 0;
};

TEST(JsonReader, ABrokenConnectionIsACutText)
{
    // The text has 17 characters, so an exception from the buffer and a plain end both have to be
    // reported at column 18.
    for (const bool breaks : {true, false}) {
        Connection connection("{\"ab\": \"c\\n\", \"d\"", breaks);
        std::istream stream(&connection);
        Pool pool;
        Struct& document = pool.Struct();
        EXPECT_EQ(messageOf([&] { Unmarshaller(stream).unmarshall(pool, document); }),
                  "Invalid JSON data at line 1 column 18");
    }
}

TEST(JsonReader, AddsToAStructThatHoldsSomething)
{
    Pool pool;
    Struct& document = pool.Struct().append("b", 1);
    std::istringstream more("{\"c\":3,\"a\":2}"), again("{\"b\":0}");
    Unmarshaller(more).unmarshall(pool, document);
    EXPECT_EQ(pool.marshall(document), R"({"a":2,"b":1,"c":3})");
    EXPECT_THROW(Unmarshaller(again).unmarshall(pool, document), key_error);
}

TEST(JsonValues, ConvertOnlyWhatIsListed)
{
    Pool pool;
    const auto text = [&](const char* content) -> const Value& { return pool.String(content); };
    const std::pair<std::string, std::string> rows[] = {
        {messageOf([&] { cast::Int(text("2147483648")); }), "Invalid cast from String to Int"},
        {messageOf([&] { cast::Int(text(" 1")); }), "Invalid cast from String to Int"},
        {messageOf([&] { cast::Int(text("1x")); }), "Invalid cast from String to Int"},
        {messageOf([&] { cast::Int(pool.Double(2)); }), "Invalid cast from Double to Int"},
        {messageOf([&] { cast::Double(pool.Bool(true)); }), "Invalid cast from Bool to Double"},
        {messageOf([&] { cast::Double(text("nan(1)")); }), "Invalid cast from String to Double"},
        {messageOf([&] { cast::Bool(text("True")); }), "Invalid cast from String to Bool"},
        {messageOf([&] { cast::Bool(pool.Int(1)); }), "Invalid cast from Int to Bool"},
        {messageOf([&] { cast::String(pool.Int(5)); }), "Invalid cast from Int to String"},
        {messageOf([&] { cast::Struct(Null::instance()); }), "Invalid cast from Null to Struct"},
        {messageOf([&] { pool.Array().push_back(pool.Null())[1]; }), "Index out of range"},
        {messageOf([&] { pool.Struct()["missing"]; }), "Key doesn't exist"},
    };
    for (const auto& [message, expected] : rows)
        EXPECT_EQ(message, expected);

    EXPECT_EQ(cast::Int(text("+123")), 123);
    EXPECT_EQ(cast::Double(text("1e3")), 1000);
    EXPECT_EQ(cast::Double(text("-INF")), -std::numeric_limits<double>::infinity());
    EXPECT_EQ(cast::Double(pool.Int(3)), 3);
    EXPECT_TRUE(cast::Bool(text("true")));
    // An Int holds more than an int: 4294967295 survives, while turning 4294967297, which is 2^32
    // + 1, into an int leaves 1. Text is held to the narrower range, as the first row above shows.
    EXPECT_EQ(cast::Int(serialize(4294967295u, &pool)), 4294967295);
    EXPECT_EQ(int(pool.Int(4294967297)), 1);
}

TEST(JsonValues, ContainersShareAndPoolsFreeOne)
{
    Pool pool, other;
    const Int& shared = pool.Int(1);
    Struct& inner = pool.Struct().append("b", shared).append("a", shared).append("B", "text");
    EXPECT_EQ(messageOf([&] { inner.append("a", 2); }), "Key already exists");
    // Merging keeps what is there: a stays 1 although the other struct brings 3, and only c is
    // added.
    EXPECT_EQ(pool.marshall(inner += pool.Struct().append("a", 3).append("c", 4)), R"({"B":"text","a":1,"b":1,"c":4})");
    EXPECT_EQ(inner.get("x"), nullptr);

    // A pool that did not make inner has to leave it alone. Freeing it in its own pool takes the
    // container only, so shared can still be read, although inner held it under two keys.
    other.free(inner);
    pool.free(Null::instance());
    pool.free(inner);
    EXPECT_EQ(cast::Int(shared), 1);
}

TEST(JsonWriter, WritesPlainAscii)
{
    Pool pool;
    Struct& document = pool.Struct();
    document.append("z", std::numeric_limits<long long>::max());
    Array& list = pool.Array();
    for (const double number : {0.1, 2.5, 1.0, -0.0, 1e21, 1e-7})
        list.push_back(pool.Double(number));
    document.append("n", list).append("t", pool.String("\t\"/\x01\x7F\xF0\x9F\x98\x80"));
    EXPECT_EQ(pool.marshall(document), "{\"n\":[0.10000000000000001,2.5,1,-0,1e+21,9.9999999999999995e-08],"
                                       "\"t\":\"\\t\\\"\\/\\u0001\x7F\\ud83d\\ude00\",\"z\":9223372036854775807}");

    std::ostringstream stream;
    // The string is checked before its first character is written: the stream ends at the opening
    // quote, without the valid ab.
    EXPECT_EQ(messageOf([&] { pool.marshall(stream, pool.Struct().append("k", "ab\xC3")); }), "Invalid UTF-8 data");
    EXPECT_EQ(stream.str(), "{\"k\":\"");
}

} // namespace
