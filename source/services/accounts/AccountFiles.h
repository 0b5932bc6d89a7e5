#pragma once

#include <string>

namespace zu {

/// "NAME.dat" in the writable folder, for a family's child list (by e-mail address) or a child's picture (by UUID).
///
/// Both names come from outside, so what could leave the folder or hit one of the program's own files is
/// percent-encoded. Ordinary names stay as they are.
std::string accountFilePath(const std::string& name);

/// The file beside a child's picture that holds the address it came from.
inline std::string pictureSourcePath(const std::string& picturePath)
{
    return picturePath + ".source";
}

/// Whether the file exists and may be read and written.
bool canOpenFile(const std::string& path);

} // namespace zu
