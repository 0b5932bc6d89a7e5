#include "core/ErrorHandler.h"

#include "core/DataStorage.h"
#include "platform/java/Java.h"

#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <cxxabi.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <iterator>
#include <link.h>
#include <sys/syscall.h>
#include <ucontext.h>
#include <unistd.h>
#include <unwind.h>

// The interrupted code may hold any lock of the process: that of the store, of the log, of the memory. So all that the
// handler needs is prepared when it is installed, and it writes the whole trace with plain system calls first. Only
// then it tries for readable names, which takes memory. An alarm ends the process should that hang.

namespace zu {
namespace {

constexpr int signals[] = {SIGABRT, SIGSEGV, SIGBUS, SIGSYS, SIGINT, SIGTERM, SIGXCPU, SIGXFSZ, SIGILL};
constexpr int deepest = 15;
constexpr unsigned secondsToEnd = 5;
constexpr size_t stackSize = 256 * 1024;

char folder[4096];
long secondsFromUtc = 0;
std::atomic<int> status{0};
std::atomic<long> handlingThread{0};

struct Text {
    /// A readable name may take 34 KB.
    char bytes[deepest * 36 * 1024];
    size_t size = 0;

    void add(const char* text)
    {
        const size_t count = std::min(std::strlen(text), sizeof bytes - size);
        std::memcpy(bytes + size, text, count);
        size += count;
    }
    void add(uint64_t number, unsigned base = 10)
    {
        char digits[24];
        char* first = std::end(digits);
        *--first = 0;
        do {
            *--first = "0123456789abcdef"[number % base];
            number /= base;
        } while (number);
        add(first);
    }
};
Text text;

uintptr_t interruptedInstruction(const ucontext_t& context)
{
#if defined(__x86_64__)
    return uintptr_t(context.uc_mcontext.gregs[REG_RIP]);
#elif defined(__aarch64__)
    return context.uc_mcontext.pc;
#else
#error "Where does this machine keep the interrupted instruction?"
#endif
}

/// The frames of the handler itself come first and are left out.
struct Capture {
    uintptr_t* addresses;
    int capacity;
    int count;
    uintptr_t interrupted;
    bool isReached;
};

_Unwind_Reason_Code unwindCallback(_Unwind_Context* frame, void* state)
{
    Capture& capture = *static_cast<Capture*>(state);
    const uintptr_t address = _Unwind_GetIP(frame);
    if (!capture.isReached) {
        capture.isReached = address == capture.interrupted;
        return _URC_NO_REASON;
    }
    if (address == 0)
        return _URC_NO_REASON;
    if (capture.count == capture.capacity)
        return _URC_END_OF_STACK;
    capture.addresses[capture.count++] = address;
    return _URC_NO_REASON;
}

int captureBacktrace(uintptr_t* addresses, int capacity, const ucontext_t& context)
{
    Capture capture{addresses, capacity, 0, interruptedInstruction(context), false};
    if (capture.interrupted)
        addresses[capture.count++] = capture.interrupted;
    _Unwind_Backtrace(unwindCallback, &capture);
    return capture.count;
}

enum class Names { Raw, Readable };

void dumpBacktrace(const uintptr_t* addresses, int count, Names names)
{
    text.size = 0;
    text.add("stack trace:\n");
    for (int i = 0; i < count; i++) {
        Dl_info symbol;
        const bool isKnown = ::dladdr(reinterpret_cast<void*>(addresses[i]), &symbol) && symbol.dli_sname;
        int failure = 0;
        char* readable = isKnown && names == Names::Readable
                             ? abi::__cxa_demangle(symbol.dli_sname, nullptr, nullptr, &failure)
                             : nullptr;
        text.add("#");
        text.add(uint64_t(i));
        text.add(": 0x");
        text.add(addresses[i], 16);
        text.add("  ");
        text.add(readable ? readable : isKnown ? symbol.dli_sname : "");
        text.add("\n");
        std::free(readable);
    }
}

/// Of the file that is loaded here. It stands in a note: size, type, owner, and the id itself. Headers and notes are at
/// the file's beginning, which is loaded as it is.
void addBuildId(const char* image)
{
    static constexpr char typeAndOwner[] = {NT_GNU_BUILD_ID, 0, 0, 0, 'G', 'N', 'U', 0};
    const auto& header = *reinterpret_cast<const ElfW(Ehdr)*>(image);
    const auto* segment = reinterpret_cast<const ElfW(Phdr)*>(image + header.e_phoff);
    for (const auto* end = segment + header.e_phnum; segment != end; segment++) {
        if (segment->p_type != PT_NOTE)
            continue;
        const char* notes = image + segment->p_offset;
        const char* notesEnd = notes + segment->p_filesz;
        const char* found = std::search(notes, notesEnd, std::begin(typeAndOwner), std::end(typeAndOwner));
        if (found == notesEnd)
            continue;
        uint32_t size;
        std::memcpy(&size, found - sizeof size, sizeof size);
        const char* id = found + sizeof typeAndOwner;
        for (const char* byte = id; byte != id + size; byte++) {
            text.add(uint8_t(*byte) / 16, 16);
            text.add(uint8_t(*byte) % 16, 16);
        }
        return;
    }
}

/// Those that the frames lie in. With them the addresses can be resolved when the process is gone.
void addLibraries(const uintptr_t* addresses, int count)
{
    const void* added[deepest];
    int addedCount = 0;
    for (int i = 0; i < count; i++) {
        Dl_info library;
        if (!::dladdr(reinterpret_cast<void*>(addresses[i]), &library) ||
            std::find(added, added + addedCount, library.dli_fbase) != added + addedCount)
            continue;
        added[addedCount++] = library.dli_fbase;
        text.add(library.dli_fname);
        text.add(": loaded at 0x");
        text.add(uintptr_t(library.dli_fbase), 16);
        text.add(", build id ");
        addBuildId(static_cast<const char*>(library.dli_fbase));
        text.add("\n");
    }
}

void writeText(int file)
{
    if (::pwrite(file, text.bytes, text.size, 0) == ssize_t(text.size) && ::ftruncate(file, off_t(text.size)) != 0)
        return; // Then the tail of the longer text stays.
}

/// The library's own conversion takes a lock. Days are counted from the first of March, so that leap days come last.
std::tm localTime()
{
    const long now = std::time(nullptr) + secondsFromUtc;
    const long days = now / 86400 + 719468;
    const long era = days / 146097, dayOfEra = days % 146097;
    const long yearOfEra = (dayOfEra - dayOfEra / 1460 + dayOfEra / 36524 - dayOfEra / 146096) / 365;
    const long dayOfYear = dayOfEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
    const long month = (5 * dayOfYear + 2) / 153;
    std::tm date{};
    date.tm_mday = int(dayOfYear - (153 * month + 2) / 5 + 1);
    date.tm_mon = int(month < 10 ? month + 3 : month - 9);
    date.tm_year = int(yearOfEra + era * 400 + (date.tm_mon <= 2));
    date.tm_hour = int(now / 3600 % 24);
    date.tm_min = int(now / 60 % 60);
    date.tm_sec = int(now % 60);
    return date;
}

int openTraceFile(int signal)
{
    const std::tm date = localTime();
    text.size = 0;
    text.add("Year: ");
    text.add(uint64_t(date.tm_year));
    text.add(", signum: ");
    text.add(uint64_t(signal));
    text.add("\n");
    if (::write(STDERR_FILENO, text.bytes, text.size) < 0)
        text.size = 0; // Nobody listens.

    text.size = 0;
    text.add(folder);
    const char* separator = "";
    for (const int part : {date.tm_year, date.tm_mon, date.tm_mday, date.tm_hour, date.tm_min, date.tm_sec}) {
        text.add(separator);
        text.add(uint64_t(part));
        separator = "-";
    }
    text.bytes[std::min(text.size, sizeof text.bytes - 1)] = 0;
    return ::open(text.bytes, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
}

void print_stacktrace(int file, const ucontext_t& context)
{
    // Even a walk over a broken stack then leaves the place of the crash.
    uintptr_t addresses[deepest] = {interruptedInstruction(context)};
    dumpBacktrace(addresses, 1, Names::Raw);
    writeText(file);

    const int count = captureBacktrace(addresses, deepest, context);
    dumpBacktrace(addresses, count, Names::Raw);
    writeText(file);
    addLibraries(addresses, count);
    writeText(file);
    dumpBacktrace(addresses, count, Names::Readable);
    addLibraries(addresses, count);
    writeText(file);
    ::close(file);
}

#ifdef __SANITIZE_ADDRESS__
extern "C" void __sanitizer_set_death_callback(void (*callback)());

/// Read when the library is loaded, before the JVM or the book replace it.
const struct sigaction sanitizersAction = [] {
    struct sigaction action {};
    ::sigaction(SIGSEGV, nullptr, &action);
    return action;
}();

/// The sanitizer's report says more than our trace. It ends the process, with our exit code.
void passToSanitizer(int signal, siginfo_t* information, void* context)
{
    if (signal != SIGSEGV || !(sanitizersAction.sa_flags & SA_SIGINFO))
        return;
    ::alarm(0);
    __sanitizer_set_death_callback([] { ::_exit(status); });
    sanitizersAction.sa_sigaction(signal, information, context);
}
#else
void passToSanitizer(int, siginfo_t*, void*) {}
#endif

void errorHandler_signalHandler(int signal, siginfo_t* information, void* context)
{
    const bool mayBeJavas = signal == SIGSEGV || signal == SIGBUS || signal == SIGILL;
    if (mayBeJavas && pelio2d::Java::handlesSignal(signal, information, context))
        return;

    long nobody = 0;
    const long thread = ::syscall(SYS_gettid);
    if (!handlingThread.compare_exchange_strong(nobody, thread)) {
        if (nobody == thread)
            ::_exit(status);
        for (;;) // The thread that was first ends the process.
            ::pause();
    }
    status = signal;
    ::signal(SIGALRM, [](int) { ::_exit(status); });
    ::alarm(secondsToEnd);

    const int file = openTraceFile(signal);
    if (file >= 0)
        print_stacktrace(file, *static_cast<ucontext_t*>(context));
    passToSanitizer(signal, information, context);
    ::_exit(signal);
}

} // namespace

void registerErrorHandler()
{
    std::snprintf(folder, sizeof folder, "%s", DataStorage::getWritablePath().c_str());
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    secondsFromUtc = local.tm_gmtoff;
    // The first walk makes the unwinder's tables.
    uintptr_t address;
    ucontext_t here;
    ::getcontext(&here);
    captureBacktrace(&address, 1, here);

    // An overflown stack has no room for the handler.
    static char stack[stackSize];
    stack_t own{};
    own.ss_sp = stack;
    own.ss_size = sizeof stack;
    ::sigaltstack(&own, nullptr);

    struct sigaction action {};
    action.sa_sigaction = errorHandler_signalHandler;
    // A second fault, in the handler itself, must reach it too.
    action.sa_flags = SA_SIGINFO | SA_ONSTACK | SA_NODEFER;
    ::sigemptyset(&action.sa_mask);
    for (const int signal : signals)
        ::sigaction(signal, &action, nullptr);
}

} // namespace zu
