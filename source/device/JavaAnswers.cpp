/*
 * Receives calls from Java and passes them on to the native manager, the keyboard or the page
 * messages. Java finds the exported functions by their names, which spell out package, class and
 * method, so a rename must happen on both sides. The work runs inside `guarded`, and the functions
 * that go to the manager share `answer` for that.
 */
#include "device/NativeManager.h"
#include "device/PageMessages.h"
#include "platform/engine/base/Callback.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/java/Java.h"

/// Where Java brings the device's later answers. It calls on the GL thread.

namespace {

// An exception must not travel through Java.
template <class... Values>
void answer(const char* name, void (zu::NativeManager::*operation)(Values...), Values... values)
{
    pelio2d::guarded(name, [&] { (zu::NativeManager::shared()->*operation)(values...); });
}

} // namespace

extern "C" {

JNIEXPORT void JNICALL Java_com_brightmoss_pelio2d_Pelio2dHandlerExt_callSuccess(JNIEnv*, jclass)
{
    // Success and failure share `callSave` and differ in the flag: true here, false in the next
    // function.
    answer("callSuccess", &zu::NativeManager::callSave, true);
}

JNIEXPORT void JNICALL Java_com_brightmoss_pelio2d_Pelio2dHandlerExt_callUnSuccess(JNIEnv*, jclass)
{
    answer("callUnSuccess", &zu::NativeManager::callSave, false);
}

JNIEXPORT void JNICALL Java_com_brightmoss_pelio2d_Pelio2dHandlerExt_videoFinished(JNIEnv*, jclass)
{
    answer("videoFinished", &zu::NativeManager::videoFinished, false);
}

JNIEXPORT void JNICALL Java_com_brightmoss_pelio2d_Pelio2dHandlerExt_dialogClick(JNIEnv*, jclass, jint button)
{
    answer("dialogClick", &zu::NativeManager::dialogClick, int(button));
}

JNIEXPORT void JNICALL Java_com_brightmoss_pelio2d_Pelio2dHandlerExt_dialogOkClick(JNIEnv*, jclass)
{
    answer("dialogOkClick", &zu::NativeManager::dialogOkClick);
}

JNIEXPORT void JNICALL Java_com_brightmoss_pelio2d_Pelio2dHandlerExt_changeRect(JNIEnv*, jclass, jint height)
{
    pelio2d::guarded("changeRect", [&] { pelio2d::Keyboard::setHeight(height, 0); });
}

JNIEXPORT void JNICALL Java_com_brightmoss_pelio2d_Pelio2dHandlerExt_callbackJS(JNIEnv*, jclass, jstring address,
                                                                                jlong webView)
{
    pelio2d::logTagged(pelio2d::LogPriority::Debug, "API JNI", "JNIEXPORT_callbackJS:%ld", long(webView));
    // The text is converted inside the guard too, so an exception from the conversion doesn't
    // reach Java either.
    pelio2d::guarded("callbackJS", [&] { zu::PageMessages::deliver(webView, pelio2d::Java::toText(address)); });
}

JNIEXPORT void JNICALL Java_com_brightmoss_util_VolumeChecker_volumeCallback(JNIEnv*, jclass, jboolean muted)
{
    // `jboolean` is an unsigned char. The comparison makes it a `bool`, which `answer` needs
    // because it deduces `Values` from the method and from the arguments, and both must agree.
    answer("volumeCallback", &zu::NativeManager::callHWCallback, muted != 0);
}

} // extern "C"
