#pragma once

#include "platform/package/FileWriter.h"
#include "platform/package/Files.h"

#include <boost/archive/text_iarchive.hpp>
#include <boost/archive/text_oarchive.hpp>

#include <fstream>
#include <sstream>
#include <stdexcept>

/// Files that hold one value as a text archive of Boost.Serialization. Include that library's headers for the
/// containers in the value too.
namespace zu {

template <class T>
std::string archiveText(const T& value)
{
    std::ostringstream text;
    text.imbue(std::locale::classic());
    boost::archive::text_oarchive(text) << value;
    return text.str();
}

/// Replaces the file as a whole or not at all. False, with a log line, on failure.
template <class T>
bool saveArchive(const std::string& path, const T& value)
{
    return pelio2d::replaceFile(path, archiveText(value));
}

/// For the GL thread, which doesn't wait for the disk.
template <class T>
void saveArchiveLater(const std::string& path, const T& value)
{
    pelio2d::FileWriter::replace(path, archiveText(value));
}

/// The empty value for a missing or empty file. Also for a damaged one, which is renamed to "PATH.damaged".
template <class T>
T loadArchive(const std::string& path)
{
    // It may be among those that are still to be written.
    pelio2d::FileWriter::finish();
    std::ifstream file(path, std::ios::binary);
    file.imbue(std::locale::classic());
    if (file.peek() == std::ifstream::traits_type::eof())
        return T();
    try {
        T value;
        boost::archive::text_iarchive(file) >> value;
        // The library does not notice a last string that is cut short.
        if (file.fail())
            throw std::runtime_error("the file ends early");
        return value;
    } catch (const std::exception& error) {
        pelio2d::setAside(path, error.what());
        return T();
    }
}

} // namespace zu
