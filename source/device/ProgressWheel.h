#pragma once

#include "platform/engine/base/Geometry.h"

/// What the Java activity shows over the book while a person waits. Flags and numbers are passed on unchanged.

extern "C" {

void showProgressWheelJNI(bool flag);
void hideProgressWheelJNI();
/// The splash screen.
void showJNI(bool flag, const pelio2d::Vec2& point, float value);
void hideJNI(bool flag, float value);

} // extern "C"

namespace zu {

struct ProgressWheel {
    static void show(bool flag) { showProgressWheelJNI(flag); }
    static void hide() { hideProgressWheelJNI(); }
};

} // namespace zu
