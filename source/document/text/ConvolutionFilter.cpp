#include "document/text/ConvolutionFilter.h"

#include "document/values/Assert.h"

#include <algorithm>

namespace Folio::Core {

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
    const auto filter = [&](auto combine) {
        Filter(combine, destination, destination_dimensions, destination_stride, source, source_dimensions,
               source_offset);
    };
    switch (operation) {
    case MEAN:
        return filter([this](int value, int sample, int number) {
            const int sum = value + sample;
            return number == kernel_size * kernel_size ? sum / number : sum;
        });
    case MAXIMUM:
        return filter([](int value, int sample, int) { return std::max(value, sample); });
    case MINIMUM:
        return filter([](int value, int sample, int number) { return number == 1 ? sample : std::min(value, sample); });
    }
}

/// `combine` gets the value so far, the next sample and its number, from 1.
template <typename Combine>
void ConvolutionFilter::Filter(Combine combine, byte* destination, const Vector2i& destination_dimensions,
                               int destination_stride, const byte* source, const Vector2i& source_dimensions,
                               const Vector2i& source_offset) const
{
    const int half = kernel_size / 2;
    for (int y = 0; y < destination_dimensions.y; ++y, destination += destination_stride) {
        for (int x = 0; x < destination_dimensions.x; ++x) {
            int value = 0, number = 0;
            for (int i = 0; i < kernel_size; ++i) {
                const int source_y = y - source_offset.y - half + i;
                for (int j = 0; j < kernel_size; ++j) {
                    const int source_x = x - source_offset.x - half + j;
                    const bool is_inside = source_x >= 0 && source_x < source_dimensions.x && source_y >= 0 &&
                                           source_y < source_dimensions.y;
                    const int sample = is_inside ? static_cast<int>(source[source_y * source_dimensions.x + source_x] *
                                                                    kernel[i * kernel_size + j])
                                                 : 0;
                    value = combine(value, sample, ++number);
                }
            }
            destination[4 * x + 3] = static_cast<byte>(std::min(value, 255));
        }
    }
}

} // namespace Folio::Core
