#pragma once

#include "platform/java/Java.h"

/// Include it in one file of a program whose tests start Java: the sanitizer's search for leaks cannot stop the
/// machine's threads, and fails itself.
extern "C" int __lsan_is_turned_off()
{
    return pelio2d::Java::vm() != nullptr;
}
