#pragma once

#include "platform/package/Log.h"

#include <cstdio>
#include <string>
#include <sys/mman.h>
#include <unistd.h>

/// The input as a file, since readers take names. It stays in memory, and the readers' messages stay away.
class File {
public:
    File(const void* data, size_t size)
    {
        static const bool silent = [] {
            pelio2d::setLogSink([](pelio2d::LogPriority, const std::string&, const std::string&) {});
            return std::freopen("/dev/null", "w", stdout) != nullptr;
        }();
        if (!silent || write(_descriptor, data, size) != ssize_t(size))
            std::abort();
    }
    ~File() { close(_descriptor); }

    std::string path() const { return "/proc/self/fd/" + std::to_string(_descriptor); }

private:
    const int _descriptor = memfd_create("input", 0);
};
