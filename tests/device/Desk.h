#pragma once

#include "desktop/HeadlessHost.h"
#include "device/JavaClass.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/render/Image.h"
#include "platform/java/Java.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"
#include "platform/package/UserDefaults.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <thread>

namespace zu {

/// An empty writable folder and package of the test's own; log lines are collected.
class Desk : public testing::Test {
protected:
    Desk()
    {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder + "/package");
        std::filesystem::create_directories(folder + "/w");
        pelio2d::Package::setFolder(folder + "/package");
        pelio2d::Files::setWritableFolder(folder + "/w");
        pelio2d::Files::setSearchPaths({});
        pelio2d::UserDefaults::reload();
        pelio2d::setLogSink([this](auto, auto& tag, auto& line) { log.push_back(tag + "|" + line); });
    }
    ~Desk() override { pelio2d::setLogSink({}); }

    const std::string folder =
        BOOK_TEST_OUTPUT "/" + std::string(testing::UnitTest::GetInstance()->current_test_info()->name());
    std::vector<std::string> log;
};

/// With the Java side, whose answers are the same for all tests.
class JavaDesk : public Desk {
protected:
    void SetUp() override
    {
#ifdef BOOK_DEVICE_JAR
        // Java reads its answers once a process.
        static const std::string answers = folder + "-answers";
        if (!pelio2d::Java::vm()) {
            std::filesystem::create_directories(answers);
            const unsigned char pixels[] = {255, 0, 0, 255, 0, 0, 255, 255};
            pelio2d::Image photo;
            photo.setPixels(pixels, 2, 1, false);
            photo.save(answers + "/photo.png");
            std::ofstream(answers + "/device.properties")
                << "manufacturer=Amazon\nversion=2.5\nsystemVersion=30\ninches=7.5\nmute=true\ndialog=1\nflag3=true\n"
                << "schemes=snow\nphoto=" << answers << "/photo.png\n";
        }
        if (pelio2d::Java::start(BOOK_DEVICE_JAR, {{"book.folder", answers}, {"java.awt.headless", "true"}})) {
            takeCalls();
            return;
        }
#endif
        GTEST_SKIP() << "no Java machine";
    }

    /// What Java was asked since the last time, a line a call.
    static std::string takeCalls()
    {
        return JavaClass{"com/brightmoss/util/Device"}.call<std::string>("takeCalls");
    }

    /// Java answers from threads of its own, and the answers come with the next frame.
    template <class Condition>
    static bool framesUntil(Condition condition)
    {
        for (int wait = 0; wait < 1000 && !condition(); wait++) {
            pelio2d::Director::shared().runFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return condition();
    }
};

} // namespace zu
