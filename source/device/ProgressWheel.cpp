/*
 * Hands each call straight on to a Java method and keeps no state, so showing and hiding are not
 * counted or paired here.
 */
#include "device/ProgressWheel.h"

#include "device/JavaClass.h"
#include "device/NativeBridge.h"
#include "platform/package/Log.h"

using zu::JavaClass;
using zu::kJNIPackageName;

void showProgressWheelJNI(bool flag)
{
    pelio2d::logLine("jni:showProgressWheel");
    JavaClass{kJNIPackageName}.call("showProgressWheel", flag);
}

void hideProgressWheelJNI()
{
    JavaClass{kJNIPackageName}.call("hideProgressWheel");
}

// The point goes over as two separate numbers, between the flag and the value.
void showJNI(bool flag, const pelio2d::Vec2& point, float value)
{
    JavaClass{kJNIPackageName, "DebuggerBridge"}.call("showSplash", flag, point.x, point.y, value);
}

void hideJNI(bool flag, float value)
{
    JavaClass{kJNIPackageName, "DebuggerBridge"}.call("hideSplash", flag, value);
}
