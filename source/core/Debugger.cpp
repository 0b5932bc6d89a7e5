/*
 * Copies the debug switches from the device services into static fields, and prints time-stamped
 * log lines. Until `init` has run, the switches hold the defaults from their declarations.
 */
#include "core/Debugger.h"

#include "core/Report.h"
#include "core/Services.h"

#include <chrono>
#include <cstdarg>
#include <cstdio>
#include <ctime>
#include <vector>

namespace zu {

void Debugger::init()
{
    if (debugerInitialized)
        ZU_REPORT("Debugger is allready initialized!");
    getEnviroment();

    DeviceServices& device = DeviceServices::current();
    bool* const flags[] = {&flag1, &flag2, &flag3, &flag4, &flag5, &flag6, &flag7, &flag8, &flag9};
    int number = 0;
    // The device counts from 1, so `flag1` takes `debugFlag(1)` and `flag9` takes `debugFlag(9)`.
    // The order of the array decides which flag gets which number.
    for (bool* flag : flags)
        *flag = device.debugFlag(++number);
    languageOnOff = device.isDebugLanguageOn();
    languageText = device.showDebugLanguage();
    device.showVersionNumber();
    device.showMemory();
    device.showDebugFlags();
    debugerInitialized = true;
}

int Debugger::getEnviroment(bool reset)
{
    constexpr int console = 1;
    // 0 means not chosen yet; later calls return the kept value unless a reset is asked for.
    if (_environment == 0 || reset)
        _environment = console;
    return _environment;
}

void Debugger::log(const char* format, ...)
{
    using namespace std::chrono;
    // Seconds and milliseconds both come from this one reading, so they can't belong to different
    // moments.
    const auto now = system_clock::now();
    const std::time_t seconds = system_clock::to_time_t(now);
    std::tm local{};
    localtime_r(&seconds, &local);
    char stamp[32];
    std::strftime(stamp, sizeof stamp, "%Y-%m-%d %H:%M:%S", &local);

    constexpr size_t longest = 16384;
    // A longer message is cut at 16384 bytes; the extra byte holds the terminator.
    std::vector<char> message(longest + 1);
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(message.data(), message.size(), format, arguments);
    va_end(arguments);
    const auto milliseconds = int(duration_cast<std::chrono::milliseconds>(now.time_since_epoch()).count() % 1000);
    std::printf("%s.%d :: %s\n", stamp, milliseconds, message.data());
}

std::string Debugger::getValueForKey(const std::string& first, const std::string& second, const std::string& third)
{
    return DeviceServices::current().valueForKey(first, second, third);
}

} // namespace zu
