#include "desktop/InputFile.h"

#include "platform/engine/base/Application.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/package/Log.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <sstream>

namespace desktop {

using namespace pelio2d;

namespace {

const std::map<std::string, TouchPhase> touchPhases{{"down", TouchPhase::Began},
                                                    {"move", TouchPhase::Moved},
                                                    {"up", TouchPhase::Ended},
                                                    {"cancel", TouchPhase::Cancelled}};

const std::map<std::string, size_t> valuesOf{
    {"down", 3}, {"move", 3},  {"up", 3},       {"cancel", 3},     {"tap", 2},        {"press", 1}, {"release", 1},
    {"type", 0}, {"erase", 0}, {"keyboard", 1}, {"background", 0}, {"foreground", 0}, {"renew", 0}};

constexpr double tapSeconds = 0.1;

EventDispatcher::Finger fingerAt(const std::vector<float>& values)
{
    const View& view = *Director::shared().view();
    Rect visible = view.visibleArea();
    return {int(values[0]), (values[1] - visible.getMinX()) * view.scaleX(),
            (visible.getMaxY() - values[2]) * view.scaleY()};
}

} // namespace

std::optional<InputFile> InputFile::read(const std::string& path)
{
    std::ifstream file(path);
    if (!file) {
        logLine("The input file %s cannot be read", path.c_str());
        return {};
    }
    InputFile input;
    std::string line;
    for (int number = 1; std::getline(file, line); ++number)
        if (!input.add(line)) {
            logLine("%s:%d makes no sense: %s", path.c_str(), number, line.c_str());
            return {};
        }
    std::stable_sort(input._events.begin(), input._events.end(),
                     [](const Event& a, const Event& b) { return a.time < b.time; });
    return input;
}

bool InputFile::add(const std::string& line)
{
    std::istringstream words(line);
    words >> std::ws;
    if (words.eof() || words.peek() == '#')
        return true;

    Event event;
    words >> event.time >> event.kind;
    auto known = valuesOf.find(event.kind);
    if (!words || known == valuesOf.end())
        return false;
    event.values.resize(known->second);
    for (float& value : event.values)
        words >> value;
    if (!words)
        return false;
    std::getline(words >> std::ws, event.text);

    if (event.kind != "tap") {
        _events.push_back(std::move(event));
        return true;
    }
    std::vector<float> finger{0, event.values[0], event.values[1]};
    _events.push_back({event.time, "down", finger, {}});
    _events.push_back({event.time + tapSeconds, "up", finger, {}});
    return true;
}

void InputFile::play(double now)
{
    while (!_events.empty() && _events.front().time <= now) {
        if (touchPhases.count(_events.front().kind)) {
            playTouches();
            continue;
        }
        Event event = std::move(_events.front());
        _events.pop_front();
        playOther(event);
    }
}

void InputFile::playTouches()
{
    const Event first = _events.front();
    std::vector<EventDispatcher::Finger> fingers;
    while (!_events.empty() && _events.front().kind == first.kind && _events.front().time == first.time) {
        if (Director::shared().view())
            fingers.push_back(fingerAt(_events.front().values));
        _events.pop_front();
    }
    Director::shared().events().touches(touchPhases.at(first.kind), fingers);
}

void InputFile::playOther(const Event& event)
{
    if (event.kind == "press" || event.kind == "release")
        Director::shared().events().key(event.values[0], event.kind == "press");
    else if (event.kind == "type")
        Keyboard::type(event.text);
    else if (event.kind == "erase")
        Keyboard::erase();
    else if (event.kind == "keyboard")
        Keyboard::setHeight(event.values[0], 0.25f);
    else if (event.kind == "background")
        Application::toBackground();
    else if (event.kind == "foreground")
        Application::toForeground();
    else if (event.kind == "renew")
        Application::recreateGl();
}

} // namespace desktop
