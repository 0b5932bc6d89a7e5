#pragma once

#include "support/TempPackage.h"

namespace support {

/// A port of the loopback interface at which nobody answers. It belongs to this process, so no server can take it.
int closedPort();

/// Gives the package's services this port. On those that the sample names, its server may be running.
void pointAtClosedPort(const TempPackage& files);

} // namespace support
