/*
 * Checks the value types and containers of the _foliocore module as Python 2 code meets them.
 * Expressions are evaluated to texts and compared whole, errors included, so a changed error
 * message fails a test just as a wrong number does.
 */
#include "scripting/Scripts.h"

#include "document/values/Dictionary.h"
#include "document/values/Variant.h"

using namespace Folio::Core;

namespace {

class ScriptValues : public Scripts {
protected:
    ScriptValues() { EXPECT_EQ(run("from _foliocore import *\nimport _foliocore, cPickle"), ""); }
};

TEST_F(ScriptValues, BehaveAsNumbersAndTexts)
{
    // Vector2i divides as integers do, so (7, 2) / 2 is (3, 1). A colour's channel ends at 255,
    // and 256 raises an error instead of wrapping round. Pickling goes through __getstate__, which
    // gives a tuple with one text; __setstate__ refuses a tuple of any other length.
    const struct {
        const char* expression;
        const char* expected;
    } cases[] = {
        {"Vector2f(3, 4).magnitude, (Vector2f(1, 2) * 2 + Vector2f(1, 1)).y, Vector2f(0, 0).Normalise().x",
         "(5.0, 5.0, 0.0)"},
        {"round(Vector2f(1, 0).Rotate(1.5707963).y, 5)", "1.0"},
        {"Vector2i(7, 2) / 2 == Vector2i(3, 1), Vector2i(1, 2) != Vector2i(1, 2)", "(True, False)"},
        {"Vector2i(1, 2) / 0", "ZeroDivisionError: integer division or modulo by zero"},
        {"Colourb(10, 20, 30, 255) == Colourb(10, 20, 30, 255), (Colourb(10, 20, 30, 40) * 0.5).green", "(True, 10)"},
        {"Colourb(1, 2, 3, 256)", "OverflowError: bad numeric conversion: positive overflow"},
        {"Vector2f().x, Colourb().alpha", "(0.0, 0)"},
        {"cPickle.loads(cPickle.dumps(Vector2f(1.25, 2))).x", "1.25"},
        {"cPickle.loads(cPickle.dumps(URL('http://a/b.c'))).__getstate__()", "('http://a/b.c',)"},
        {"Vector2f(1, 2).__getstate__()", "('1.0000, 2.0000',)"},
        {"Vector2f().__setstate__(('1', '2'))",
         "ValueError: expected 1-item tuple in call to __setstate__; got ('1', '2')"},
        {"int(getattr(key_identifier, '0')), int(key_identifier.BACK), int(key_identifier.OEM_CLEAR)", "(2, 69, 174)"},
        {"len(key_identifier.values)", "175"},
        {"Log(1, 'text')", "ArgumentError: Python argument types in"},
        {"ScriptInterface()", "RuntimeError: This class cannot be instantiated from Python"},
    };
    for (const auto& [expression, expected] : cases)
        EXPECT_EQ(value(expression), expected) << expression;
}

TEST_F(ScriptValues, LiveInDictionariesAndLists)
{
    Dictionary given;
    given.Set("place", Vector2f(1, 2));
    given.Set("colour", Colourb(1, 2, 3, 4));
    names["d"] = given;
    // Deleting a key that is absent is no error, though reading it is one.
    EXPECT_EQ(run("d['flag'] = True\nd['half'] = 0.5\nd['text'] = 'a\\0b'\ndel d['none']"), "");
    // True comes back as 1, the text ends at its zero character, and the colour can be stored from
    // C++ but reads as None. It still counts: place, colour, flag, half and text make 5.
    EXPECT_EQ(value("d['flag'], d['half'], d['text'], d['place'].y, d['colour'], len(d), 'none' in d"),
              "(1, 0.5, 'a', 2.0, None, 5, False)");
    EXPECT_EQ(value("d['none']"), "KeyError: 'Invalid key none'");
    EXPECT_EQ(run("d['long'] = 1L"), "ArgumentError: Python argument types in");
    EXPECT_EQ(run("d['unicode'] = u'a'"), "ArgumentError: Python argument types in");

    // Writing behind the end fills the gap with empty texts: after l[4] the list has five entries,
    // and four once the last is deleted.
    EXPECT_EQ(run("l = StringList()\nl[1] = 'b'\nl[4] = 'e'\ndel l[-1]"), "");
    EXPECT_EQ(value("list(l), l[-3], 'b' in l"), "(['', 'b', '', ''], 'b', True)");
    EXPECT_EQ(value("l[4]"), "IndexError: Invalid index 4");
    // A negative index counts from the end, so -5 in a list of four becomes -1, which the message
    // names.
    EXPECT_EQ(run("l[-5] = 'a'"), "IndexError: Invalid index -1");
}

} // namespace
