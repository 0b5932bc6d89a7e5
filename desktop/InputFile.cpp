/*
 * Plays a script of touches, keys and other events from a text file against the running book. read
 * turns the lines into events through add, and insert keeps them sorted by time. play, called
 * repeatedly with the book's clock, works off what is due from the front: touches in groups
 * through playTouches, the rest singly through playOther once isReady agrees. An event that isn't
 * ready holds up those behind it, and _delay moves them back by the time lost. A wait that fails
 * drops whatever is left.
 */
#include "desktop/InputFile.h"

#include "platform/engine/base/Application.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

namespace desktop {

using namespace pelio2d;

namespace {

const std::map<std::string, TouchPhase> touchPhases{{"down", TouchPhase::Began},
                                                    {"move", TouchPhase::Moved},
                                                    {"up", TouchPhase::Ended},
                                                    {"cancel", TouchPhase::Cancelled}};

// How many numbers follow each kind; what remains of the line is its text. A kind that isn't
// listed here makes the line invalid.
const std::map<std::string, size_t> valuesOf{
    {"down", 3},       {"move", 3},       {"up", 3},         {"cancel", 3},    {"tap", 2},
    {"press", 1},      {"release", 1},    {"type", 0},       {"erase", 0},     {"keyboard", 1},
    {"background", 0}, {"foreground", 0}, {"renew", 0},      {"key", 1},       {"picture", 0},
    {"forget", 0},     {"await node", 0}, {"await gone", 0}, {"await log", 0}, {"await file", 0},
    {"tap-on", 0},     {"hold-on", 1},    {"clock", 1},      {"down-on", 1},   {"key-until", 1}};

constexpr double tapSeconds = 0.1;
/// Of the clock, in seconds: a year.
constexpr float longestJump = 365 * 24 * 3600;
// Real time by the steady clock, whereas the times in the file go by the clock given to play.
constexpr std::chrono::seconds longestWait{90};

// Takes the finger's number, x and y. The file counts y upwards in design units, touches count
// downwards in pixels: with a visible top at 300 and a scale of 2, y = 100 becomes (300 - 100) * 2
// = 400. The view must exist.
EventDispatcher::Finger fingerAt(const std::vector<float>& values)
{
    const View& view = *Director::shared().view();
    Rect visible = view.visibleArea();
    return {int(values[0]), (values[1] - visible.getMinX()) * view.scaleX(),
            (visible.getMaxY() - values[2]) * view.scaleY()};
}

void send(TouchPhase phase, const std::vector<float>& finger)
{
    if (Director::shared().view())
        Director::shared().events().touches(phase, {fingerAt(finger)});
}

} // namespace

std::optional<InputFile> InputFile::read(const std::string& path)
{
    std::ifstream file(path);
    // On Linux a stream can open a directory without complaint, and reading it would look like an
    // empty file.
    if (!file || std::filesystem::is_directory(path)) {
        logError("The input file %s cannot be read", path.c_str());
        return {};
    }
    InputFile input;
    input._path = path;
    std::string line;
    for (int number = 1; std::getline(file, line); ++number)
        if (!input.add(line, number)) {
            logError("%s:%d makes no sense: %s", path.c_str(), number, line.c_str());
            return {};
        }
    return input;
}

bool InputFile::add(const std::string& line, int number)
{
    std::istringstream words(line);
    words >> std::ws;
    if (words.eof() || words.peek() == '#')
        return true;

    Event event;
    event.line = number;
    // A plus sign counts from the event line before: after one at 1.5, +0.5 is read as 0.5 and
    // becomes 2.0.
    const double base = words.peek() == '+' ? _lastLineTime : 0;
    words >> event.time >> event.kind;
    if (std::string what; event.kind == "await" && words >> what)
        event.kind += " " + what;
    auto known = valuesOf.find(event.kind);
    if (!words || known == valuesOf.end())
        return false;
    _lastLineTime = event.time += base;
    event.values.resize(known->second);
    for (float& value : event.values)
        words >> value;
    if (!words)
        return false;
    // No check follows, as the text is optional and stays empty when the line ends here.
    std::getline(words >> std::ws, event.text);

    insert(std::move(event));
    return true;
}

/// Behind those of the same time.
void InputFile::insert(Event event)
{
    const auto isBefore = [](double time, const Event& other) { return time < other.time; };
    const auto place = std::upper_bound(_events.begin(), _events.end(), event.time, isBefore);
    _events.insert(place, std::move(event));
}

/// The lifting goes by the book's clock, so that a later line may wait for what the tap brings.
void InputFile::press(const Vec2& point, double seconds)
{
    // Taps and holds all use finger 0, so an earlier one has to end before the next begins.
    lift();
    _pressed = {_now + seconds, {0, point.x, point.y}};
    send(TouchPhase::Began, _pressed->finger);
}

void InputFile::lift()
{
    if (const auto pressed = std::exchange(_pressed, {}))
        send(TouchPhase::Ended, pressed->finger);
}

void InputFile::landOn(int finger, const std::string& target)
{
    // The place is kept as the finger's origin, to which playTouches adds later moves: after
    // landing at 200, 100, a move of 30, 0 arrives at 230, 100.
    if (const std::optional<Vec2> place = surroundings.locate(target)) {
        _origins[finger] = *place;
        send(TouchPhase::Began, {float(finger), place->x, place->y});
    }
}

bool InputFile::pressUntilVisible(int key, const std::string& target)
{
    if (surroundings.locate(target))
        return true;
    // isReady asks again at each play, so this limits the key to one press and release every two
    // seconds of the book's clock.
    if (_now >= _nextKeyTime) {
        _nextKeyTime = _now + 2;
        for (const bool isPressed : {true, false})
            Director::shared().events().key(key, isPressed);
    }
    return false;
}

void InputFile::play(double now)
{
    // The margin keeps rounding from putting off what is due exactly now.
    constexpr double margin = 1e-9;
    _now = now;
    if (_pressed && _pressed->until <= now + margin)
        lift();
    // Puts the waiting event exactly at the present and shifts those behind it: one due at 5 that
    // is ready at 8 leaves a delay of 3, so a line at 6 plays at 9.
    if (isWaiting())
        _delay = now - _events.front().time;
    while (!_events.empty() && _events.front().time <= now - _delay + margin) {
        if (touchPhases.count(_events.front().kind)) {
            playTouches();
            continue;
        }
        if (!isReady(_events.front()))
            return keepWaiting();
        _waitingSince.reset();
        const Event event = std::move(_events.front());
        _events.pop_front();
        playOther(event);
        // The picture shows what the lines before it have done, and nothing of those after it.
        if (event.kind == "picture")
            return;
    }
}

// Asking has effects: pressUntilVisible may send a key, and a target's place is noted for
// playOther. Ask only about the event at the front, once per play.
bool InputFile::isReady(const Event& event)
{
    if (event.kind == "await log")
        return surroundings.takeLogLine(event.text);
    if (std::error_code ignored; event.kind == "await file")
        return std::filesystem::exists(Files::writableFolder() + event.text, ignored);
    if (event.kind == "await node" || event.kind == "await gone")
        return surroundings.locate(event.text).has_value() == (event.kind == "await node");
    if (event.kind == "key-until")
        return pressUntilVisible(event.values[0], event.text);
    if (event.kind != "tap-on" && event.kind != "hold-on")
        return true;
    // The target has to be found twice in a row, less than one unit apart, so that a tap doesn't
    // chase something still moving. isWaiting rules out the first look, when the noted place may
    // be that of an earlier event.
    const std::optional<Vec2> before = std::exchange(_targetPlace, surroundings.locate(event.text));
    return isWaiting() && before && _targetPlace && before->distance(*_targetPlace) < 1;
}

void InputFile::keepWaiting()
{
    const auto now = std::chrono::steady_clock::now();
    // A target is at rest only at the second look.
    const bool hopeless = isWaiting() && isHopeless();
    if (!isWaiting())
        _waitingSince = now;
    if (now - *_waitingSince < longestWait && !hopeless)
        return;
    const Event& event = _events.front();
    logError("%s:%d waited in vain%s: %s %s", _path.c_str(), event.line, hopeless ? " in the background" : "",
             event.kind.c_str(), event.text.c_str());
    surroundings.keepPicture("waited-in-vain");
    _events.clear();
    _waitingSince.reset();
    _failed = true;
}

/// In the background only input changes the scene. Other threads still run, and may log or write what is awaited.
bool InputFile::isHopeless() const
{
    static const std::set<std::string> needScene{"await node", "await gone", "tap-on", "hold-on"};
    // A finger still down counts as input to come, since its lifting may change the scene. Without
    // an isAway function the wait runs its full time.
    return needScene.count(_events.front().kind) && !_pressed && surroundings.isAway && surroundings.isAway();
}

void InputFile::playTouches()
{
    // A copy, because the loop removes the element it came from. Neighbours of the same kind and
    // time go out in one call, so that several fingers act together.
    const Event first = _events.front();
    std::vector<EventDispatcher::Finger> fingers;
    while (!_events.empty() && _events.front().kind == first.kind && _events.front().time == first.time) {
        const std::vector<float>& values = _events.front().values;
        Vec2& origin = _origins[values[0]];
        // down takes its numbers as they are; after down-on, the origin makes move, up and cancel
        // relative to the target.
        if (first.kind == "down")
            origin = {};
        if (Director::shared().view())
            fingers.push_back(fingerAt({values[0], origin.x + values[1], origin.y + values[2]}));
        _events.pop_front();
    }
    Director::shared().events().touches(touchPhases.at(first.kind), fingers);
}

void InputFile::type(const Event& event) const
{
    if (surroundings.isTypingHidden && surroundings.isTypingHidden())
        logError("%s:%d types into a field that is out of sight", _path.c_str(), event.line);
    Keyboard::type(event.text);
}

void InputFile::playOther(const Event& event)
{
    // key meets both conditions, so it is pressed and then released. The await kinds and key-until
    // match nothing below, as isReady has done their work; tap-on and hold-on rely on the place it
    // noted.
    if (event.kind == "press" || event.kind == "key")
        Director::shared().events().key(event.values[0], true);
    if (event.kind == "release" || event.kind == "key")
        Director::shared().events().key(event.values[0], false);
    else if (event.kind == "tap-on" || event.kind == "hold-on")
        press(*_targetPlace, event.values.empty() ? tapSeconds : event.values[0]);
    else if (event.kind == "tap")
        press({event.values[0], event.values[1]}, tapSeconds);
    else if (event.kind == "down-on")
        landOn(event.values[0], event.text);
    else if (event.kind == "picture")
        surroundings.keepPicture(event.text);
    else if (event.kind == "forget")
        surroundings.forgetLog();
    else if (event.kind == "clock")
        surroundings.advanceClock(std::chrono::seconds(std::lround(std::clamp(event.values[0], 0.f, longestJump))));
    else if (event.kind == "type")
        type(event);
    else if (event.kind == "erase")
        Keyboard::erase();
    else if (event.kind == "keyboard")
        Keyboard::setHeight(event.values[0], 0.25f);
    else if (event.kind == "background")
        Application::toBackground();
    else if (event.kind == "foreground")
        Application::toForeground();
    else if (event.kind == "renew")
        surroundings.loseContext();
}

} // namespace desktop
