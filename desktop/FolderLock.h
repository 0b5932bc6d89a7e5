#pragma once

#include <string>

namespace desktop {

/// The right of one running program to a writable folder: two would overwrite each other's settings and downloads.
///
/// The system takes the lock from a program that ends, however it ends; the file that stays behind means nothing.
class FolderLock {
public:
    /// Makes the folder when it is missing.
    explicit FolderLock(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    /// Why this program must not use the folder, for whoever opened the book; empty when it may.
    const std::string& refusal() const { return _refusal; }

private:
    int _file;
    std::string _refusal;
};

} // namespace desktop
