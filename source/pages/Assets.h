#pragma once

#include "device/FileReader.h"

#include <boost/python/object_fwd.hpp>

#include <memory>
#include <string>

/// Finds a file along the search paths, where downloaded content comes before the package's. Documents and scripts open
/// their files this way, so a page and its script are always of the same version.
///
/// Null when there is none, or when it cannot be read.
std::unique_ptr<zu::FileReader> openAsset(const std::string& path);

/// A whole file as a byte string, or None. The caller holds the GIL.
boost::python::object getAsset(const std::string& path);
