#include "document/transforms/Transform.h"
#include "document/Host.h"
#include "document/elements/Element.h"
#include "document/transforms/PropertyParserTransform.h"
#include "document/transforms/TransformPrimitive.h"

#include <gtest/gtest.h>

using namespace Folio::Core;

namespace {

using TransformReference = SharedConstReference<Transform>;

TransformReference Parse(const char* text)
{
    Property property;
    return PropertyParserTransform().ParseValue(property, text, {}) ? property.Get<TransformReference>()
                                                                    : TransformReference();
}

/// An element of its own, 200 wide and 400 high.
class TransformTest : public testing::Test {
protected:
    TransformTest() { element->SetBox(Box({200, 400})); }
    ~TransformTest() override
    {
        element->RemoveReference();
        delete element;
    }

    /// Where the point (1, 2, 0) goes.
    Vector3f Moved(const Transform& transform) const
    {
        Matrix4f product = Matrix4f::Identity(), matrix;
        for (int i = 0; i < transform.GetNumPrimitives(); ++i) {
            if (transform.GetPrimitive(i).ResolveTransform(matrix, *element))
                product *= matrix;
        }
        return product * Vector4f(1, 2, 0, 1);
    }

    LogKeeper host;
    Element* element = new Element("div");
};

TEST_F(TransformTest, ReadsFunctionsInTheirOrder)
{
    const struct {
        const char* text;
        Vector3f moved;
    } cases[] = {
        {"", {1, 2, 0}},
        {"matrix(1, 0, 20, 0, 1, 30)", {21, 32, 0}},
        {"matrix3d(1,0,0,5, 0,1,0,6, 0,0,1,7, 0,0,0,1)", {6, 8, 7}},
        {"scale(50%, 2)", {0.5f, 4, 0}},
        {" scale3d ( 2 , 2,1 )rotate(90DEG) ", {-4, 2, 0}},
        {"rotate(90deg) scale(2, 1)", {-2, 2, 0}},
        {"rotate3d(0, 0, 1px, 1.5707963rad)", {-2, 1, 0}},
        {"rotateZ(90)", {-2, 1, 0}},
        {"rotate(90%)", {-2, 1, 0}},
        {"skew(45deg, 0)", {1, 3, 0}},
        {"translateX(50%)translateY(50%) translateZ(10%)", {101, 202, 40}},
        {"translate3d(10px, 5, 1%)", {11, 7, 4}},
        {"perspective(500px)", {1, 2, 0}},
    };
    for (const auto& [text, moved] : cases) {
        const TransformReference transform = Parse(text);
        ASSERT_TRUE(transform) << text;
        const Vector3f actual = Moved(*transform);
        for (int i = 0; i < 3; ++i)
            EXPECT_NEAR(actual[i], moved[i], 0.0001f) << text;
    }
}

TEST_F(TransformTest, APerspectiveIsADistanceAndNoMatrix)
{
    const TransformReference transform = Parse("perspective(50%)");
    float distance = 0;
    EXPECT_TRUE(transform->GetPrimitive(0).ResolvePerspective(distance, *element));
    EXPECT_EQ(distance, 200);
}

TEST(PropertyParserTransform, RefusesWhatIsNoFunction)
{
    for (const char* text : {"  ", "none", "translate(10px)", "scale(2)", "skew(10deg)", "Rotate(45deg)", "rotate(",
                             "rotate()", "rotate(45deg", "rotate(45deg) x", "scale(2,2,2)", "rotate(45px)",
                             "matrix(1, 0, 0, 1, 10px, 0)", "scale(2 2)"})
        EXPECT_FALSE(Parse(text)) << text;
}

TEST_F(TransformTest, CopiesAreTheirOwn)
{
    const TransformReference original = Parse("scale(2, 2) rotate(90) scale(3, 1)");
    ASSERT_EQ(original->GetNumPrimitives(), 3);
    const auto copy = Adopt(new Transform(*original));
    const Vector3f moved = Moved(*original);
    copy->ClearPrimitives();
    EXPECT_TRUE(Moved(*original).x == moved.x);
    *copy = *original;
    EXPECT_EQ(copy->GetNumPrimitives(), 3);
    EXPECT_EQ(copy->GetReferenceCount(), 1);
    EXPECT_EQ(Moved(*copy).x, moved.x);
}

} // namespace
