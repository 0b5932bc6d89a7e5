#pragma once

#include "platform/package/Value.h"

#include <string>
#include <vector>

namespace zu {

/// A list of the maker's books as the web pages need it: a property list from each book's key to its entry. An entry
/// that lacks a field is not installed, or not released.
class Catalogue {
public:
    /// The URL scheme of the maker's companion application.
    static constexpr auto gatewayScheme = "brightmoss://";
    /// Whether an application on the device opens the address.
    static bool canOpen(const std::string& address);

    Catalogue() = default;
    explicit Catalogue(const std::string& file);

    std::vector<std::string> keys() const { return entries.keys(); }
    const pelio2d::Value& operator[](const std::string& key) const { return entries[key]; }
    std::string schemeOf(const std::string& key) const { return entries[key]["urlscheme"].asText(); }
    bool isInstalled(const std::string& key) const { return canOpen(schemeOf(key)); }
    bool isReleased(const std::string& key, const std::string& platform) const
    {
        return entries[key]["release_state"][platform].asBool();
    }

private:
    pelio2d::Value entries;
};

/// In the system's browser, the store or another application. An empty address opens nothing.
void openOutside(const std::string& address);

} // namespace zu
