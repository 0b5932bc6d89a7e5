#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <vector>

namespace json {

/// Memory that is given out piece by piece and returned all at once: a language file is ten thousand small values.
class Arena {
public:
    void* take(size_t bytes)
    {
        bytes = (bytes + alignof(std::max_align_t) - 1) / alignof(std::max_align_t) * alignof(std::max_align_t);
        if (bytes > left)
            grow(bytes);
        left -= bytes;
        return next += bytes, next - bytes;
    }

private:
    void grow(size_t bytes)
    {
        // Small documents are common, large ones should not take many steps.
        const size_t size = std::max(bytes, chunks.empty() ? size_t(1024) : std::min(taken, size_t(1) << 16));
        chunks.push_back(std::unique_ptr<std::byte[]>(new std::byte[size]));
        next = chunks.back().get();
        left = size;
        taken += size;
    }

    std::vector<std::unique_ptr<std::byte[]>> chunks;
    std::byte* next = nullptr;
    size_t left = 0;
    size_t taken = 0;
};

} // namespace json
