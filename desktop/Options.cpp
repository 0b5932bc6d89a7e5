/*
 * Turns the command line into `Options`. `read` starts from defaults, some taken from the
 * environment and the installed folders, then walks the arguments from left to right. Flags are
 * handled in the loop itself, while options that need a value go through a table of functions that
 * store it and say whether it was usable. Paths are made absolute only after the loop.
 */
#include "desktop/Options.h"

#include "desktop/Folders.h"
#include "desktop/Locale.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>

namespace desktop {

// A new option needs a line here besides its entry in `known` or its branch in `read`.
const char* const Options::help = R"(lanterns [option]...
  --size 1366x768      size of the frame in pixels; by default a window takes what the screen has room for
  --dpi 160            dots per inch; with the size it decides between phone and tablet layouts
  --language en        "en", "pt_BR" ...; by default that of the environment
  --package FOLDER     the package with the book's files; by default the sample book
  --writable FOLDER    where settings and downloads go
  --java FILE          the Java side, a JAR file
  --no-java            runs without it
  --headless           no window; ends after the last picture and the last input
  --rate 60            frames a second without a window, whatever the clock says
  --input FILE         plays recorded touches and keys
  --pictures 1,60,120  keeps these frames as PNG
  --to FOLDER          where they go
  --record-audio FILE  writes what is heard into a WAV file
  --frames N           ends after so many frames
  --gallery [NAME]     opens a scene of the gallery instead of the book, or lists them
  --verbose            prints the whole log; it is always in book.log in the writable folder
)";

namespace {

// Takes whole numbers from 1 to 999999999, so `--frames 0` is refused. The parse must reach the
// end of the text: "60x" stops at the x and fails. `number` is overwritten even on failure, after
// which `read` drops the options.
bool readNumber(const std::string& text, int& number)
{
    char* end = nullptr;
    long value = std::strtol(text.c_str(), &end, 10);
    number = int(value);
    return !text.empty() && !*end && value > 0 && value < 1000000000;
}

// "1366x768" is cut at index 4 into 1366 and 768. A second x stays in the height and makes it
// fail.
bool readSize(const std::string& text, HostOptions& host)
{
    size_t cross = text.find('x');
    host.fillsScreen = false;
    return cross != text.npos && readNumber(text.substr(0, cross), host.width) &&
           readNumber(text.substr(cross + 1), host.height);
}

bool readFrames(const std::string& text, std::set<int>& frames)
{
    // The bound is inclusive so that an empty last piece is refused: after "1," `begin` is 2, the
    // size of the text. After "1,60" it is 5, past the size of 4, and the loop ends.
    for (size_t begin = 0; begin <= text.size();) {
        size_t end = std::min(text.find(',', begin), text.size());
        int frame = 0;
        if (!readNumber(text.substr(begin, end - begin), frame))
            return false;
        frames.insert(frame);
        begin = end + 1;
    }
    return true;
}

} // namespace

std::optional<Options> Options::read(int count, char** arguments)
{
    Options options;
    options.host.fillsScreen = true;
    // Must run before `Locale::ensureUtf8`, which can set LC_ALL to "C.UTF-8"; `language` would
    // cut that to "C" and answer "en".
    options.host.language = Locale::language();
    options.host.writableFolder = Folders::writable();
    options.host.package = Folders::installed("package");
    options.java = Folders::installed("device.jar");

    using Take = std::function<bool(const std::string&)>;
    // The function keeps a reference to the field, so it must not outlive `options`. An empty
    // value is refused.
    auto into = [](std::string& place) -> Take { return [&place](auto& text) { return !(place = text).empty(); }; };
    const std::map<std::string, Take> known{
        {"--size", [&](auto& text) { return readSize(text, options.host); }},
        {"--dpi", [&](auto& text) { return readNumber(text, options.host.dotsPerInch); }},
        {"--language", [&](auto& text) { return options.namesLanguage = !(options.host.language = text).empty(); }},
        {"--package", into(options.host.package)},
        {"--writable", into(options.host.writableFolder)},
        {"--java", into(options.java)},
        {"--input", into(options.input)},
        {"--pictures", [&](auto& text) { return readFrames(text, options.pictures); }},
        {"--to", into(options.pictureFolder)},
        {"--record-audio", into(options.host.audioRecording)},
        {"--rate", [&](auto& text) { return readNumber(text, options.rate); }},
        {"--frames", [&](auto& text) { return readNumber(text, options.frames); }},
    };

    for (int at = 1; at < count; ++at) {
        std::string name = arguments[at];
        if (name == "--headless" || name == "--verbose") {
            (name == "--headless" ? options.headless : options.verbose) = true;
            continue;
        }
        // The name may be left out: in `--gallery --verbose` the dash keeps it empty, and the next
        // round reads the flag.
        if (name == "--gallery") {
            options.gallery = at + 1 < count && arguments[at + 1][0] != '-' ? arguments[++at] : "";
            continue;
        }
        if (name == "--no-java") {
            options.java.clear();
            continue;
        }
        if (name == "--help") {
            std::fputs(help, stdout);
            std::exit(EXIT_SUCCESS);
        }
        auto option = known.find(name);
        // `at` moves on only for a known option, and the value is read only if there is one.
        if (option == known.end() || ++at == count || !option->second(arguments[at])) {
            std::fprintf(stderr, "%s needs another value, or is no option\n\n%s", name.c_str(), help);
            return {};
        }
    }

    // The program leaves the folder that it was started in.
    for (std::string* path : {&options.host.package, &options.host.writableFolder, &options.host.audioRecording,
                              &options.java, &options.input, &options.pictureFolder})
        if (!path->empty())
            *path = std::filesystem::absolute(*path).lexically_normal().string();
    // The path is absolute by now, so the starting folder counts too: `--writable out` in
    // /home/assets is refused.
    if (options.host.writableFolder.find("assets") != std::string::npos) {
        std::fprintf(stderr,
                     "Settings cannot lie in %s: the book cuts paths at the word \"assets\". Name another folder "
                     "with --writable.\n",
                     options.host.writableFolder.c_str());
        return {};
    }
    return options;
}

} // namespace desktop
