#include "document/Host.h"
#include "document/transforms/Transform.h"
#include "document/values/TypeConverter.h"

#include <gtest/gtest.h>

using namespace Folio::Core;

namespace {

using TransformReference = SharedConstReference<Transform>;

TEST(Variant, HoldsWhatItWasGiven)
{
    int object;
    const struct {
        Variant value;
        Variant::Type type;
        const char* text;
    } cases[] = {
        {Variant(), Variant::NONE, ""},
        {true, Variant::INT, "1"},
        {-7, Variant::INT, "-7"},
        {0.5f, Variant::FLOAT, "0.5000"},
        {"lantern light", Variant::STRING, "lantern light"},
        {String("a"), Variant::STRING, "a"},
        {static_cast<unsigned char>(200), Variant::BYTE, "200"},
        {Vector2f(1, 2.5f), Variant::VECTOR2, "1.0000, 2.5000"},
        {Vector3f(1, 2, 3), Variant::VECTOR3, "1.0000, 2.0000, 3.0000"},
        {Vector4f(1, 2, 3, 4), Variant::VECTOR4, "1.0000, 2.0000, 3.0000, 4.0000"},
        {Colourb(255, 0, 0, 255), Variant::COLOURB, "255, 0, 0, 255"},
        {Colourf(1, 0, 0, 1), Variant::COLOURF, "1.0000, 0.0000, 0.0000, 1.0000"},
        {static_cast<void*>(&object), Variant::VOIDPTR, ""},
        {static_cast<unsigned short>(7), Variant::WORD, ""},
        {'x', Variant::CHAR, ""},
    };
    LogKeeper host;
    for (const auto& [value, type, text] : cases) {
        EXPECT_EQ(value.GetType(), type);
        const Variant copy = value;
        EXPECT_EQ(copy.GetType(), type);
        EXPECT_EQ(copy.Get<String>(), text);
    }
    EXPECT_EQ(host.Take(), std::vector<std::string>(3, "No converter specified."));
}

TEST(Variant, ChangesItsKindWithoutLeaks)
{
    Variant value("a text that needs the heap");
    value = *&value;
    EXPECT_EQ(value.Get<String>(), "a text that needs the heap");
    value = "another text that needs the heap";
    Variant moved = std::move(value);
    EXPECT_EQ(value.GetType(), Variant::NONE);
    moved = 3;
    EXPECT_EQ(moved.Get<int>(), 3);
    moved = String("text again, long enough for the heap");
    moved.Clear();
    EXPECT_EQ(moved.GetType(), Variant::NONE);
}

TEST(Variant, SharesATransform)
{
    auto* transform = new Transform();
    Variant value{TransformReference(Adopt(transform))};
    EXPECT_EQ(transform->GetReferenceCount(), 1);
    {
        const Variant copy = value;
        EXPECT_EQ(transform->GetReferenceCount(), 2);
        EXPECT_EQ(copy.Get<TransformReference>().Get(), transform);
        value = copy;
        Variant moved = std::move(value);
        EXPECT_EQ(transform->GetReferenceCount(), 2);
        value = moved;
    }
    EXPECT_EQ(transform->GetReferenceCount(), 1);
}

template <typename T>
void ExpectConversion(const Variant& value, bool is_converted, T expected, T initial = T())
{
    T result = initial;
    EXPECT_EQ(value.GetInto(result), is_converted) << value.Get<String>().CString();
    EXPECT_TRUE(result == expected) << value.Get<String>().CString();
}

TEST(Variant, ConvertsByTheTable)
{
    ExpectConversion<int>("12px", true, 12);
    ExpectConversion<int>(" 42 ", true, 42);
    ExpectConversion<int>("abc", false, 5, 5);
    ExpectConversion<int>(-2.9f, true, -2);
    ExpectConversion<unsigned int>(-2.9f, true, 0);
    ExpectConversion<unsigned int>(-1, true, 0xFFFFFFFF);
    ExpectConversion<float>("abc", true, 0, 5);
    ExpectConversion<float>("1.5em", true, 1.5f);
    ExpectConversion<float>("infinite", true, 0, 5);
    ExpectConversion<float>("nancy", true, 0, 5);
    ExpectConversion<bool>("TRUE", true, true);
    ExpectConversion<bool>("0", true, false, true);
    ExpectConversion<bool>("yes", false, true, true);
    ExpectConversion<bool>(" true", false, false);
    ExpectConversion<unsigned short>('\x80', true, 0xFF80);
    ExpectConversion<Vector2f>("10, 20", true, {10, 20});
    ExpectConversion<Vector2f>("10", false, {1, 2}, {1, 2});
    ExpectConversion<Colourb>("255,128,0,-1,9", true, {255, 128, 0, 255});
    ExpectConversion<Colourb>("255, 128, 0", false, {1, 2, 3, 4}, {1, 2, 3, 4});
    ExpectConversion<Colourb>("300, 0, 0, 255", false, {44, 2, 3, 4}, {1, 2, 3, 4});
    EXPECT_EQ(Variant(1e30f).Get<String>().Length(), 31u);

    String text;
    EXPECT_TRUE((TypeConverter<Vector2i, String>::Convert({3, -4}, text)));
    EXPECT_EQ(text, "3, -4");
}

TEST(Variant, RefusesEveryOtherPairAndGivesZero)
{
    LogKeeper host;
    EXPECT_EQ(Variant(Colourb(1, 2, 3, 4)).Get<int>(), 0);
    EXPECT_EQ(Variant(7).Get<unsigned short>(), 0);
    EXPECT_EQ(Variant(7).Get<ScriptInterface*>(), nullptr);
    EXPECT_TRUE(Variant(7).Get<Vector2f>() == Vector2f(0, 0));
    EXPECT_EQ(host.Take(), std::vector<std::string>(4, "No converter specified."));
    EXPECT_EQ(Variant().Get<int>(), 0);
    EXPECT_TRUE(host.lines.empty());
}

} // namespace
