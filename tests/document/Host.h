/*
 * Stands in as the engine's host for a test: the constructor swaps it in, the destructor puts the
 * former host back, and in between it gathers what is logged until Take() hands the texts out.
 * Assertions still in the log at the end fail the running test. The clock stands still unless a
 * test sets it.
 */
#pragma once

#include "document/elements/Core.h"
#include "document/values/SystemInterface.h"

#include <gtest/gtest.h>
#include <ostream>
#include <string>
#include <vector>

namespace Folio::Core {

inline void PrintTo(const String& string, std::ostream* stream)
{
    *stream << '"' << string.CString() << '"';
}

/// A host that keeps what the engine logs. It is installed while the object lives.
class LogKeeper : public SystemInterface {
public:
    LogKeeper() : previous(GetSystemInterface())
    {
        // Keeps the former host alive until the destructor has put it back and gives this
        // reference up.
        if (previous)
            previous->AddReference();
        SetSystemInterface(this);
    }
    ~LogKeeper() noexcept override
    {
        for (const auto& [type, text] : lines)
            EXPECT_NE(type, Log::Assert) << "An assertion failed: " << text;

        SetSystemInterface(previous);
        if (previous)
            previous->RemoveReference();
    }

    Time GetElapsedTime() override { return time; }
    bool LogMessage(Log::Type type, const String& message) override
    {
        lines.emplace_back(type, message.CString());
        return answer;
    }

    /// The texts, without assertions' places in the source; empties the log.
    std::vector<std::string> Take()
    {
        std::vector<std::string> texts;
        // An assertion's text is cut at its first line break; without a break, find() gives npos
        // and the whole text stays.
        for (const auto& [type, text] : lines)
            texts.push_back(type == Log::Assert ? text.substr(0, text.find('\n')) : text);
        lines.clear();
        return texts;
    }

    Time time = 0;
    bool answer = true;
    std::vector<std::pair<Log::Type, std::string>> lines;

private:
    SystemInterface* previous;
};

} // namespace Folio::Core
