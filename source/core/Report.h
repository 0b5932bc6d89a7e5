#pragma once

#include "platform/package/Log.h"

/// Logs a failed assertion. The program goes on.
#define ZU_REPORT(text) ::pelio2d::assertionFailed(text, __FILE__, __func__, __LINE__)
