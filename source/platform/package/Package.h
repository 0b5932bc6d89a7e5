#pragma once

#include "platform/package/Asset.h"

#include <memory>
#include <string>

namespace pelio2d {

/// The read-only folder that the application was delivered with. Callers never see where it lies.
class Package {
public:
    /// Set by the host before anything is opened.
    static void setFolder(const std::string& absolutePath);
    /// Ends with "/"; empty before the host has set it.
    static std::string folder();

    /// A name relative to the asset folder, without "assets/"; case counts. Absolute names and names that climb
    /// out with ".." are refused. Null for what is no file. Thread-safe.
    static std::unique_ptr<Asset> open(const std::string& name);
    static bool exists(const std::string& name);
};

} // namespace pelio2d
