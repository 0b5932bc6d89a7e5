/*
 * Builds the least package a book starts with: its properties, a first document, titles in three
 * languages and two fonts. Tests overwrite single files with put before they start the book.
 */
#pragma once

#include "support/Fonts.h"
#include "support/TempPackage.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

/// A small book in a package of the test's own, and an empty writable folder.
class SmallBookFixture : public testing::Test {
protected:
    SmallBookFixture()
    {
        put("package/KavoInfo.plist", properties({"GameName", "GameId", "LevelsCount"}));
        put("package/rml/main_scene.rml", "<rml><body/></rml>");
        put("package/lang/en.json", R"({"MAINPAGE_TITLE": "Lanterns"})");
        put("package/lang/zh.ini", "MAINPAGE_TITLE = 灯笼\n");
        put("package/lang/ar.json", R"({"MAINPAGE_TITLE": "الفوانيس"})");
        for (const std::string code : {"en", "zh", "ar"})
            put("package/zulang/" + code + ".json", "{}");
        // Both names get the same font, since the tests need the files to exist and not their
        // looks.
        for (const std::string font : {"RADodOzed-Bold.ttf", "DroidSansFallback.ttf"}) {
            std::filesystem::create_directories(folder + "/package/zufonts");
            std::filesystem::copy_file(support::fonts::sans, folder + "/package/zufonts/" + font);
        }
    }

    void put(const std::string& name, const std::string& text) const { support::writeFile(folder + "/" + name, text); }

    // Leaving a key out makes an incomplete list. The number of levels is the only integer, 29,
    // which tests expect to read back.
    static std::string properties(const std::vector<std::string>& keys)
    {
        std::string list = "<plist version=\"1.0\"><dict>";
        for (const std::string& key : keys)
            list += "<key>" + key + "</key>" + (key == "LevelsCount" ? "<integer>29</integer>" : "<string>x</string>");
        return list + "</dict></plist>";
    }

    // These are set in this order before the constructor's body runs, so put can already use the
    // folder there.
    const support::TempPackage files{BOOK_TEST_OUTPUT};
    const std::string folder = files.folder;
    const std::string writable = files.writable;
};
