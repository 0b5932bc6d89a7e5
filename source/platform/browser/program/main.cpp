/// The browser program: shows one web page for the book, through WPE WebKit. Connection.h has the protocol.
///
/// It is a process of its own because WebKit takes over signals that the JVM needs, stalls its thread for whole
/// frames, and may crash on a page.

#include "platform/browser/program/Browser.h"

#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <poll.h>
#include <thread>
#include <unistd.h>

using namespace pelio2d::browser;

namespace {

/// Ends the process group, and with it WebKit's helper processes, when the book's end of the socket closes. On a
/// thread of its own, so that it works while WebKit hangs.
void endWithTheBook()
{
    std::thread([] {
        pollfd socket{socketDescriptor, POLLRDHUP, 0};
        while (poll(&socket, 1, -1) <= 0) {
        }
        kill(0, SIGKILL);
    }).detach();
}

/// Where user namespaces are forbidden, WebKit would wait for its sandbox for ever.
bool canStartSandbox()
{
    if (access("/.dockerenv", F_OK) == 0) {
        std::fputs("In a Docker container WebKit runs without its own sandbox\n", stderr);
        return true;
    }
    int status = -1;
    return g_spawn_command_line_sync("bwrap --ro-bind / / true", nullptr, nullptr, &status, nullptr) && status == 0;
}

} // namespace

int main(int, char** arguments)
{
    // WebKit's helper processes must not keep the descriptors open.
    const bool hasDescriptors =
        fcntl(socketDescriptor, F_SETFD, FD_CLOEXEC) == 0 && fcntl(pictureDescriptor, F_SETFD, FD_CLOEXEC) == 0;
    if (!hasDescriptors || getpgrp() != getpid()) {
        std::fputs("This program is started by the book, for its web pages\n", stderr);
        return 2;
    }
    setenv("GSETTINGS_BACKEND", "memory", true);
    setenv("WEBKIT_A11Y_BUS_ADDRESS", "", true);
    endWithTheBook();

    Connection book(socketDescriptor);
    if (!canStartSandbox()) {
        book.send({Kind::Failure, {}, "its sandbox needs bubblewrap and user namespaces"});
        return 1;
    }
    if (!Surface::loadBackend()) {
        book.send({Kind::Failure, {}, "the WPE backend cannot be loaded"});
        return 1;
    }
    Browser browser(book, arguments[1], arguments + 2);
    g_main_loop_run(g_main_loop_new(nullptr, false));
}
