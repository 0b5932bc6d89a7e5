/*
 * Checks that a WeakRef tells objects apart by more than their address, and that functions handed
 * over with an owner are dropped if that owner dies before the frame.
 */
#include "platform/engine/base/Director.h"

#include <gtest/gtest.h>

#include <optional>
#include <thread>

using namespace pelio2d;

TEST(WeakRef, doesNotMistakeANewObjectAtTheSameAddress)
{
    std::optional<Object> place(std::in_place);
    const WeakRef<Object> first(&*place);
    // Destroys the first object and builds another in the same storage.
    place.emplace();
    EXPECT_FALSE(first.lock());
    EXPECT_EQ(WeakRef<Object>(&*place).lock().get(), &*place);
}

TEST(WeakRef, callsFromAWorkerReachOnlyOwnersThatStillLive)
{
    auto kept = Ref<Object>::adopt(new Object), dropped = Ref<Object>::adopt(new Object);
    std::vector<Object*> called;
    std::thread([&, owners = std::vector<WeakRef<Object>>{kept, dropped}] {
        for (const auto& owner : owners)
            Director::shared().runOnGlThread(owner, [&](Object& alive) { called.push_back(&alive); });
    }).join();
    // Both calls are already queued here, so liveness has to be tested when they run.
    dropped = nullptr;
    Director::shared().runFrame();
    EXPECT_EQ(called, std::vector{kept.get()});
}
