#pragma once

#include "platform/engine/base/Geometry.h"

#include <chrono>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace desktop {

/// Recorded input: what fingers, keys and the system do, and when.
///
/// One event a line: seconds since the start, what happens, and its values. "+0.5" in place of the time means so long
/// after the line before. Lines that begin with # are comments. Points are design units from the lower left corner, as
/// nodes are placed, so a file serves every frame size.
///
///     0.5  down 0 683 384       a finger lands; any number names it
///     0.6  move 0 700 390
///     0.7  up 0 700 390         or cancel
///     1.0  tap 683 384          finger 0 lands, and lifts a tenth of a second later
///     1.5  down-on 0 TARGET     it lands on a target, if that is visible now; its later points count from there
///     2.0  press 6              a key by its code (6 is back)
///     2.1  release 6
///     2.2  key 6                both
///     3.0  type Good night      text from the keyboard, to the end of the line
///     3.1  erase
///     3.2  keyboard 300         one of this height in pixels opens on the screen; 0 closes it
///     4.0  background
///     5.0  foreground
///     6.0  renew                the GL context is lost; with a window only its objects are made anew
///     6.5  clock 4              the wall clock jumps so many seconds ahead; as play time counts what it gains from
///                               frame to frame, up to 10 seconds
///     7.0  picture night        keeps the next frame as night.png
///     7.5  forget               the log so far: later waits look only at later lines
///
/// Neighbouring lines with the same time and the same kind of touch arrive together, as those of several fingers do.
///
/// The following lines wait for a condition. The recording's clock stands still meanwhile and the book goes on, so a
/// file plays the same on a fast and on a slow machine. A wait fails after 90 seconds, and at once when it is for a
/// target while the book is in the background. A target is what `Surroundings::locate` knows.
///
///     8.0  await node TARGET    until it is visible
///     8.0  await gone TARGET    until it is not
///     8.0  await log TEXT       until a log line contains the text; later waits look only at later lines
///     8.0  await file NAME      until it exists in the writable folder
///     9.0  tap-on TARGET        waits until it is visible and at rest, then taps its centre
///     9.5  hold-on 1.5 TARGET   the same, and the finger stays so many seconds; later lines don't wait for it
///     9.9  key-until 6 TARGET   presses the key every two seconds until the target is visible
class InputFile {
public:
    /// What the file needs of the program that plays it.
    struct Surroundings {
        /// The centre of a target in world space; nothing while it isn't visible.
        std::function<std::optional<pelio2d::Vec2>(const std::string& target)> locate;
        /// Whether a log line contains the text. A line that does is used up, with all before it.
        std::function<bool(const std::string& text)> takeLogLine;
        std::function<void()> forgetLog;
        std::function<void(const std::string& name)> keepPicture;
        std::function<void(std::chrono::seconds)> advanceClock;
        std::function<void()> loseContext;
        /// Whether the book is in the background until a later line brings it back.
        std::function<bool()> isAway;
        /// Whether what is typed now goes to a field that nobody can see. That is an error of the book.
        std::function<bool()> isTypingHidden;
    };

    /// Nothing, after a log line that names the place, when the file is missing or a line makes no sense.
    static std::optional<InputFile> read(const std::string& path);

    /// Lets everything happen that is due by now. Call it once a frame.
    void play(double now);
    bool isWaiting() const { return _waitingSince.has_value(); }
    /// Everything was played, or a wait has failed.
    bool hasEnded() const { return _events.empty() && !_pressed; }
    /// A condition did not come true; the log names the line.
    bool hasFailed() const { return _failed; }

    Surroundings surroundings;

private:
    struct Event {
        double time;
        std::string kind;
        /// Of a touch: finger, x and y. Of a key: its code.
        std::vector<float> values;
        std::string text;
        int line = 0;
    };

    struct Press {
        double until;
        std::vector<float> finger;
    };

    bool add(const std::string& line, int number);
    void insert(Event event);
    void press(const pelio2d::Vec2& point, double seconds);
    void lift();
    void landOn(int finger, const std::string& target);
    bool pressUntilVisible(int key, const std::string& target);
    bool isReady(const Event& event);
    void keepWaiting();
    bool isHopeless() const;
    void playTouches();
    void playOther(const Event& event);
    void type(const Event& event) const;

    std::string _path;
    std::deque<Event> _events;
    double _lastLineTime = 0, _now = 0;
    std::optional<Press> _pressed;
    /// Where the points of a finger count from.
    std::map<int, pelio2d::Vec2> _origins;
    double _nextKeyTime = 0;
    /// How far the recording's clock is behind, through waiting.
    double _delay = 0;
    std::optional<std::chrono::steady_clock::time_point> _waitingSince;
    /// Where the awaited target was one frame ago.
    std::optional<pelio2d::Vec2> _targetPlace;
    bool _failed = false;
};

} // namespace desktop
