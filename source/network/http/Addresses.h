#pragma once

#include "platform/package/Value.h"

#include <string>

namespace zu {

/// The URLs of the book's services and web pages, from "zuother/addresses.plist".
///
/// No host stands in the code. The file is read from the package only, past the search paths, so downloaded content
/// cannot redirect the book. It is read anew at every call, from any thread.
class Addresses {
public:
    /// The whole file. Empty when the package has none.
    static pelio2d::Value all();

    /// The base URL of the account service. Requests carry the password, so anything but https is refused: the result
    /// is then empty, and the reason is logged.
    static std::string accounts();

    /// The base URLs of the content service. Downloaded scripts are run, so plain http is refused in the same way,
    /// unless the host is this machine or the file sets "allowPlainUpdates".
    static std::string updates();
    static std::string updatesDevelopment();
};

} // namespace zu
