#pragma once

#include <string>

namespace zu {

/// The debug and test switches of this run. The device supplies them once, at start-up; afterwards they are only read.
class Debugger {
public:
    static void init();
    /// At shutdown, so that a later start in the same process may call `init` again.
    static void end() { debugerInitialized = false; }
    static bool isInitialized() { return debugerInitialized; }

    /// 1: the console, the only one there is.
    static int getEnviroment(bool reset = false);
    /// One time-stamped line on the standard output.
    static void log(const char* format, ...) __attribute__((format(printf, 1, 2)));
    /// Asks the device; empty without an answer.
    static std::string getValueForKey(const std::string&, const std::string&, const std::string&);

    /// The flags by what they switch. The other numbers are only for the scripts of a package.
    static bool repeatsIntro() { return flag2; }
    /// The gate names the picture to hold, and the play-time limit can be a minute.
    static bool easesParents() { return flag5; }
    static bool debugsWebPages() { return flag6; }
    /// For films and pictures of the book alone.
    static bool hidesButtons() { return flag7; }
    /// Content and languages that are not published yet.
    static bool usesDevelopmentContent() { return flag8; }
    /// Every start takes the next language.
    static bool testsAllLanguages() { return flag9; }

    inline static bool flag1 = false, flag2 = false, flag3 = false, flag4 = false, flag5 = false, flag6 = false,
                       flag7 = false, flag8 = false, flag9 = false;
    inline static std::string flagText1 = "button final reward", flagText2 = "flag 2", flagText3 = "flag 3",
                              flagText4 = "flag 4", flagText5 = "hiding extra content", flagText6 = "flag 6",
                              flagText7 = "hiding buttons", flagText8 = "download dev assets",
                              flagText9 = "auto testing";
    /// Whether the language text is in force.
    inline static bool languageOnOff = false;
    /// A language, "labels" (texts show their keys) or "all" (download every language).
    inline static std::string languageText = "en";

private:
    inline static bool debugerInitialized = false;
    inline static int _environment = 0;
};

} // namespace zu
