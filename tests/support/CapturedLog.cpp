#include "support/CapturedLog.h"

#include <mutex>

namespace support {

using pelio2d::LogPriority;

struct CapturedLog::Record {
    std::mutex mutex;
    std::vector<std::pair<LogPriority, std::string>> lines;
};

CapturedLog::CapturedLog() : record(std::make_shared<Record>())
{
    pelio2d::setLogSink([record = record](LogPriority priority, const std::string&, const std::string& line) {
        const std::lock_guard lock(record->mutex);
        record->lines.emplace_back(priority, line);
    });
}

CapturedLog::~CapturedLog()
{
    pelio2d::setLogSink({});
}

std::vector<std::string> CapturedLog::lines(LogPriority least) const
{
    const std::lock_guard lock(record->mutex);
    std::vector<std::string> chosen;
    for (const auto& [priority, line] : record->lines)
        if (priority >= least)
            chosen.push_back(line);
    return chosen;
}

std::string CapturedLog::text() const
{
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
