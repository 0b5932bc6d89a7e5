#pragma once

#include "core/Shared.h"

namespace pykavo {

/// Hands the mute switch of the settings to the script module `musicmanager`.
class MuteManager : public zu::Shared::MuteManager {
public:
    /// For the rest of the process. Later calls change nothing.
    static void install();

    void mute() override { call("mute"); }
    void unmute() override { call("unmute"); }

private:
    static void call(const char* method);
};

} // namespace pykavo
