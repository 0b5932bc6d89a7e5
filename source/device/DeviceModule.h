#pragma once

namespace zu {

/// Installs the core's device and analytics services. Once, at start-up.
void installDevice();

} // namespace zu
