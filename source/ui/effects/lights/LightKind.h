#pragma once

namespace zu::Lights {

/// Chooses a light's program. Lower kinds are drawn first.
enum class LightKind { None = 0, Spot = 1, Radial = 2 };

} // namespace zu::Lights
