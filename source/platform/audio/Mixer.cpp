/*
 * Turns the calls of the GL thread into plans for the mixing. play only lists a channel; update
 * then prepares all channels, drops those that are gone, writes a new plan if something changed,
 * and reports the ends last. The sound itself comes from mix, which is called either by the Output
 * or by step, and passes from the plan player to the recording, if there is one.
 */
#include "platform/audio/Mixer.h"

#include "platform/audio/Bank.h"
#include "platform/audio/Channel.h"
#include "platform/audio/MixPlanPlayer.h"
#include "platform/audio/Output.h"
#include "platform/audio/Reader.h"
#include "platform/audio/Recording.h"
#include "platform/audio/Sound.h"
#include "platform/audio/SoundFile.h"
#include "platform/package/Log.h"

#include <algorithm>

namespace audio {

Mixer& Mixer::shared()
{
    // Sounds may outlive the program's end, threads may not.
    static Mixer& mixer = *new Mixer;
    // As a static object it is destroyed at exit and stops the threads then, while the Mixer
    // behind the reference is never deleted.
    static const struct End {
        ~End() { mixer.stop(); }
    } end;
    return mixer;
}

Mixer::Mixer() : _player(new MixPlanPlayer) {}

Mixer::~Mixer() = default;

void Mixer::start(MixerSettings settings)
{
    stop();
    const bool hasThreads = settings.clock == MixerSettings::Clock::Device;
    _reader = std::make_unique<Reader>(hasThreads);
    if (!settings.recording.empty())
        _recording = std::make_unique<Recording>(settings.recording);
    if (!hasThreads)
        return;
    _output = Output::open([this](float* into, int frames) { mix(into, frames); });
    // An output runs as soon as it is made, so a start while suspended has to halt it again.
    if (_suspended)
        suspend();
}

void Mixer::startOnce()
{
    // The reader exists from start to stop and so tells whether the mixer has been started.
    if (!_reader)
        start();
}

void Mixer::stop()
{
    // The output has to go first: its end is the end of the calls to mix, which uses the recording
    // and the plans. Clearing the player is allowed only after that.
    _output.reset();
    _reader.reset();
    _recording.reset();
    _player->clear();
    for (const auto& channel : _channels)
        channel->drop();
    _due = 0;
}

void Mixer::mix(float* into, int frames)
{
    _player->mix(into, frames);
    if (_recording)
        _recording->take(into, frames);
}

void Mixer::step(double seconds)
{
    if (!_reader || _output || _suspended)
        return;
    // A step of 1/32 s adds 1500 samples, mixed as blocks of 512, 512 and 476. A fraction of a
    // sample stays in _due for the next step, so the clock does not drift.
    _due += seconds * rate;
    float samples[Block::mostFrames * 2];
    while (_due >= 1) {
        const int frames = int(std::min<double>(_due, Block::mostFrames));
        // No thread feeds the streams here, so they are filled up before each block.
        _reader->feedAll();
        mix(samples, frames);
        _due -= frames;
    }
}

void Mixer::suspend()
{
    _suspended = true;
    if (_output)
        _output->setRunning(false);
    if (_reader)
        _reader->setIdle(true);
}

void Mixer::resume()
{
    _suspended = false;
    if (_reader)
        _reader->setIdle(false);
    if (_output)
        _output->setRunning(true);
}

std::shared_ptr<Sound> Mixer::open(const std::string& path, OpenOptions options)
{
    startOnce();
    // The search for the file has logged that it is missing.
    if (path.empty())
        return nullptr;
    if (!SoundFile::find(path)) {
        pelio2d::logError("There is no sound %s", path.c_str());
        return nullptr;
    }
    auto sound = std::make_shared<Sound>(path, options);
    // The job holds the sound too, so it stays alive until it is opened, even if the caller lets
    // go of it.
    if (options.background)
        _reader->post([sound] { sound->open(); });
    else
        sound->open();
    // With background the sound is returned whatever its state, and the caller has to ask for that
    // later. Otherwise a failure is already known and gives null.
    return options.background || sound->state() != Sound::State::Failed ? sound : nullptr;
}

std::shared_ptr<Channel> Mixer::play(std::shared_ptr<Sound> sound)
{
    startOnce();
    return _channels.emplace_back(std::make_shared<Channel>(std::move(sound)));
}

void Mixer::update()
{
    if (!_reader)
        return;
    bool changed = false;
    // Holds the channels itself, so one that leaves _channels below still exists when its end is
    // reported. A callback that calls play adds to _channels, not to this list, and so cannot
    // disturb the loop over it.
    std::vector<std::shared_ptr<Channel>> ended;
    for (const auto& channel : _channels) {
        changed |= channel->prepare(*_reader);
        if (channel->hasJustEnded())
            ended.push_back(channel);
    }
    const auto isGone = [](const auto& channel) { return channel->_over && !channel->isInUse(); };
    const auto gone = std::remove_if(_channels.begin(), _channels.end(), isGone);
    changed |= gone != _channels.end();
    _channels.erase(gone, _channels.end());
    if (changed)
        writePlan();
    // Done also when nothing changed, since a plan replaced in one update may become free only by
    // a later one.
    _player->freeUnused();
    if (_recording)
        _recording->write();

    // They may play and stop what they like.
    for (const auto& channel : ended)
        channel->reportEnd();
}

void Mixer::writePlan()
{
    auto plan = std::make_unique<MixPlan>();
    for (const auto& channel : _channels)
        if (channel->isInUse())
            plan->parts.push_back(channel->part());
    _player->play(std::move(plan));
}

bool Mixer::loadBank(const std::string& path)
{
    auto bank = Bank::load(path);
    if (!bank)
        return false;
    _banks.push_back(std::move(bank));
    return true;
}

void Mixer::unloadBanks()
{
    _banks.clear();
}

std::shared_ptr<Event> Mixer::event(const std::string& path)
{
    // The banks are asked in the order of their loading, so where two have the same path, the
    // earlier one wins.
    for (const auto& bank : _banks)
        if (auto event = bank->event(path))
            return event;
    return nullptr;
}

} // namespace audio
