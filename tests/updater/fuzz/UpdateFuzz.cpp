/*
 * Takes arbitrary bytes through the list parser and then through a mirror's steps in their order:
 * prepare, compare, receive, move and delete. A std::runtime_error from the later steps counts as
 * a refusal, while other exceptions and aborts end the process as a finding.
 */
#include "platform/package/Log.h"
#include "services/updater/Mirror.h"

#include <filesystem>
#include <sstream>

using namespace zu::updates;
namespace fs = std::filesystem;

/// The first line is a file list and the rest a multi-file reply. Whatever they say, nothing is written outside the
/// part's folder, and no more than the list announced.
extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size)
{
    const std::string input(data, size), listText = input.substr(0, input.find('\n'));
    FileList list;
    try {
        list = parseFileList(listText);
    } catch (const std::exception&) {
        return 0;
    }

    const std::string top = BOOK_TEST_OUTPUT "/updater-files", directory = top + "/mirror";
    pelio2d::setLogSink([](auto...) {});
    fs::remove_all(top);
    fs::create_directories(top);
    Mirror::prepare(directory, "ar");
    try {
        // Written so that a progress that is not a number aborts too.
        const auto check = [](double progress) { progress >= 0 && progress <= 1 ? void() : std::abort(); };
        // Skips the line break. Without one, the minimum keeps the start within the input and the
        // reply is empty.
        std::stringbuf reply(input.substr(std::min(listText.size() + 1, size)));
        Mirror mirror(directory, "ar");
        mirror.compare(Mirror::Part::Language, list.files);
        mirror.receive(reply, check);
        mirror.moveIntoPlace(check);
        mirror.deleteObsoleteFiles(check);
    } catch (const std::runtime_error&) {
    }

    int64_t allowed = 0;
    for (const ListedFile& file : list.files)
        allowed += file.content.size;
    for (const auto& file : fs::recursive_directory_iterator(top)) {
        if (!file.is_regular_file() || file.path().filename() == ".cache")
            continue;
        // Partial files count as well. With listed sizes of 10 and 5, a sixteenth byte aborts.
        if (file.path().string().rfind(directory + "/ar/", 0) != 0 || (allowed -= int64_t(file.file_size())) < 0)
            std::abort();
    }
    return 0;
}
