#pragma once

#include "core/StopWatch.h"
#include "platform/engine/input/Event.h"
#include "platform/engine/input/Touch.h"
#include "platform/engine/scene/Sprite.h"

#include <string>
#include <vector>

namespace zu {

/// Writes a tester's taps and swipes as a Java UI test for Appium, "RecordedTest2.java" in the writable folder.
///
/// The file is complete after every gesture. A second finger spoils a gesture, and three at once mark a screenshot. The
/// recorder does not listen by itself: its owner passes the touches on. The test talks to the server that the book's
/// addresses name under "recorder".
///
/// Offered to other books; the sample book doesn't use it.
class TestRecorder : public pelio2d::Sprite {
public:
    static TestRecorder* create();

    virtual bool plTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event);
    virtual void plTouchMoved(pelio2d::Touch& touch, pelio2d::Event& event) {}
    virtual void plTouchEnded(pelio2d::Touch& touch, pelio2d::Event& event);

    /// A file that cannot be opened is tried again after the next gesture.
    void saveTestToFile() const;
    static std::string getTestHeader();

private:
    /// From the top left of the visible area, y down: design units on a tablet, half pixels on a phone.
    struct Point {
        int x = 0, y = 0;
    };
    static Point pointOf(const pelio2d::Touch& touch);

    bool skipsGesture = false;
    int quickTouches = 0;
    Point start;
    std::vector<std::string> lines;
    StopWatch sinceLastTouch;
};

} // namespace zu
