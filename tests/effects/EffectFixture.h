/*
 * Gives effect tests a drawing scene and a package of their own, filled from the sample book
 * before the test's body runs, and compares pixels by their worst channel.
 */
#pragma once

#include "engine/GlFixture.h"
#include "support/TempPackage.h"

namespace pelio2d {

/// A scene with the sample book's shaders and meshes.
class EffectFixture : public GlFixture {
protected:
    EffectFixture() { files.linkFrom(BOOK_SAMPLE_PACKAGE); }

    void expectColour(const Vec2& point, const RgbColour& wanted, int tolerance = 4)
    {
        const ByteColour seen = host.colourAt(point.x, point.y);
        const int error =
            std::max({std::abs(seen.r - wanted.r), std::abs(seen.g - wanted.g), std::abs(seen.b - wanted.b)});
        // The plus signs make the stream print the channels as numbers and not as characters.
        EXPECT_LE(error, tolerance) << "at " << point.x << ", " << point.y << " is " << +seen.r << " " << +seen.g << " "
                                    << +seen.b;
    }

    support::TempPackage files{BOOK_TEST_OUTPUT};
};

} // namespace pelio2d
