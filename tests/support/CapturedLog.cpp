/*
 * Keeps the log lines in a record that the capturing object and its installed sink share, with one
 * mutex for the writes of the sink and the reads of the test.
 */
#include "support/CapturedLog.h"

#include <mutex>
#include <tuple>

namespace support {

using pelio2d::LogPriority;

struct CapturedLog::Record {
    std::mutex mutex;
    std::vector<std::tuple<LogPriority, std::string, std::string>> lines;
};

CapturedLog::CapturedLog() : record(std::make_shared<Record>())
{
    pelio2d::setLogSink([record = record](LogPriority priority, const std::string& tag, const std::string& line) {
        const std::lock_guard lock(record->mutex);
        record->lines.emplace_back(priority, tag, line);
    });
}

CapturedLog::~CapturedLog()
{
    pelio2d::setLogSink({});
}

std::vector<std::string> CapturedLog::lines(LogPriority least) const
{
    // The result is a copy made under the lock, so lines that arrive later do not change it.
    const std::lock_guard lock(record->mutex);
    std::vector<std::string> chosen;
    for (const auto& [priority, tag, line] : record->lines)
        if (priority >= least)
            chosen.push_back(line);
    return chosen;
}

std::vector<std::string> CapturedLog::taggedLines() const
{
    const std::lock_guard lock(record->mutex);
    std::vector<std::string> lines;
    for (const auto& [priority, tag, line] : record->lines)
        lines.push_back(tag + "|" + line);
    return lines;
}

std::string CapturedLog::text() const
{
    // Takes no lock here, because lines() does, and a thread must not lock a std::mutex that it
    // already holds.
    std::string text;
    for (const std::string& line : lines())
        text += line + "\n";
    return text;
}

void CapturedLog::clear()
{
    const std::lock_guard lock(record->mutex);
    record->lines.clear();
}

} // namespace support
