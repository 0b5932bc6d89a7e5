#pragma once

namespace zu {

/// Gives the core its `AccountServices`, and reads the registers of achievements. The device comes first.
void installAccounts();

} // namespace zu
