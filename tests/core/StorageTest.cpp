/*
 * Checks the two stores, PersistentData and TempData: conversion through text, refusal of a wrong
 * kind, and use from several threads.
 */
#include "ServicesFixture.h"

#include <boost/lexical_cast.hpp>
#include <thread>

namespace zu {
namespace {

struct Storage : ServicesFixture {};

TEST_F(Storage, KeepsValuesAsTexts)
{
    PersistentData["float"] = 0.1f;
    PersistentData["flag"] = true;
    // C++ prefers turning a literal into bool over std::string. Stored that way it would read as
    // true.
    PersistentData["literal"] = "0";
    // Reloading makes the checks below read what was really saved.
    pelio2d::UserDefaults::reload();

    EXPECT_EQ(pelio2d::UserDefaults::getText("float"), "0.100000001");
    EXPECT_EQ(float(PersistentData["float"]), 0.1f);
    EXPECT_EQ(int(PersistentData["flag"]), 1);
    EXPECT_FALSE(bool(PersistentData["literal"]));
    EXPECT_EQ(int(PersistentData("missing", 7)), 7);
    EXPECT_EQ(PersistentData("missing", "text"), "text");
    EXPECT_EQ(TempData["flag"].getString(), "");
}

TEST_F(Storage, RefusesAnotherKindThanWasWritten)
{
    PersistentData["two"] = 2;
    PersistentData["text"] = "many";
    // The stored text "2" is no bool for lexical_cast, which takes just 0 and 1. A fallback is not
    // converted at all, so its type must match exactly.
    EXPECT_THROW((void)bool(PersistentData["two"]), boost::bad_lexical_cast);
    EXPECT_THROW((void)bool(PersistentData("missing", 1)), std::bad_any_cast);
    EXPECT_EQ(storedOr("text", 3), 3);
    EXPECT_THAT(log.lines(), testing::ElementsAre(testing::HasSubstr("text")));
}

TEST_F(Storage, ServesWorkersAtTheSameTime)
{
    std::vector<std::thread> workers;
    for (int worker = 0; worker < 4; worker++)
        workers.emplace_back([worker] {
            const std::string key = "worker" + std::to_string(worker);
            for (int i = 0; i < 100; i++) {
                // Each worker has its own key, so a wrong sum means that the stores disturbed each
                // other.
                PersistentData[key] = i;
                TempData[key] = i;
                EXPECT_EQ(int(PersistentData[key]) + int(TempData[key]), 2 * i);
            }
        });
    for (auto& worker : workers)
        worker.join();
    pelio2d::UserDefaults::reload();
    EXPECT_EQ(int(PersistentData["worker3"]), 99);
}

} // namespace
} // namespace zu
