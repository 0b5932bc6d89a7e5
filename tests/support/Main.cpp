/*
 * Runs the tests with an observer that turns a failed assertion of the tested code into a test
 * failure, unless an ExpectedAssertions object lives.
 */
#include "platform/package/AssertionObserver.h"
#include "support/Assertions.h"

#include <gmock/gmock.h>

#include <atomic>

namespace {

// Atomic, so that an assertion may fail on another thread than the test's.
std::atomic<bool> isExpected{false}, wasSeen{false};

void observe(const char* text)
{
    if (isExpected)
        wasSeen = true;
    else
        ADD_FAILURE() << "An assertion failed: " << text;
}

} // namespace

support::ExpectedAssertions::ExpectedAssertions()
{
    // Forgets what an earlier object saw, before expecting anew.
    wasSeen = false;
    isExpected = true;
}

support::ExpectedAssertions::~ExpectedAssertions()
{
    isExpected = false;
    EXPECT_TRUE(wasSeen) << "No assertion failed, though one was expected";
}

int main(int count, char** arguments)
{
    testing::InitGoogleMock(&count, arguments);
    pelio2d::setAssertionObserver(observe);
    const int result = RUN_ALL_TESTS();
    pelio2d::setAssertionObserver(nullptr);
    return result;
}
