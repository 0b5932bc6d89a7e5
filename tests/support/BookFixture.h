#pragma once

#include "app/StartOrder.h"
#include "core/DataStorage.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "desktop/HeadlessHost.h"
#include "desktop/SceneSearch.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/scene/Scene.h"
#include "support/CapturedLog.h"
#include "support/ClosedPort.h"
#include "support/TempPackage.h"
#include "support/Waiting.h"

#include <gmock/gmock.h>

#include <memory>
#include <optional>

namespace support {

struct Device {
    const char* name;
    int width, height, dotsPerInch;
};
constexpr Device tablet{"tablet", 1366, 768, 160}, phone{"phone", 1200, 540, 220};
/// A tablet with a quarter of the pixels, for tests that look at no picture.
constexpr Device smallTablet{"tablet", 683, 384, 80};

/// The book, started by its own start steps with the sample package and without Java, showing an empty scene.
///
/// Declare the tests with `book_tests(NAME SAMPLE DEPENDS app host)`. Change `files` or the user defaults before
/// `start`. Points are in world space.
class BookFixture : public testing::Test {
protected:
    BookFixture()
    {
        files.linkFrom(BOOK_SAMPLE_PACKAGE);
        // Without its key the background updater stays off, and mixes no requests or files into the test.
        std::string properties = readFile(files.package + "KavoInfo.plist");
        files.put("KavoInfo.plist", properties.insert(properties.find("AutoUpdaterKey"), "Unused"));
        pointAtClosedPort(files);
    }
    void TearDown() override { stop(); }

    /// Called again, it is a restart with the same writable folder.
    void start(const std::string& language = "en", const Device& device = tablet)
    {
        stop();
        host.emplace(desktop::HostOptions{device.width, device.height, device.dotsPerInch, language, files.package,
                                          files.writable, ""});
        zu::TempData[zu::keys::writablePath] = files.writable;
        zu::setFirstScene([this] { return (scene = pelio2d::Scene::create()).get(); });
        const std::unique_ptr<zu::Achievements> earlier(zu::Shared::getAchievements());
        zu::launch();
        frames(1);
    }

    void stop()
    {
        if (!host)
            return;
        scene = nullptr;
        director.replaceScene(pelio2d::Scene::create());
        frames(1);
        zu::shutDown();
        host.reset();
    }

    /// Each 1/60 s.
    void frames(int count) { host->frames(count); }
    /// Lets the time pass in few, long frames.
    void seconds(double time)
    {
        const int count = int(time * 10) + 1;
        director.setFixedStep(time / count);
        frames(count);
        director.setFixedStep(1 / 60.0);
    }
    template <class Condition>
    [[nodiscard]] bool runUntil(Condition condition)
    {
        return runFramesUntil(*host, condition);
    }

    void touch(pelio2d::TouchPhase phase, const pelio2d::Vec2& point, int finger = 0)
    {
        const pelio2d::Vec2 pixel = pixelAt(point);
        director.events().touches(phase, {{finger, pixel.x, pixel.y}});
    }
    void wheel(const pelio2d::Vec2& point, int lines)
    {
        const pelio2d::Vec2 pixel = pixelAt(point);
        director.events().wheel(pixel.x, pixel.y, lines);
    }
    /// Of the frame, y down.
    pelio2d::Vec2 pixelAt(const pelio2d::Vec2& point) const
    {
        const pelio2d::View& view = *director.view();
        const pelio2d::Rect visible = view.visibleArea();
        return {(point.x - visible.getMinX()) * view.scaleX(), (visible.getMaxY() - point.y) * view.scaleY()};
    }
    /// Lands, stays, lifts, and runs one more frame.
    void hold(const pelio2d::Vec2 point, double time)
    {
        touch(pelio2d::TouchPhase::Began, point);
        seconds(time);
        touch(pelio2d::TouchPhase::Ended, point);
        frames(1);
    }
    void tap(const pelio2d::Vec2& point) { hold(point, 0.05); }
    /// On the visible node of this name, or the label with this text.
    void tap(const std::string& nameOrText)
    {
        const pelio2d::Node* node = desktop::findNode(nameOrText);
        ASSERT_TRUE(node) << "nothing visible is called " << nameOrText;
        tap(desktop::centreOf(*node));
    }
    /// Presses, releases, and runs one frame.
    void key(int code)
    {
        director.events().key(code, true);
        director.events().key(code, false);
        frames(1);
    }

    /// The visible node of this class that is drawn last, or null.
    template <class T>
    static T* find()
    {
        return dynamic_cast<T*>(desktop::findNode([](pelio2d::Node& node) { return dynamic_cast<T*>(&node); }));
    }

    /// The last frame, into the output folder, to be looked at.
    void save(const std::string& name) { host->picture().save(BOOK_TEST_OUTPUT "/" + name + ".png", true); }

    CapturedLog log;
    TempPackage files{BOOK_TEST_OUTPUT};
    pelio2d::Director& director = pelio2d::Director::shared();
    std::optional<desktop::HeadlessHost> host;
    /// The first scene.
    pelio2d::Ref<pelio2d::Scene> scene;
};

} // namespace support
