/*
 * Records the digest of the package's own file for each name that is added, so that a later
 * package's version can be told from the one that was replaced. The record is loaded on
 * construction and changed in memory until save writes it.
 */
#include "services/updater/ReplacedFiles.h"

#include "core/Utilities.h"
#include "network/http/ArchiveFile.h"
#include "platform/package/Package.h"

#include <boost/serialization/map.hpp>
#include <boost/serialization/string.hpp>

namespace zu::updates {
namespace {

/// Of the file that the book would find without downloads; empty when there is none.
std::string digestInPackage(const std::string& name)
{
    for (const std::string folder : {"SD/", "zuSD/", ""})
        if (pelio2d::Package::exists(folder + name))
            return getSha1Hash("assets/" + folder + name);
    return {};
}

} // namespace

ReplacedFiles::ReplacedFiles(const std::string& folder)
    : path(folder + "/.replaced"), digests(loadArchive<std::map<std::string, std::string>>(path))
{
}

void ReplacedFiles::add(const std::string& name)
{
    digests[name] = digestInPackage(name);
}

void ReplacedFiles::save() const
{
    if (!saveArchive(path, digests))
        throw std::runtime_error("Can't write to .replaced");
}

bool ReplacedFiles::hasNewVersion(const std::string& name) const
{
    const std::string present = digestInPackage(name);
    const auto replaced = digests.find(name);
    // An empty record differs from any present digest, so a file that the package has gained since
    // then counts as new.
    return !present.empty() && (replaced == digests.end() || replaced->second != present);
}

} // namespace zu::updates
