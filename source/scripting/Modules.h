#pragma once

/// The entries of the script modules that live in this module. Each is called once, under the GIL and
/// before the document engine starts. When one fails, a Python error is pending afterwards.
extern "C" {
void initpelio2d();
void init_foliocore();
void init_foliocontrols();
void initassetimport();
}
