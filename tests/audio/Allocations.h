#pragma once

#include <functional>

/// How often the work takes memory on its own thread.
int allocationsOf(const std::function<void()>& work);
