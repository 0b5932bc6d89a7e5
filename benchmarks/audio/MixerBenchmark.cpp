/*
 * Measures three costs of the shared mixer: the time to mix 32 channels, the delay until a new
 * sound is heard in the mix, and the heap memory that a stream holds. Each benchmark starts and
 * stops the mixer itself, because they share one instance. Two of them drive it by explicit steps;
 * the delay is measured against the real clock. The sound files are generated before main runs.
 */
#include "audio/Sounds.h"
#include "platform/audio/Channel.h"
#include "platform/audio/Filter.h"
#include "platform/audio/Sound.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <malloc.h>
#include <thread>

using namespace audio;

namespace {

Mixer& mixer = Mixer::shared();
// Must stay above the two sounds, whose initialisers use it and run in the order of the file.
const auto folder = std::filesystem::temp_directory_path();

/// Two seconds of a voice as the book has it, and a minute of music.
const std::string voice = sounds::write(folder / "benchmark-voice.mp3", sounds::tone(2, 440),
                                        SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 22050);
const std::string music =
    sounds::write(folder / "benchmark-music.ogg", sounds::tone(60, 440), SF_FORMAT_OGG | SF_FORMAT_VORBIS, 44100);

/// 32 looping channels with a filter each. One round is a second of sound: 10 ms of time are one percent of a core.
void channels(benchmark::State& state, const std::string& path)
{
    mixer.start({MixerSettings::Clock::Frames, ""});
    // Without looping, the voice of two seconds would be over after two rounds.
    OpenOptions loop;
    loop.loop = true;
    for (int i = 0; i < 32; i++) {
        auto channel = mixer.play(mixer.open(path, loop));
        // 32 channels at 1/32 add up to no more than full volume.
        channel->setVolume(1 / 32.f);
        // The argument 0 means no filter; other values choose the kind.
        if (state.range(0))
            channel->addFilter(Filter::create(int(state.range(0))));
    }
    for (auto _ : state)
        for (int frame = 0; frame < 60; frame++) {
            // 60 frames of 1/60 s make the second that a round stands for.
            mixer.update();
            mixer.step(1 / 60.);
        }
    mixer.stop();
    mixer.update();
}

/// From the call to the first mixed sample, with a frame every 1/60 s. A device adds the block that it is playing.
void start(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;
    mixer.start();
    OpenOptions background;
    background.background = true;
    double longest = 0;
    for (auto _ : state) {
        const auto call = Clock::now();
        auto frame = call;
        auto channel = mixer.play(mixer.open(voice, background));
        // Waits until the position moves, and would wait for ever if the sound never started.
        while (channel->position() == 0) {
            if (Clock::now() >= frame) {
                mixer.update();
                // Counted from the planned time and not from now, so that late polls don't stretch
                // the frame rate. The first update comes at once, since frame begins at the call.
                frame += std::chrono::microseconds(16667);
            }
            // The poll interval limits the precision: a result can be some 200 µs too long.
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        const double seconds = std::chrono::duration<double>(Clock::now() - call).count();
        // The reported mean would hide a single slow start.
        longest = std::max(longest, seconds);
        state.SetIterationTime(seconds);
        channel->stop();
        mixer.update();
    }
    mixer.stop();
    state.counters["longest ms"] = longest * 1000;
}

void memoryOfStream(benchmark::State& state)
{
    mixer.start({MixerSettings::Clock::Frames, ""});
    // Heap blocks in use plus those that malloc mapped separately. Taken after the start, so the
    // mixer's own memory doesn't count.
    const size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    constexpr int count = 10;
    // Keeps the channels alive until the memory is read.
    std::vector<std::shared_ptr<Channel>> channels;
    for (auto _ : state)
        for (int i = 0; i < count; i++) {
            channels.push_back(mixer.play(mixer.open(music)));
            mixer.update();
            // The first stream has played ten seconds by the end, so none of these minute-long
            // sounds is over when the memory is read.
            mixer.step(1);
        }
    // Read before the mixer stops. Growth of 1,048,576 bytes would give 102.4.
    state.counters["KB a stream"] = double(mallinfo2().uordblks + mallinfo2().hblkhd - before) / count / 1024;
    mixer.stop();
}

} // namespace

BENCHMARK_CAPTURE(channels, inMemory, voice)
    ->Arg(0)
    ->Arg(3)
    ->Arg(5)
    ->Arg(6)
    ->Arg(13)
    ->Arg(19)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(channels, streamed, music)->Arg(0)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK(start)->UseManualTime()->Iterations(100)->Unit(benchmark::kMillisecond);
// One iteration only, since the result is divided by the streams of a single round.
BENCHMARK(memoryOfStream)->Iterations(1);

BENCHMARK_MAIN();
