#pragma once

#include "random/Page.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <string>

namespace random_pages {

/// Where a page is, for whoever looks after the process died.
struct Progress {
    int step, item;
};

/// Keeps handlers that cause each other's events from running for ever, and clones of clones from filling the memory.
class Turns {
public:
    explicit Turns(Progress& progress) : progress(progress) {}

    void startStep(int step)
    {
        progress = {step, 0};
        left = 60;
    }
    bool enter(size_t elements)
    {
        if (depth == 4 || left == 0 || elements > 2 * MOST_ELEMENTS)
            return false;
        ++depth;
        --left;
        return true;
    }
    void leave() { --depth; }
    void at(int item) { progress.item = item; }

private:
    Progress& progress;
    int depth = 0, left = 0;
};

/// Ends the process, but for what the readers of markup say of a misplaced tag: pages that are put together at random
/// have some.
inline void failOnAssertion(const char* text)
{
    if (std::strstr(text, "XMLNodeHandlers"))
        return;
    std::fprintf(stderr, "An assertion failed: %s\n", text);
    std::abort();
}

/// Starts the engine, plays one page, and stops the engine.
class Player {
public:
    virtual ~Player() = default;
    /// What is left of the page afterwards, or nothing.
    virtual std::string play(const Page& page, Progress& progress) = 0;
};

/// With nothing above the document engine and its controls.
std::unique_ptr<Player> makePlainPlayer();
/// With pages as the book has them: scripts, nodes, animations and sounds. The folder takes their files.
std::unique_ptr<Player> makeScriptedPlayer(const std::string& folder);

} // namespace random_pages
