#pragma once

#include "services/accounts/AccountFiles.h"
#include "services/accounts/AchievementRegisters.h"
#include "services/accounts/KavoAccountController.h"
#include "support/BookFixture.h"
#include "support/LocalServer.h"

namespace zu {

namespace family = support::family;

/// The book beside the local server. Going to the menu is only counted.
struct AccountFixture : support::BookFixture {
    void SetUp() override
    {
        // An earlier test in this process may have left its login in memory.
        Login().copyToMemory();
        restart();
    }

    void restart(const std::string& language = "en", const support::Device& device = support::smallTablet)
    {
        start(language, device);
        KavoAccountController::setGotoMenuCallback([this] { ++menuVisits; });
        settle();
    }

    /// Until every request has been delivered.
    void settle()
    {
        ASSERT_TRUE(runUntil([&] { return linesWith("Thread created") == linesWith("Thread joined"); }));
    }

    /// As after an earlier run: the login is saved and the child list is cached.
    void logIn(const std::string& email = family::email)
    {
        Login{email, family::password}.save();
        AccountRequest::create({}, AccountRequest::Kind::Children);
        settle();
    }

    long linesWith(const std::string& text) const
    {
        const auto lines = log.lines();
        return std::count_if(lines.begin(), lines.end(), [&](auto& line) { return line.find(text) != line.npos; });
    }

    void awaitRequests(const std::string& path, size_t count = 1)
    {
        ASSERT_TRUE(runUntil([&] { return server.requests(path).size() >= count; }));
    }

    support::LocalServer server{files.package};
    int menuVisits = 0;
};

} // namespace zu
