/*
 * Starts the book's program as a child process, waits for its end and reads the files it leaves
 * behind.
 */
#pragma once

#include <cstdlib>
#include <fcntl.h>
#include <fstream>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace desktop {

inline std::string contentOf(const std::string& path)
{
    // A file that cannot be opened gives an empty text, so callers can poll for one that is still
    // to come.
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// The program without a window, its error stream in a file.
inline pid_t startProgram(std::vector<std::string> arguments, const std::string& errors)
{
    arguments.insert(arguments.begin(), {BOOK_PROGRAM, "--headless"});
    // These point into the strings of arguments, which must not change until the child is started.
    std::vector<char*> pointers;
    for (std::string& argument : arguments)
        pointers.push_back(argument.data());
    pointers.push_back(nullptr);

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, 2, errors.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    pid_t child = 0;
    // The child inherits this process's environment, including variables set just before.
    posix_spawn(&child, BOOK_PROGRAM, &files, nullptr, pointers.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    return child;
}

/// The exit code, or -1 after a crash.
inline int end(pid_t child)
{
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

} // namespace desktop
