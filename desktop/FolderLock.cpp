/*
 * Takes an exclusive lock on book.lock without waiting for it and holds it for as long as the
 * descriptor is open; a failure becomes the text in _refusal.
 */
#include "desktop/FolderLock.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <unistd.h>

namespace desktop {

FolderLock::FolderLock(const std::string& folder)
{
    std::error_code failure;
    std::filesystem::create_directories(folder, failure);
    // Without O_CLOEXEC a program started from here could inherit the descriptor and keep the lock
    // after this one ends.
    _file = open((folder + "/book.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
    if (_file < 0)
        _refusal = "The book cannot write its settings to " + folder + ": " + std::strerror(errno) + ".";
    // A file system without locks must not keep the book from opening.
    else if (flock(_file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        _refusal = "The book is open already.";
}

FolderLock::~FolderLock()
{
    if (_file >= 0)
        close(_file);
}

} // namespace desktop
