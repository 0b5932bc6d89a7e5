/*
 * Draws a random number at the first call and stores it in the user defaults, from which later
 * calls read it.
 */
#include "services/updater/ABTestingManager.h"

#include "platform/package/UserDefaults.h"

#include <mutex>
#include <random>

namespace zu {

using pelio2d::UserDefaults;

int ABTestingManager::getID()
{
    constexpr auto key = "ABTestingID";
    constexpr int none = -1, buckets = 3628800;
    static std::mutex mutex;
    // The lock spans both the read and the write, so two simultaneous first calls cannot draw
    // different numbers.
    const std::lock_guard lock(mutex);
    int bucket = int(UserDefaults::getInt(key, none));
    if (bucket == none) {
        // The C library's generator belongs to the GL thread.
        std::random_device source;
        bucket = std::uniform_int_distribution(0, buckets - 1)(source);
        UserDefaults::setInt(key, bucket);
        UserDefaults::flush();
    }
    return bucket;
}

} // namespace zu
