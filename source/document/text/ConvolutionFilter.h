#pragma once

#include "document/values/Types.h"
#include "document/values/Vector2.h"

#include <vector>

namespace Folio::Core {

/// Redraws a picture, each pixel from its neighbours: their mean, or the strongest or weakest of them.
class ConvolutionFilter {
public:
    enum FilterOperation { MEAN, MAXIMUM, MINIMUM };

    /// All weights start at 0; false for a radius without neighbours.
    bool Initialise(int radius, FilterOperation operation);

    /// A row of weights; rows past the edges give the nearest.
    float* operator[](int row);

    /// Reads a byte a pixel and writes the alpha of four bytes a pixel. The offset is where the source begins in the
    /// destination; around it, everything is 0.
    void Run(byte* destination, const Vector2i& destination_dimensions, int destination_stride, const byte* source,
             const Vector2i& source_dimensions, const Vector2i& source_offset) const;

private:
    template <typename Combine>
    void Filter(Combine combine, byte* destination, const Vector2i& destination_dimensions, int destination_stride,
                const byte* source, const Vector2i& source_dimensions, const Vector2i& source_offset) const;

    int kernel_size = 0;
    std::vector<float> kernel;
    FilterOperation operation = MEAN;
};

} // namespace Folio::Core
