/*
 * Asks a Fill for one block of stereo sound after another. Normally SDL does so from its audio
 * callback; if no device can be opened, a thread keeps the same pace by the steady clock and
 * throws the samples away, so that whatever depends on the mixing still moves on.
 */
#include "platform/audio/Output.h"

#include "platform/audio/Mixer.h"
#include "platform/package/Log.h"

#include <SDL.h>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

namespace audio {

namespace {

/// 11 ms: with the two blocks that a device holds, a sound is heard two frames after its start at the latest.
constexpr int blockFrames = 512;

class Device : public Output {
public:
    explicit Device(Fill fill) : _fill(std::move(fill))
    {
        SDL_AudioSpec wanted{};
        wanted.freq = Mixer::rate;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 2;
        wanted.samples = blockFrames;
        wanted.userdata = this;
        wanted.callback = [](void* self, Uint8* into, int bytes) {
            // A stereo frame takes 8 bytes, so 4096 bytes are 512 frames.
            static_cast<Device*>(self)->_fill(reinterpret_cast<float*>(into), bytes / int(2 * sizeof(float)));
        };
        // If either call fails, _device stays 0, which isOpen takes as closed. As no other format
        // is accepted, SDL converts for the device, and the Fill can rely on what is wanted here.
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
            _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        // SDL opens a device paused.
        setRunning(true);
    }
    ~Device() override
    {
        if (isOpen())
            SDL_CloseAudioDevice(_device);
    }

    bool isOpen() const { return _device != 0; }
    void setRunning(bool running) override
    {
        if (isOpen())
            SDL_PauseAudioDevice(_device, !running);
    }

private:
    const Fill _fill;
    SDL_AudioDeviceID _device = 0;
};

class SilentClock : public Output {
public:
    explicit SilentClock(Fill fill) : _fill(std::move(fill)), _thread([this] { run(); }) {}
    ~SilentClock() override
    {
        {
            const std::lock_guard lock(_mutex);
            _ending = true;
        }
        _wake.notify_one();
        _thread.join();
    }

    void setRunning(bool running) override
    {
        {
            // The thread holds this lock while it fills a block, so a call with false returns only
            // after that block, and no other follows.
            const std::lock_guard lock(_mutex);
            _running = running;
        }
        _wake.notify_one();
    }

private:
    void run()
    {
        using Clock = std::chrono::steady_clock;
        constexpr auto blockTime = std::chrono::duration_cast<Clock::duration>(
            std::chrono::duration<double>(double(blockFrames) / Mixer::rate));
        std::vector<float> unheard(blockFrames * 2);
        auto next = Clock::now();
        std::unique_lock lock(_mutex);
        while (!_ending) {
            if (!_running) {
                _wake.wait(lock, [this] { return _running || _ending; });
                // Time starts anew after a pause; otherwise the thread would rush through all the
                // blocks that the pause left out.
                next = Clock::now();
                continue;
            }
            _fill(unheard.data(), blockFrames);
            // Counted from the last deadline and not from now, so the time that filling takes does
            // not add up. A block lasts 512 / 48000 s, about 10.7 ms.
            next += blockTime;
            // Waiting gives the lock free, which lets setRunning and the destructor in.
            _wake.wait_until(lock, next, [this] { return !_running || _ending; });
        }
    }

    const Fill _fill;
    std::mutex _mutex;
    std::condition_variable _wake;
    bool _running = true, _ending = false;
    // Has to stay the last member: the thread starts during construction and uses all those above.
    std::thread _thread;
};

} // namespace

std::unique_ptr<Output> Output::open(Fill fill)
{
    // The device gets a copy, because the silent clock may still need the Fill.
    auto device = std::make_unique<Device>(fill);
    if (device->isOpen())
        return device;
    pelio2d::logWarning("There is no sound device, so nothing will be heard: %s", SDL_GetError());
    return std::make_unique<SilentClock>(std::move(fill));
}

} // namespace audio
