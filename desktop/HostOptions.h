#pragma once

#include <string>

namespace desktop {

/// What a desktop host answers to the book.
struct HostOptions {
    /// Of the frame, in pixels. A window that has room for more or fewer keeps the shape and the layout.
    int width = 1366, height = 768;
    int dotsPerInch = 160;
    std::string language = "en";
    /// The package folder; empty for none.
    std::string package;
    /// Made when it is missing. Empty: no place to write.
    std::string writableFolder;
    /// A WAV file that receives what is heard; empty for none.
    std::string audioRecording;
    /// A window opens as large as its screen allows. Otherwise it has the size above, if that fits.
    bool fillsScreen = false;
};

} // namespace desktop
