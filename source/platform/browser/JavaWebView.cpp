/*
 * Shows one web page above whichever scene is running, steered by static calls from Java. `place`
 * creates the overlay on first use and must come before the loading calls, which do nothing
 * without it. An update registered with the director's services owns the overlay and moves it
 * along when the scene changes, while a weak reference lets the other calls find it. In return,
 * the page asks Java whether to load an address and tells it when the user wants to close.
 */
#include "platform/browser/WebView.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/scene/Scene.h"
#include "platform/java/Java.h"

/// The native half of the Java class WebPage, the desktop's stand-in for the activity's web view. Java calls it on the
/// GL thread.

using namespace pelio2d;

namespace {

constexpr auto javaClass = "com/brightmoss/util/WebPage";

bool askJava(WebView&, const std::string& address)
{
    const auto method = Java::findStatic(javaClass, "shouldLoad", "(Ljava/lang/String;)Z");
    if (!method)
        return false;
    jstring text = Java::toJava(address);
    const bool answer = method->env->CallStaticBooleanMethod(method->classId, method->methodId, text);
    // A pending exception must be cleared before further Java calls, and the answer of a call that
    // threw means nothing, so the address is then refused.
    const bool threw = Java::clearException("WebPage.shouldLoad");
    // Left alone, the reference would last until control returns to Java, which may be long after
    // this callback.
    method->env->DeleteLocalRef(text);
    return answer && !threw;
}

void requestClose()
{
    if (const auto method = Java::findStatic(javaClass, "requestClose", "()V")) {
        method->env->CallStaticVoidMethod(method->classId, method->methodId);
        Java::clearException("WebPage.requestClose");
    }
}

/// A web view on white that belongs to no scene: it moves on to whichever one is running.
class Overlay : public ColourLayer {
public:
    Overlay()
    {
        initWithColour({255, 255, 255, 255});
        setGlobalZ(nativeViewZ);
        // A web view is anchored at its centre by default, which would put its middle on the
        // corner of the layer.
        page->setAnchorPoint({0, 0});
        page->onShouldLoad(askJava);
        page->onCloseRequest(requestClose);
        addChild(page);
    }

    /// Frame pixels from the top left.
    void place(const View& view, const Rect& area)
    {
        // Frame pixels count downwards, so the largest y is the lower left corner, where the layer
        // has its origin. At a scale of 2, an area of 800 by 600 pixels becomes 400 by 300 units.
        setPosition(view.toWorld(view.toViewLocation({area.getMinX(), area.getMaxY()})));
        setContentSize(area.size / view.scaleX());
        page->setContentSize(getContentSize());
    }

    void followRunningScene()
    {
        Scene* scene = Director::shared().runningScene();
        if (!scene || scene == getParent())
            return;
        // The caller must hold a reference, or leaving the old scene could destroy the overlay
        // before it joins the new one.
        removeFromParent();
        scene->addChild(this);
    }

    const Ref<WebView> page = WebView::create();
};

/// The director's services own the overlay, so it goes when the book ends.
WeakRef<Overlay>& overlay()
{
    // The address of this object also serves as the key of the update, so it has to stay the same
    // for `destroy` to find it.
    static auto& instance = *new WeakRef<Overlay>;
    return instance;
}

template <class Operation>
void withPage(Operation operation, jstring text)
{
    if (const Ref<Overlay> shown = overlay().lock())
        (shown->page->*operation)(Java::toText(text));
}

} // namespace

extern "C" {

JNIEXPORT void JNICALL Java_com_brightmoss_util_WebPage_place(JNIEnv*, jclass, jint x, jint y, jint width, jint height)
{
    const Director& director = Director::shared();
    if (!director.view())
        return;
    Ref<Overlay> shown = overlay().lock();
    if (!shown) {
        overlay() = shown = Ref<Overlay>::adopt(new Overlay);
        // The captured reference is what keeps the overlay alive between scenes.
        director.services().addUpdate(&overlay(), [shown](float) { shown->followRunningScene(); });
    }
    shown->place(*director.view(), Rect(x, y, width, height));
    shown->followRunningScene();
}

JNIEXPORT void JNICALL Java_com_brightmoss_util_WebPage_loadUrl(JNIEnv*, jclass, jstring address)
{
    withPage(&WebView::loadUrl, address);
}

JNIEXPORT void JNICALL Java_com_brightmoss_util_WebPage_loadFile(JNIEnv*, jclass, jstring name)
{
    withPage(&WebView::loadFile, name);
}

JNIEXPORT void JNICALL Java_com_brightmoss_util_WebPage_evaluate(JNIEnv*, jclass, jstring script)
{
    withPage(&WebView::evaluate, script);
}

JNIEXPORT void JNICALL Java_com_brightmoss_util_WebPage_destroy(JNIEnv*, jclass)
{
    // This gives up the owning reference. The scene may still hold the overlay, so the page is
    // closed explicitly, and the weak reference is emptied first so that the next `place` starts
    // afresh.
    Director::shared().services().removeUpdate(&overlay());
    if (const Ref<Overlay> shown = std::exchange(overlay(), {}).lock()) {
        shown->page->close();
        shown->removeFromParent();
    }
}

} // extern "C"
