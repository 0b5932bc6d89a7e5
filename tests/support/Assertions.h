#pragma once

namespace support {

/// An assertion that fails in the code under test fails the test, unless one of these lives. It in turn fails the test
/// when no assertion has failed by its end.
class ExpectedAssertions {
public:
    ExpectedAssertions();
    ~ExpectedAssertions();
    ExpectedAssertions(const ExpectedAssertions&) = delete;
    ExpectedAssertions& operator=(const ExpectedAssertions&) = delete;
};

} // namespace support
