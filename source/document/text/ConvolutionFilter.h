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
    struct Picture;
    /// Neighbours side by side with one weight. The strongest or weakest of them is found in few steps; a mean needs
    /// each by itself.
    struct Neighbours {
        float weight;
        int length;
        int distance; // from the pixel to the first, in the weighted copy of the picture
    };

    std::vector<Neighbours> FindNeighbours(int stride) const;
    template <typename Value, typename Combine>
    std::vector<Value> Filter(const Picture& picture, const Vector2i& dimensions, int stride, Value start,
                              Combine combine) const;

    int kernel_size = 0;
    std::vector<float> kernel;
    FilterOperation operation = MEAN;
};

} // namespace Folio::Core
