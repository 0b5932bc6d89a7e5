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
#include "support/CapturedLog.h"
#include "support/TempPackage.h"
#include "support/Waiting.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

namespace zu {

/// An empty writable folder and package of the test's own; log lines are collected.
class DeviceFixture : public testing::Test {
protected:
    const support::TempPackage files{BOOK_TEST_OUTPUT};
    const std::string folder = files.folder;
    support::CapturedLog log;
};

/// With the Java side, whose answers are the same for all tests.
class JavaFixture : public DeviceFixture {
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
        return support::repeatUntil(condition, [] { pelio2d::Director::shared().runFrame(); });
    }
};

} // namespace zu
