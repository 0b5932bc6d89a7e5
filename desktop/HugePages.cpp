// Puts the start of the program's heap on transparent huge pages, where the kernel offers them.
//
// Before its first frame the program touches some 40 MB of fresh heap: the interpreter, the shader compiler, pictures
// and a software driver's framebuffers. In pages of 4 KB the page faults take longer than the work itself, above all in
// a virtual machine. glibc has a tunable for this, but reads it only from the environment.

#include <cstdint>
#include <cstdlib>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

namespace {

/// Enough for the menu and a web page above it. Address space only: memory is spent when it is touched.
constexpr int reserve = 128 << 20;
/// Larger blocks get a mapping of their own. glibc's own threshold begins lower and climbs to this.
constexpr int largestHeapBlock = 32 << 20;
/// glibc's default.
constexpr int usualPadding = 128 << 10;

void useHugePages(int, char**, char**)
{
    const auto heapEnd = [] { return reinterpret_cast<uintptr_t>(sbrk(0)); };
    const uintptr_t pageSize = getpagesize(), begin = (heapEnd() + pageSize - 1) / pageSize * pageSize;

    mallopt(M_MMAP_THRESHOLD, largestHeapBlock);
    // What is given back to the kernel would return in small pages.
    mallopt(M_TRIM_THRESHOLD, reserve + largestHeapBlock);
    // The heap grows by the reserve with the first block that doesn't fit.
    mallopt(M_TOP_PAD, reserve);
    void* volatile block = std::malloc(2 * usualPadding);
    std::free(block);
    mallopt(M_TOP_PAD, usualPadding);

    // Another allocator, such as a sanitizer's, leaves this heap alone.
    if (heapEnd() > begin)
        madvise(reinterpret_cast<void*>(begin), heapEnd() - begin, MADV_HUGEPAGE);
}

// The dynamic loader runs this before the initialisers of any shared library, and so before the interpreter starts.
__attribute__((section(".preinit_array"), used)) void (*runFirst)(int, char**, char**) = useHugePages;

} // namespace
