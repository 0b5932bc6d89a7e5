#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace audio {

class Channel;

/// Something that happens in the book, and the sounds that it may have.
class Event {
public:
    enum class Pick { All, Any, Next };
    struct Description {
        /// At least one.
        std::vector<std::string> sounds;
        Pick pick = Pick::Any;
        float volume = 1;
        float lowestPitch = 1, highestPitch = 1;
        bool loop = false;
    };

    explicit Event(Description description) : _is(std::move(description)) {}

    /// Plays to its end, held or not.
    void start();
    /// Ends what loops.
    void stopLoops();

private:
    void play(const std::string& path);

    const Description _is;
    size_t _next = 0;
    std::vector<std::weak_ptr<Channel>> _loops;
};

/// A JSON file of named events.
///
///     { "events": { "event:/festival/bell": {
///         "sounds": ["sounds/sfx/bell1.mp3", "sounds/sfx/bell2.mp3"],    from the root of the package
///         "pick": "next",            "all" together, "any" at random, "next" in turn; "any" when left out
///         "volume": 1,
///         "pitch": [0.95, 1.05],     lowest and highest
///         "loop": false } } }
class Bank {
public:
    /// Null, after a log line, when it is missing or damaged.
    static std::unique_ptr<Bank> load(const std::string& path);
    ~Bank();

    std::shared_ptr<Event> event(const std::string& path) const;

private:
    std::unordered_map<std::string, std::shared_ptr<Event>> _events;
};

} // namespace audio
