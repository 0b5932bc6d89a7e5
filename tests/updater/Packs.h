#pragma once

#include "support/TempPackage.h"

#include <filesystem>
#include <map>

/// Contents by their paths.
using Tree = std::map<std::string, std::string>;

/// All below the folder but the mirror's caches and markers.
inline Tree readTree(const std::string& folder)
{
    Tree tree;
    if (std::filesystem::exists(folder))
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
            if (file.is_regular_file() && file.path().filename().string()[0] != '.')
                tree[file.path().lexically_relative(folder)] = support::readFile(file.path());
    return tree;
}

inline void writeTree(const std::string& folder, const Tree& tree)
{
    for (const auto& [name, bytes] : tree)
        support::writeFile(folder + "/" + name, bytes);
}
