/*
 * Computes each destination alpha as the mean, maximum or minimum of the weighted source bytes in
 * a square around it. Run places the source in a zero-filled copy with room for the kernel at the
 * edges, Filter combines that copy neighbour by neighbour, and Run writes the outcome into every
 * fourth byte. FindNeighbours orders the neighbours by weight, so that the copy is weighted anew
 * only when the weight changes. Initialise has to succeed first; the weights are then filled in
 * through the row operator.
 */
#include "document/text/ConvolutionFilter.h"

#include "document/values/Assert.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <tuple>

namespace Folio::Core {

struct ConvolutionFilter::Picture {
    /// How long the rows of the copy are. What lies right of one row and left of the next is 0 either way, so both
    /// share their columns.
    int GetStride(int column_count, int kernel_size) const
    {
        // With a destination 10 wide, a kernel of 3 and a picture 8 wide at offset 1, there are 12
        // columns, of which 2 are free on either side. Sharing them leaves a stride of 10. Sharing
        // more than kernel_size - 1 would make the stride shorter than a row of the destination.
        const int shared = std::min(position.x, column_count - position.x - dimensions.x);
        return column_count - std::clamp(shared, 0, kernel_size - 1);
    }

    /// Around the picture the copy is 0.
    template <typename Value>
    void CopyTo(std::vector<Value>& copy, int stride, int row_count, float weight) const
    {
        std::fill(copy.begin(), copy.end(), Value(0));
        // A picture that reaches past the copy is cut on all sides, so no pixel spills into the
        // next row.
        const int end_x = std::min(dimensions.x, stride - position.x);
        const int end_y = std::min(dimensions.y, row_count - position.y);
        for (int y = std::max(-position.y, 0); y < end_y; ++y) {
            const byte* row = pixels + y * dimensions.x;
            Value* target = copy.data() + (position.y + y) * stride + position.x;
            for (int x = std::max(-position.x, 0); x < end_x; ++x)
                target[x] = static_cast<Value>(std::clamp<int>(static_cast<int>(row[x] * weight),
                                                               std::numeric_limits<Value>::min(),
                                                               std::numeric_limits<Value>::max()));
        }
    }

    const byte* pixels;
    Vector2i dimensions;
    Vector2i position; // in the copy
};

bool ConvolutionFilter::Initialise(int radius, FilterOperation new_operation)
{
    if (radius <= 0)
        return false;
    kernel_size = 2 * radius + 1;
    kernel.assign(kernel_size * kernel_size, 0);
    operation = new_operation;
    return true;
}

float* ConvolutionFilter::operator[](int row)
{
    FOLIO_ASSERT(!kernel.empty());
    return kernel.data() + std::clamp(row, 0, std::max(kernel_size - 1, 0)) * kernel_size;
}

void ConvolutionFilter::Run(byte* destination, const Vector2i& destination_dimensions, int destination_stride,
                            const byte* source, const Vector2i& source_dimensions, const Vector2i& source_offset) const
{
    // Shifted by half a kernel, the copy holds the top left neighbour of pixel (x, y) at (x, y)
    // itself, so no distance to a neighbour is negative.
    const Picture picture{source, source_dimensions, source_offset + Vector2i(kernel_size / 2, kernel_size / 2)};
    const int stride = picture.GetStride(destination_dimensions.x + kernel_size - 1, kernel_size);
    const auto write = [&](const auto& values, int divisor) {
        for (int y = 0; y < destination_dimensions.y; ++y) {
            for (int x = 0; x < destination_dimensions.x; ++x)
                destination[y * destination_stride + 4 * x + 3] =
                    static_cast<byte>(std::min(values[y * stride + x] / divisor, 255));
        }
    };

    const Vector2i& size = destination_dimensions;
    switch (operation) {
    case MEAN:
        return write(Filter<int>(picture, size, stride, 0, std::plus<>()), kernel_size * kernel_size);
    case MAXIMUM:
        return write(Filter<byte>(picture, size, stride, 0, [](byte a, byte b) { return std::max(a, b); }), 1);
    case MINIMUM:
        return write(Filter<int>(picture, size, stride, std::numeric_limits<int>::max(),
                                 [](int a, int b) { return std::min(a, b); }),
                     1);
    }
}

std::vector<ConvolutionFilter::Neighbours> ConvolutionFilter::FindNeighbours(int stride) const
{
    std::vector<Neighbours> runs;
    for (int i = 0; i < kernel_size * kernel_size; ++i) {
        const int column = i % kernel_size;
        if (operation != MEAN && column > 0 && runs.back().weight == kernel[i])
            ++runs.back().length;
        else
            runs.push_back({kernel[i], 1, i / kernel_size * stride + column});
    }
    // Equal weights must follow each other for Filter to reuse one weighted copy, and shorter runs
    // must come before longer ones, because samples widened in place can't be narrowed again.
    std::sort(runs.begin(), runs.end(),
              [](const auto& a, const auto& b) { return std::tie(a.weight, a.length) < std::tie(b.weight, b.length); });
    return runs;
}

/// Goes neighbour by neighbour instead of pixel by pixel: each is one pass over all pixels, which the compiler turns
/// into vector instructions.
template <typename Value, typename Combine>
std::vector<Value> ConvolutionFilter::Filter(const Picture& picture, const Vector2i& dimensions, int stride,
                                             Value start, Combine combine) const
{
    // Rows of the copy and of the result are equally long, so that a neighbour is equally far from every pixel.
    const int row_count = dimensions.y + kernel_size - 1;
    // The extra kernel_size samples are for the last row, whose right-hand neighbours may lie
    // beyond the stride.
    std::vector<Value> values(dimensions.y * stride, start), samples(row_count * stride + kernel_size);
    // Above and below the picture there are only zeros, which matter to the weakest neighbour alone.
    const auto sample_count = static_cast<int>(samples.size());
    const bool skips_zeros = operation != MINIMUM;
    // Widened samples up to kernel_size - 1 places before the picture's first row can differ from
    // 0, hence the earlier start.
    const int begin = skips_zeros ? std::max(picture.position.y * stride - kernel_size, 0) : 0;
    const int end =
        skips_zeros ? std::min((picture.position.y + picture.dimensions.y) * stride, sample_count) : sample_count;
    const auto combine_with = [&](std::vector<Value>& target, int distance) {
        const Value* neighbours = samples.data() + distance;
        const int last = std::min(end - distance, static_cast<int>(target.size()));
        for (int i = std::max(begin - distance, 0); i < last; ++i)
            target[i] = combine(target[i], neighbours[i]);
    };

    float weight = 0;
    int span = 1; // neighbours that each sample stands for
    for (const Neighbours& run : FindNeighbours(stride)) {
        if (run.weight != weight) {
            weight = run.weight;
            span = 1;
            picture.CopyTo(samples, stride, row_count, weight);
        }
        // A run of 7 takes three steps: spans of 1, 2 and 4 grow by 1, 2 and 3. The last step
        // counts one neighbour twice, which changes no maximum or minimum but would spoil a sum.
        // Each sample reads a later one, which the forward loop has not altered yet.
        while (span < run.length) {
            const int step = std::min(span, run.length - span);
            combine_with(samples, step);
            span += step;
        }
        combine_with(values, run.distance);
    }
    return values;
}

} // namespace Folio::Core
