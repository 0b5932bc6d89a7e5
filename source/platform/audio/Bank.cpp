/*
 * Reads a JSON bank into named events and plays their sounds through the shared mixer.
 * `Bank::load` refuses the whole bank if one event has no usable description, which is why `start`
 * can count on at least one sound. Every play opens the file anew, and only looping channels are
 * remembered, for `stopLoops` to end.
 */
#include "platform/audio/Bank.h"

#include "platform/audio/Channel.h"
#include "platform/audio/Mixer.h"
#include "platform/audio/SoundFile.h"
#include "platform/package/JsonFile.h"
#include "platform/package/Log.h"

#include <algorithm>
#include <cstdlib>
#include <rapidjson/document.h>

namespace audio {

namespace {

// A missing file or a failed read gives empty text, and a short read is cut to what arrived.
std::string textOf(const std::string& path)
{
    const auto asset = SoundFile::find(path);
    std::string text(asset ? size_t(asset->length()) : 0, '\0');
    const int64_t count = asset ? asset->read(text.data(), text.size()) : 0;
    text.resize(size_t(std::max<int64_t>(count, 0)));
    return text;
}

const rapidjson::Value* find(const rapidjson::Value& object, const char* key)
{
    // `FindMember` may be called only on an object; anything else counts as lacking the key.
    if (!object.IsObject())
        return nullptr;
    const auto found = object.FindMember(key);
    return found == object.MemberEnd() ? nullptr : &found->value;
}

/// Without sounds when it has none, or when something in it is of the wrong kind.
Event::Description describe(const rapidjson::Value& json)
{
    static const std::unordered_map<std::string, Event::Pick> picks{
        {"all", Event::Pick::All}, {"any", Event::Pick::Any}, {"next", Event::Pick::Next}};
    Event::Description event;
    const auto* sounds = find(json, "sounds");
    if (!sounds || !sounds->IsArray())
        return {};
    for (const auto& sound : sounds->GetArray()) {
        if (!sound.IsString())
            return {};
        event.sounds.push_back("assets/" + std::string(sound.GetString()));
    }
    if (const auto* pick = find(json, "pick")) {
        const auto known = picks.find(pick->IsString() ? pick->GetString() : "");
        if (known == picks.end())
            return {};
        event.pick = known->second;
    }
    if (const auto* volume = find(json, "volume")) {
        if (!volume->IsNumber())
            return {};
        event.volume = volume->GetFloat();
    }
    if (const auto* pitch = find(json, "pitch")) {
        if (!pitch->IsArray() || pitch->Size() != 2 || !(*pitch)[0].IsNumber() || !(*pitch)[1].IsNumber())
            return {};
        event.lowestPitch = (*pitch)[0].GetFloat();
        event.highestPitch = (*pitch)[1].GetFloat();
    }
    if (const auto* loop = find(json, "loop"))
        event.loop = loop->IsBool() && loop->GetBool();
    return event;
}

} // namespace

void Event::start()
{
    if (_is.pick == Pick::All) {
        for (const std::string& sound : _is.sounds)
            play(sound);
        return;
    }
    // With three sounds, `Next` gives 0, 1, 2, 0 through the remainder below. It divides by the
    // number of sounds, so an empty list must never get here.
    const size_t chosen = _is.pick == Pick::Next ? _next++ : size_t(lrand48());
    play(_is.sounds[chosen % _is.sounds.size()]);
}

void Event::play(const std::string& path)
{
    OpenOptions options;
    options.loop = _is.loop;
    options.background = true;
    auto sound = Mixer::shared().open(path, options);
    // A sound that cannot be opened is left out; under `All` the others still play.
    if (!sound)
        return;
    auto channel = Mixer::shared().play(std::move(sound));
    channel->setVolume(_is.volume);
    // `drand48` lies in [0, 1): for a pitch of 0.95 to 1.05, a draw of 0.5 gives 1. Each sound of
    // `All` draws its own, and equal bounds fix the pitch.
    channel->setPitch(_is.lowestPitch + float(drand48()) * (_is.highestPitch - _is.lowestPitch));
    if (_is.loop)
        _loops.push_back(channel);
}

void Event::stopLoops()
{
    // The pointers are weak, so a loop that has already gone is passed over.
    for (const auto& loop : _loops)
        if (const auto channel = loop.lock())
            channel->stop();
    _loops.clear();
}

std::unique_ptr<Bank> Bank::load(const std::string& path)
{
    const auto refuse = [&](const std::string& why) {
        pelio2d::logError("The sound bank %s cannot be used: %s", path.c_str(), why.c_str());
        return std::unique_ptr<Bank>();
    };
    const rapidjson::Document json = pelio2d::parseJson(textOf(path));
    const auto* events = json.IsObject() ? find(json, "events") : nullptr;
    if (!events || !events->IsObject())
        return refuse("it has no \"events\"");

    auto bank = std::make_unique<Bank>();
    for (const auto& entry : events->GetObject()) {
        const std::string name = entry.name.GetString();
        auto event = describe(entry.value);
        if (event.sounds.empty())
            return refuse("the event " + name + " is damaged or has no sounds");
        // When a name occurs twice, the later entry wins.
        bank->_events[name] = std::make_shared<Event>(std::move(event));
    }
    return bank;
}

// Events are shared and may outlive the bank, so their loops are ended here explicitly. Sounds
// that do not loop play on.
Bank::~Bank()
{
    for (const auto& [path, event] : _events)
        event->stopLoops();
}

std::shared_ptr<Event> Bank::event(const std::string& path) const
{
    const auto found = _events.find(path);
    return found == _events.end() ? nullptr : found->second;
}

} // namespace audio
