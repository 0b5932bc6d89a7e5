/*
 * Finds a file by its path and hands it out either as an open reader or, for scripts, as one
 * string with the whole content. The string way is built on the reader way, with the notice about
 * missing files held back while it looks.
 */
#include "pages/Assets.h"

#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <boost/python/object.hpp>
#include <boost/python/str.hpp>

using pelio2d::Files;

namespace {

/// Looking for a file that may be missing is no fault.
class QuietLookUp {
public:
    QuietLookUp() { Files::setMissingFileNotice(false); }
    ~QuietLookUp() { Files::setMissingFileNotice(before); }

private:
    // Initialised before the constructor's body runs, so it holds the setting from before the
    // change.
    const bool before = Files::missingFileNotice();
};

} // namespace

std::unique_ptr<zu::FileReader> openAsset(const std::string& path)
{
    const std::string name = Files::readerPath(path);
    if (name.empty())
        return nullptr;
    auto reader = std::make_unique<zu::FileReader>(name);
    if (reader->opened())
        return reader;
    pelio2d::logError("Assets - can't open file %s", name.c_str());
    return nullptr;
}

boost::python::object getAsset(const std::string& path)
{
    const QuietLookUp quiet;
    const auto reader = openAsset(path);
    if (!reader)
        return {};
    std::string text;
    char piece[4096];
    // A count of zero ends the loop, so an empty file gives an empty string and not None.
    while (const int32_t count = reader->read(piece, sizeof piece))
        text.append(piece, count);
    pelio2d::logLine("getAsset - %s: %zu bytes", path.c_str(), text.size());
    return boost::python::str(text.data(), text.size());
}
