#pragma once

#include "platform/engine/base/Callback.h"

#include <atomic>
#include <pthread.h>

namespace pelio2d {

/// Knows the thread that starts the book and runs its frames, so that debug builds can catch a worker in the scene.
class GlThread {
public:
    static void claim() { owner.store(pthread_self(), std::memory_order_relaxed); }
    /// True on any thread until one has claimed.
    static bool isCurrent()
    {
        const pthread_t claimed = owner.load(std::memory_order_relaxed);
        return !claimed || pthread_equal(claimed, pthread_self());
    }

private:
    inline static std::atomic<pthread_t> owner{};
};

} // namespace pelio2d

#ifdef NDEBUG
#define PELIO_ASSERT_GL_THREAD() void()
#else
#define PELIO_ASSERT_GL_THREAD() void(PELIO_CHECK(::pelio2d::GlThread::isCurrent()))
#endif
