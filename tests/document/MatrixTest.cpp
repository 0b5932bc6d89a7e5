/*
 * Checks vector, colour, integer and matrix arithmetic, then the two state classes that combine
 * matrices. Matrix results pass through Apply, which sends a point through the matrix, and
 * ExpectNear, which compares component by component. The state tests change one object step by
 * step, so each expectation depends on the calls before it.
 */
#include "document/transforms/TransformState.h"
#include "document/transforms/ViewState.h"
#include "document/values/Colour.h"

#include <gtest/gtest.h>

using namespace Folio::Core;

namespace {

constexpr float tolerance = 0.001f;

void ExpectNear(const Vector3f& actual, const Vector3f& expected)
{
    for (int i = 0; i < 3; ++i)
        EXPECT_NEAR(actual[i], expected[i], tolerance) << "component " << i;
}

Vector3f Apply(const Matrix4f& matrix, const Vector3f& point)
{
    // The point enters with w = 1, so translations act on it. The perspective case below also
    // needs the result divided by w: x = 3 at z = -3 comes out as 3 / 3 = 1.
    return matrix * Vector4f(point, 1);
}

TEST(Vector, MeasuresAndTurns)
{
    EXPECT_TRUE(Vector2f(3, 4).Normalise() == Vector2f(0.6f, 0.8f));
    // A vector this short is returned unchanged instead of being divided by a length near zero.
    EXPECT_TRUE(Vector2f(0.00001f, 0).Normalise() == Vector2f(0.00001f, 0));
    // The true length is about 0.007, but so small a length must count as exactly 0.
    EXPECT_EQ(Vector2f(0.005f, 0.005f).Magnitude(), 0);
    // The angle is in radians here, while the matrix functions below take degrees.
    EXPECT_NEAR(Vector2f(1, 0).Rotate(1.5708f).y, 1, tolerance);
    EXPECT_TRUE(Vector2i(7, -7) / 2 == Vector2i(3, -3));
}

TEST(Colour, BytesWrap)
{
    // Each channel wraps at 256 on its own: 200 + 100 = 300 becomes 44, and 255 + 1 becomes 0.
    const Colourb sum = Colourb(200, 100, 50, 255) + Colourb(100, 200, 250, 1);
    EXPECT_TRUE(sum == Colourb(44, 44, 44, 0));
    // Scaling cuts the fraction off: 255 * 0.5 = 127.5 gives 127.
    EXPECT_TRUE(Colourb(200, 100, 50, 255) * 0.5f == Colourb(100, 50, 25, 127));
}

TEST(Math, GoesToIntegersByItsOwnRules)
{
    // Halves go away from zero, so -2.5 becomes -3 and not -2.
    EXPECT_EQ(Math::Round(2.5f), 3);
    EXPECT_EQ(Math::Round(-2.5f), -3);
    EXPECT_EQ(Math::RoundDown(-0.5f), -1);
    EXPECT_EQ(Math::ToPowerOfTwo(5), 8);
    EXPECT_EQ(Math::ToPowerOfTwo(8), 8);
    // The next power is 2^31, which doesn't fit a positive int and shows up as the lowest negative
    // one.
    EXPECT_EQ(Math::ToPowerOfTwo(0x40000001), static_cast<int>(0x80000000));
    EXPECT_EQ(Math::HexToDecimal('g'), -1);
    // With the bounds reversed the lower one is tested first: 1 is below 3 and gives 3, while 5
    // passes that test and is cut to 0.
    EXPECT_EQ(Math::Clamp(5, 3, 0), 0);
    EXPECT_EQ(Math::Clamp(1, 3, 0), 3);
}

TEST(Matrix4, MovesPointsAsTheFunctionsSay)
{
    // An axis of any length turns alike, but a zero axis leaves only the cosine: 2 * cos 60 = 1.
    // In a product the right-hand matrix acts first: 1 * 2 + 5 = 7.
    const struct {
        Matrix4f matrix;
        Vector3f point, expected;
    } cases[] = {
        {Matrix4f::Translate(1, 2, 3), {0, 0, 0}, {1, 2, 3}},
        {Matrix4f::RotateZ(90), {1, 0, 0}, {0, 1, 0}},
        {Matrix4f::RotateX(90), {0, 1, 0}, {0, 0, 1}},
        {Matrix4f::RotateY(90), {0, 0, 1}, {1, 0, 0}},
        {Matrix4f::Rotate({0, 0, 5}, 90), {1, 0, 0}, {0, 1, 0}},
        {Matrix4f::Rotate({0, 0, 0}, 60), {2, 2, 2}, {1, 1, 1}},
        {Matrix4f::Skew(45, 0), {1, 0, 0}, {1, 1, 0}},
        {Matrix4f::SkewY(45), {0, 1, 0}, {1, 1, 0}},
        {Matrix4f::ProjectOrtho(0, 800, 600, 0, -1, 1), {0, 0, 0}, {-1, 1, 0}},
        {Matrix4f::ProjectOrtho(0, 800, 600, 0, -1, 1), {800, 600, 1}, {1, -1, 1}},
        {Matrix4f::ProjectPerspective(-1, 1, -1, 1, 1, 3), {3, 0, -3}, {1, 0, 1}},
        {Matrix4f::TranslateX(5) * Matrix4f::ScaleX(2), {1, 0, 0}, {7, 0, 0}},
    };
    for (const auto& [matrix, point, expected] : cases) {
        SCOPED_TRACE(&matrix - &cases[0].matrix);
        ExpectNear(Apply(matrix, point), expected);
    }

    const Matrix4f moved = Matrix4f::Translate(1, 2, 3);
    // Elements lie column by column, so index 13 = 3 * 4 + 1 is the second row of the fourth
    // column, the same number GetRow(1)[3] reads.
    const float* elements = moved;
    EXPECT_EQ(elements[13], 2);
    EXPECT_EQ(moved.GetRow(1)[3], 2);
}

TEST(Matrix4, InvertsWhatCanBeInverted)
{
    Matrix4f matrix = Matrix4f::Translate(1, 2, 3) * Matrix4f::Rotate({1, 2, 3}, 50) * Matrix4f::Scale(2, 4, 8) *
                      Matrix4f::ProjectPerspective(-2, 1, -1, 1, 1, 30);
    // Invert works in place, so the product below needs this copy.
    const Matrix4f original = matrix;
    ASSERT_TRUE(matrix.Invert());
    ExpectNear(Apply(matrix * original, {4, 5, 6}), {4, 5, 6});

    // The zero on the diagonal makes the determinant 0. Invert must then refuse and leave the
    // matrix as it was.
    Matrix4f flat = Matrix4f::Diag(0, 4, 8, 1);
    EXPECT_FALSE(flat.Invert());
    ExpectNear(Apply(flat, {1, 1, 1}), {0, 4, 8});
}

TEST(ViewState, FindsTheWayBackFromTheScreen)
{
    ViewState state;
    Matrix4f inverse;
    EXPECT_FALSE(state.GetProjectionViewInv(inverse));
    ExpectNear(state.Project({1, 2, 3}), {1, 2, 3});

    const Matrix4f view = Matrix4f::Translate(10, 20, 0) * Matrix4f::RotateZ(30);
    state.SetView(&view);
    ExpectNear(state.Unproject(state.Project({1, 2, 3})), {1, 2, 3});
    const Matrix4f projection = Matrix4f::ProjectOrtho(0, 800, 600, 0, -1, 1);
    state.SetProjection(&projection);
    ExpectNear(state.Unproject(state.Project({1, 2, 3})), {1, 2, 3});
    // Only the projection is left, so an inverse that still contained the view would miss the
    // origin here.
    state.SetView(nullptr);
    ExpectNear(state.Unproject({-1, 1, 0}), {0, 0, 0});
}

TEST(TransformState, CombinesWhatItHas)
{
    TransformState state;
    ExpectNear(state.Transform({1, 2, 3}), {1, 2, 3});
    // The parent acts after the own transform: 1 * 2 + 5 = 7. The other order would give 12.
    const Matrix4f own = Matrix4f::Scale(2, 2, 1), parent = Matrix4f::TranslateX(5);
    state.SetTransform(&own);
    ExpectNear(state.Transform({1, 0, 0}), {2, 0, 0});
    state.SetParentRecursiveTransform(&parent);
    ExpectNear(state.Transform({1, 0, 0}), {7, 0, 0});
    ExpectNear(state.Untransform({7, 0, 0}), {1, 0, 0});
    state.SetTransform(nullptr);
    ExpectNear(state.Transform({1, 0, 0}), {6, 0, 0});
}

TEST(TransformState, PerspectivesKeepTheDocumentPlane)
{
    // What lies in the plane of the document fills the view, whatever the distance.
    for (const float distance : {0.0f, 10.0f, 100.0f, 1000.0f}) {
        const TransformState::Perspective perspective{distance, {800, 600}, {300, 200}};
        const Vector3f corner = perspective.Project({800, 600, 0});
        EXPECT_NEAR(corner.x, 1, tolerance);
        EXPECT_NEAR(corner.y, -1, tolerance);
        const Vector3f back = perspective.Unproject(perspective.Project({10, 20, 0}));
        // An error on the screen grows on the way back: a width of 2 there spans 800 here, so
        // 0.0001 becomes 0.04.
        EXPECT_NEAR(back.x, 10, 0.1f);
        EXPECT_NEAR(back.y, 20, 0.1f);
    }
    // A negative distance means no perspective, and points pass unchanged.
    const TransformState::LocalPerspective none{-1, {800, 600}};
    ExpectNear(none.Project({1, 2, 3}), {1, 2, 3});
}

} // namespace
