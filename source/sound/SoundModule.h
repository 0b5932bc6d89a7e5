#pragma once

namespace zu {

/// Lets the core choose the sound engine. Once, at start-up, before `Shared::setAudioType`.
void installSound();

} // namespace zu
