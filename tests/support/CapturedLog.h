#pragma once

#include "platform/package/Log.h"

#include <memory>
#include <string>
#include <vector>

namespace support {

/// Collects the log while it lives, from every thread. One lives at a time.
class CapturedLog {
public:
    CapturedLog();
    ~CapturedLog();
    CapturedLog(const CapturedLog&) = delete;
    CapturedLog& operator=(const CapturedLog&) = delete;

    /// Those of this priority or a higher one.
    std::vector<std::string> lines(pelio2d::LogPriority least = pelio2d::LogPriority::Debug) const;
    /// Each as "tag|line".
    std::vector<std::string> taggedLines() const;
    /// Warnings and errors.
    std::vector<std::string> failures() const { return lines(pelio2d::LogPriority::Warning); }
    /// All lines, each with its line break.
    std::string text() const;
    bool contains(const std::string& part) const { return text().find(part) != std::string::npos; }
    void clear();

private:
    struct Record;
    // Shared with the sink, which another thread may still be running.
    std::shared_ptr<Record> record;
};

} // namespace support
