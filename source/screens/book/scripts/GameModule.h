#pragma once

/// The script module `game`, with the book's own class `MenuScene`. Called once, under the GIL and after `initkavo`.
/// When it fails, a Python error is pending afterwards.
extern "C" void initgame();

/// Registers it, unless that was done or the scripts did not start.
void registerGameModule();
