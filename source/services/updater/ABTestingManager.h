#pragma once

namespace zu {

/// The A/B test bucket of this installation, with which the content service can offer groups different content.
class ABTestingManager {
public:
    /// From 0 to 3628799: drawn at the first call, then kept in the user defaults. Thread-safe.
    static int getID();
};

} // namespace zu
