#pragma once

#include <cstddef>
#include <cstdint>

namespace pelio2d {

/// One open file of the package. Destruction closes it.
class Asset {
public:
    /// Takes the descriptor over.
    Asset(int descriptor, int64_t length);
    ~Asset();
    Asset(const Asset&) = delete;
    Asset& operator=(const Asset&) = delete;

    /// Bytes read; 0 at the end, negative on an error.
    int64_t read(void* buffer, size_t count);
    /// Origin 0 start, 1 current, 2 end. The new position, or -1 and no move.
    int64_t seek(int64_t offset, int origin);
    int64_t length() const { return size; }

private:
    int descriptor;
    int64_t size;
};

} // namespace pelio2d
