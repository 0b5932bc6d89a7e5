#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace desktop {

/// Recorded input: what fingers, keys and the system do, and when.
///
/// One event a line: seconds since the start, what happens, and its values. Lines that begin with # are comments.
/// Points are design units from the lower left corner, as nodes are placed, so a file serves every frame size.
///
///     0.5  down 0 683 384       a finger lands; any number names it
///     0.6  move 0 700 390
///     0.7  up 0 700 390         or cancel
///     1.0  tap 683 384          finger 0 lands, and lifts a tenth of a second later
///     2.0  press 6              a key by its code (6 is back)
///     2.1  release 6
///     3.0  type Good night      text from the keyboard, to the end of the line
///     3.1  erase
///     3.2  keyboard 300         one of this height in pixels opens on the screen; 0 closes it
///     4.0  background
///     5.0  foreground
///     6.0  renew                all GL objects are made anew, as after a lost context
///
/// Neighbouring lines with the same time and the same kind of touch arrive together, as those of several fingers do.
class InputFile {
public:
    /// Nothing, after a log line that names the place, when the file is missing or a line makes no sense.
    static std::optional<InputFile> read(const std::string& path);

    /// Lets everything happen that is due by now.
    void play(double now);

private:
    struct Event {
        double time;
        std::string kind;
        /// Of a touch: finger, x and y. Of a key: its code.
        std::vector<float> values;
        std::string text;
    };

    bool add(const std::string& line);
    void playTouches();
    static void playOther(const Event& event);

    std::deque<Event> _events;
};

} // namespace desktop
