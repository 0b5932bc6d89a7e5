/*
 * Measures how fast the same JSON text is read in three ways: by the book's pool from a string, by
 * the pool from a stream, and by RapidJSON into a document. All take the text from languageFile()
 * and report the bytes they went through, which makes their speeds comparable. Every pass starts
 * with an empty pool or document, and its destruction is part of the time.
 */
#include "network/json/Pool.h"

#include <benchmark/benchmark.h>
#include <rapidjson/document.h>
#include <sstream>

// Bar: the book's own reader is at least half as fast as RapidJSON's document parser on the same language file.

namespace {

/// One megabyte of labels and paragraphs, as people write them: three scripts, by topic and not by name.
const std::string& languageFile()
{
    // Built on the first call and kept for the later ones.
    static const std::string file = [] {
        const char* const words[] = {"lantern",
                                     "and",
                                     "the wind",
                                     "goes out.",
                                     "She",
                                     "lights",
                                     "it",
                                     "again",
                                     "before",
                                     "the story",
                                     "ends.",
                                     "\xD8\xA7\xD9\x84\xD9\x81\xD9\x8E\xD9\x88",
                                     "\xE7\x81\xAF\xE7\xAC\xBC",
                                     "\\n",
                                     "\\\"Nur\\\"",
                                     "fox"};
        const char* const topics[] = {"DIALOG_", "BUTTON_", "page_", "LABEL_INTRO_", "achievement_"};
        std::string text = "{\n";
        uint32_t random = 1;
        const auto next = [&](uint32_t below) {
            // The product wraps at 32 bits. The upper half is used because the low bits of such a
            // generator repeat after a few steps.
            return (random = random * 1664525 + 1013904223, random >> 16) % below;
        };
        for (int i = 0; text.size() < 1000000; i++) {
            // 7919 and 100003 have no common divisor, so the numbers jump about without repeating:
            // 0, 7919, 15838, and 2944 for i = 13. No key comes twice.
            text += "  \"" + std::string(topics[next(5)]) + std::to_string(i * 7919 % 100003) + "\": \"";
            // Every fourth entry is a paragraph of up to 40 words, the others are labels of up to
            // 5.
            for (uint32_t count = 1 + next(i % 4 ? 5 : 40); count > 0; count--)
                text += std::string(words[next(16)]) + " ";
            text += "\",\n";
        }
        // The entries above end in a comma, which JSON forbids after the last one, so this one
        // closes the object.
        return text + "  \"END\": \"\"\n}\n";
    }();
    return file;
}

void ours(benchmark::State& state)
{
    for (auto _ : state) {
        json::Pool pool;
        benchmark::DoNotOptimize(pool.unmarshall(languageFile()).size());
    }
    state.SetBytesProcessed(int64_t(state.iterations() * languageFile().size()));
}
BENCHMARK(ours)->Unit(benchmark::kMillisecond);

void oursFromStream(benchmark::State& state)
{
    for (auto _ : state) {
        json::Pool pool;
        // Made anew in each pass, as reading uses it up; copying the text into it is timed too.
        std::istringstream stream(languageFile());
        benchmark::DoNotOptimize(pool.unmarshall(stream).size());
    }
    state.SetBytesProcessed(int64_t(state.iterations() * languageFile().size()));
}
BENCHMARK(oursFromStream)->Unit(benchmark::kMillisecond);

void rapidJson(benchmark::State& state)
{
    for (auto _ : state) {
        rapidjson::Document document;
        document.Parse(languageFile().data(), languageFile().size());
        benchmark::DoNotOptimize(document.MemberCount());
    }
    state.SetBytesProcessed(int64_t(state.iterations() * languageFile().size()));
}
BENCHMARK(rapidJson)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
