#pragma once

#include <string>

/// Where the program finds its own files, and where it may write.
///
/// No path is compiled in, so an installed folder can be moved.
namespace desktop::Folders {

/// A file or folder that comes with the program: in share/lanterns of an installation, or at the top of the build
/// folder. Empty when it is in neither.
std::string installed(const std::string& name);

/// Without a home folder that can be written, points HOME and XDG_CACHE_HOME at a private folder among the temporary
/// files: the GL driver and the browser need one too. It changes the environment, so call it before any thread starts.
void ensureHome();

/// The default for settings and downloads.
std::string writable();

} // namespace desktop::Folders
