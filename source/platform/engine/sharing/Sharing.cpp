/*
 * Checks a post, writes an accepted one to the record file and answers it through a timer of the
 * director's services. The answer is chosen at the time of the call, so a later change of the user
 * default doesn't affect posts that are waiting. Refused posts skip the record but are answered
 * with the same delay.
 */
#include "platform/engine/sharing/Sharing.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>

namespace pelio2d {

namespace {

constexpr float answerDelay = 0.5f;

bool isOpen = false;
std::set<Sharing::Platform> configured;

void record(Sharing::Platform platform, Sharing::State state, const Dictionary& content)
{
    std::string line = "platform=" + std::to_string(int(platform)) + "\tstate=" + std::to_string(int(state));
    for (const std::string& key : content.keys())
        line += "\t" + key + "=" + content.get(key).asText();
    // Line breaks inside a text would split one post over several lines.
    std::replace(line.begin(), line.end(), '\n', ' ');

    const std::filesystem::path file = Files::writableFolder() + Sharing::recordFile;
    std::error_code ignored;
    // The error can be ignored: without the folder, opening the file below fails and is logged.
    std::filesystem::create_directories(file.parent_path(), ignored);
    // `std::endl` flushes before the stream is tested, so a failed write is noticed too.
    if (!(std::ofstream(file, std::ios::app) << line << std::endl))
        logWarning("The post cannot be recorded in %s", file.c_str());
}

Dictionary* errorsOfFailure()
{
    Dictionary* errors = Dictionary::create();
    errors->set("error_code", 1);
    errors->set("error_msg", "The message could not be sent.");
    return errors;
}

} // namespace

void Sharing::open(const std::string& applicationKey, bool)
{
    isOpen = !applicationKey.empty();
}

void Sharing::configure(Platform platform, const Dictionary*)
{
    configured.insert(platform);
}

void Sharing::share(Platform platform, const Dictionary* content, Handler handler)
{
    const bool canPost = isOpen && configured.count(platform) && content;
    const State state = canPost ? State(UserDefaults::getInt(answerKey, int(State::Success))) : State::Failure;
    if (canPost)
        record(platform, state, *content);

    // The counter's address identifies the timers' owner, and its value makes each name unique:
    // "post 1", "post 2". Posts made within the same half second therefore keep separate timers.
    static int posts = 0;
    const std::string timer = "post " + std::to_string(++posts);
    // Keeps the content alive until the handler has seen it.
    const Ref<const Dictionary> shared = content;
    Director::shared().services().addTimer(&posts, timer, answerDelay, [=](float) {
        // Removed in its first run, so a post gets a single answer.
        Director::shared().services().removeTimer(&posts, timer);
        logLine("The post to platform %d is answered with state %d", int(platform), int(state));
        if (handler)
            handler(state, platform, shared, state == State::Failure ? errorsOfFailure() : nullptr);
    });
}

} // namespace pelio2d
