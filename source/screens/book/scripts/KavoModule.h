#pragma once

/// The module `kavo`: the book's pages as nodes, sound and camera, settings, language and analytics. Called once,
/// under the GIL and after `initpelio2d`. When it fails, a Python error is pending afterwards.
extern "C" void initkavo();
