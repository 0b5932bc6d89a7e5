#pragma once

#include "platform/package/Log.h"

/// A broken assumption in words. The program goes on.
#define ZU_REPORT(text) ::pelio2d::assertionFailed(text, __FILE__, __func__, __LINE__)
