/*
 * Checks Dictionary from outside: the order in which it yields its keys, its agreement with a
 * std::map under random changes, typed reads, refused values, copying and merging. SetAll fills a
 * dictionary from keys separated by spaces and Order joins the keys it yields into one string, so
 * a test can state a whole order as a literal. Tests that care about messages hold a LogKeeper and
 * compare what it took.
 */
#include "document/values/Dictionary.h"
#include "document/Host.h"
#include "document/values/StringUtilities.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

using namespace Folio::Core;

namespace {

String Order(const Dictionary& dictionary)
{
    String order, key;
    Variant* value;
    // There is no increment because Iterate moves pos on itself and returns false at the end.
    for (int pos = 0; dictionary.Iterate(pos, key, value);)
        order += (order.Empty() ? "" : " ") + key;
    return order;
}

void SetAll(Dictionary& dictionary, const char* keys)
{
    StringList list;
    StringUtilities::ExpandString(list, keys, ' ');
    for (const String& key : list)
        dictionary.Set(key, 1);
}

// Markup is written back, and scripts see attributes, in this order.
TEST(Dictionary, KeepsTheOrderOfItsSlots)
{
    Dictionary attributes;
    SetAll(attributes, "id class style onclick src");
    EXPECT_EQ(Order(attributes), "class onclick id src style");
    // One more key rearranges the five that are already there, so an insertion can change the
    // place of older keys.
    SetAll(attributes, "width");
    EXPECT_EQ(Order(attributes), "onclick style src class width id");
    SetAll(attributes, "height playing volume loop lang href rel type name");
    EXPECT_EQ(Order(attributes), "rel name style src type width lang volume onclick playing class height id loop href");

    // Removal keeps the remaining keys in their relative order. When class returns, it is again
    // between playing and height, now with title before it.
    for (const char* key : {"class", "src", "rel"})
        EXPECT_TRUE(attributes.Remove(key));
    SetAll(attributes, "class title");
    EXPECT_EQ(Order(attributes), "name style type width lang volume onclick playing title class height id loop href");
    // A copy has to repeat the order too, not just the contents.
    EXPECT_EQ(Order(Dictionary(attributes)), Order(attributes));

    Dictionary reused;
    SetAll(reused, "id class style onclick src");
    // Only src survives, and the three keys added afterwards all come out before it.
    for (const char* key : {"id", "class", "style", "onclick"})
        reused.Remove(key);
    SetAll(reused, "width height lang");
    EXPECT_EQ(Order(reused), "lang height width src");
}

TEST(Dictionary, AgreesWithAMapThroughAnyChanges)
{
    Dictionary dictionary;
    std::map<int, int> expected;
    // The fixed seed repeats the same steps in every run, so a failure can be reproduced.
    std::mt19937 random(7);
    for (int step = 0; step < 20000; ++step) {
        // With 200 numbers and 20000 steps a key is changed about 100 times on average, so keys
        // come and go repeatedly.
        const int number = random() % 200;
        const String key(32, "parameter %d", number);
        if (random() % 2) {
            dictionary.Set(key, step);
            expected[number] = step;
        } else {
            // Erasing from the map yields 1 if the number was present, so Remove has to report
            // whether it found the key.
            EXPECT_EQ(dictionary.Remove(key), expected.erase(number) == 1);
        }
        ASSERT_EQ(dictionary.Size(), static_cast<int>(expected.size()));
        const int probe = random() % 200;
        const auto entry = expected.find(probe);
        // Stored steps start at 0, so -1 can only mean that the key is absent.
        ASSERT_EQ(dictionary.Get(String(32, "parameter %d", probe), -1), entry == expected.end() ? -1 : entry->second);
    }
}

TEST(Dictionary, ReadsByTypeWithADefault)
{
    LogKeeper host;
    Dictionary parameters;
    parameters.Set("flag", true);
    parameters.Set("text", "12");
    parameters.Set("word", "abc");
    parameters.Set("colour", Colourb(1, 2, 3, 4));
    EXPECT_EQ(parameters.Get("flag", String()), "1");
    EXPECT_TRUE(parameters.Get("flag", false));
    EXPECT_EQ(parameters.Get("text", 5), 12);
    // A text that is no number yields the default silently. The colour below yields it too, but
    // leaves a message because no conversion to int exists.
    EXPECT_EQ(parameters.Get("word", 5), 5);
    EXPECT_EQ(parameters.Get("missing", 5), 5);
    EXPECT_TRUE(host.lines.empty());
    EXPECT_EQ(parameters.Get("colour", 5), 5);
    EXPECT_EQ(host.Take(), std::vector<std::string>{"No converter specified."});
}

TEST(Dictionary, RefusesWhatItCannotHold)
{
    LogKeeper host;
    Dictionary dictionary;
    dictionary.Set("", 1);
    EXPECT_EQ(host.Take(), std::vector<std::string>{"Unable to set value on dictionary, empty key specified."});
    // Empty variants must not take up entries, even under twenty different keys.
    for (int i = 0; i < 20; ++i)
        dictionary.Set(String(8, "%d", i), Variant());
    EXPECT_TRUE(dictionary.IsEmpty());

    dictionary.Set("a", 1);
    // Setting an empty variant on an existing key removes the entry.
    dictionary.Set("a", Variant());
    EXPECT_EQ(dictionary.Get("a"), nullptr);
    EXPECT_EQ(dictionary.Size(), 0);
}

TEST(Dictionary, CopiesAndMergesEvenItself)
{
    Dictionary small, large;
    small.Set("id", "small");
    SetAll(large, "id class style onclick src width height");
    small.Merge(large);
    // The merged value wins: had "small" remained, reading it as a number would give the default
    // 0. The shared id leaves seven keys.
    EXPECT_EQ(small.Get("id", 0), 1);
    EXPECT_EQ(small.Size(), 7);

    // Both names mean one object, so assignment and merging read from what they write and must not
    // empty it first.
    const Dictionary& same = small;
    small = same;
    small.Merge(same);
    EXPECT_EQ(small.Size(), 7);
    small.Clear();
    EXPECT_EQ(Order(small), "");
    SetAll(small, "id");
    // Assigning a smaller dictionary has to drop the keys that the larger one held.
    large = small;
    EXPECT_EQ(Order(large), "id");
}

} // namespace
