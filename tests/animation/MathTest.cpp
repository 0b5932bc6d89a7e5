/*
 * Checks the vector and matrix functions against results worked out by hand, with the rounding
 * that films rely on.
 */
#include "animation/math/Matrices.h"

#include <cmath>
#include <gtest/gtest.h>

namespace DUD {

namespace {

TEST(Mathematics, HasColumnsAndTurnsCounterClockwise)
{
    vec4 corner = ortho(0, 100, 0, 50, 0, 1) * vec4(100, 50, 0, 1);
    EXPECT_FLOAT_EQ(corner.x, 1);
    EXPECT_FLOAT_EQ(corner.y, 1);
    EXPECT_FLOAT_EQ(corner.z, -1);

    // The matrix on the right works first: 1 * 2 + 5 = 7. The other way round it would be 12.
    vec4 moved = translate(5, 0, 0) * scale(2, 2, 2) * vec4(1, 1, 1, 1);
    EXPECT_FLOAT_EQ(moved.x, 7);

    EXPECT_NEAR(rotate(vec2(1, 0), 90).y, 1, 1e-6);
    EXPECT_NEAR(rotate(vec3(1, 0, 0), 90, {0, 0, 1}).y, 1, 0.01);
    EXPECT_NEAR((look({0, 0, 5}, {0, 0, 0}, {0, 1, 0}) * vec4(0, 0, 0, 1)).z, -5, 0.02);
    EXPECT_NEAR((perspective(90, 1, 1, 10) * vec4(0, 0, -10, 1)).z, 10, 1e-4);
}

TEST(Mathematics, InvertsWhatItMultiplies)
{
    const mat4 m4 = translate(3, -2, 5) * rotate(40, {1, 2, 3}) * scale(2, 3, 4);
    const mat3 m3(m4);
    const mat2 m2(m4);
    // The diagonal of a 4 x 4 matrix lies at 0, 5, 10 and 15, the multiples of size + 1.
    auto expectIdentity = [](const auto& product) {
        constexpr int size = std::decay_t<decltype(product)>::size;
        for (int i = 0; i < size * size; ++i)
            EXPECT_NEAR(product[i], i % (size + 1) ? 0 : 1, 1e-4) << size << " " << i;
    };
    expectIdentity(m4 * inverse(m4));
    expectIdentity(m3 * inverse(m3));
    expectIdentity(m2 * inverse(m2));
}

TEST(Mathematics, RoundsAsFilesExpect)
{
    EXPECT_NEAR(length(vec2(3, 4)), 5, 0.01);
    EXPECT_EQ(normalize(vec2()).x, 0);
    // The fraction is cut off towards zero, and 40000 wraps round to 40000 - 65536 = -25536.
    // Below, premultiplying gives 85 * 147 / 255 = 49.
    sVec2 cut = vec2tosVec2({-1.7f, 40000});
    EXPECT_EQ(cut.x, -1);
    EXPECT_EQ(cut.y, -25536);
    EXPECT_EQ(premultiply({85, 85, 85, 147}).r, 49);
    EXPECT_EQ(refract(vec2(1, 0), vec2(0, 1), 2).x, 0) << "nothing gets through";
}

} // namespace

} // namespace DUD
