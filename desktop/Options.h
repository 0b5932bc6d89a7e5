#pragma once

#include "desktop/HostOptions.h"

#include <optional>
#include <set>
#include <string>

namespace desktop {

/// What the command line asks for.
struct Options {
    HostOptions host;
    bool headless = false;
    /// A scene that shows what the engine can do takes the book's place.
    bool demonstration = false;
    /// The Java side as a JAR file; empty: the book runs without Java.
    std::string java;
    /// A recorded input, or empty.
    std::string input;
    /// Frames to keep as pictures; the first is 1.
    std::set<int> pictures;
    std::string pictureFolder = "pictures";
    /// After so many frames the book ends; 0 is never.
    int frames = 0;

    static const char* const help;
    /// Nothing, after a line on the error stream, when the command line makes no sense. `--help` ends the program.
    static std::optional<Options> read(int count, char** arguments);
};

} // namespace desktop
