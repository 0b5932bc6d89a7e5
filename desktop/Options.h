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
    /// The terminal shows the whole log, not only warnings and errors.
    bool verbose = false;
    /// The host's language comes before the one that was chosen in the settings.
    bool namesLanguage = false;
    /// The gallery entry that takes the book's place. An empty name asks for the list.
    std::optional<std::string> gallery;
    /// Frames a second of the book's time, without a window.
    int rate = 60;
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
