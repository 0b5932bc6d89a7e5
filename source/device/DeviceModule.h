#pragma once

namespace zu {

/// Gives the core its way to the device and to the statistics. Once, at start-up.
void installDevice();

} // namespace zu
