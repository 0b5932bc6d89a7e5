/*
 * Follows pages from loading to removal and checks what must hold when scripts fail, files are
 * missing or a page is replaced by its own handler. Several tests use two pages at once, to see
 * that trouble in one doesn't touch the other and that the current node is restored. Others look
 * at the end: queued callbacks, script names and elements that outlast the page, and memory.
 * Objects handed to the pool are released by a frame or by emptying the pool, so tests do one of
 * these before looking at what is left.
 */
#include "PageFixture.h"

#include "platform/engine/input/EventDispatcher.h"
#include "scripting/GILGuard.h"

#include <boost/python/dict.hpp>
#include <boost/python/exec.hpp>
#include <boost/python/extract.hpp>
#include <boost/python/object.hpp>

#include <GLES2/gl2.h>
#include <algorithm>
#include <filesystem>
#include <gmock/gmock.h>
#include <malloc.h>
#include <thread>

namespace {

namespace python = boost::python;
using testing::HasSubstr;
using testing::Not;

class Pages : public PageFixture {
protected:
    /// A name of the page's scripts, as text.
    static std::string valueOf(RML* page, const char* name)
    {
        // The guard comes first and so is released last, after the temporary Python objects of the
        // next line.
        const GILGuard guard;
        return python::extract<std::string>(python::str(python::dict(page->documentNamespace())[name]));
    }
};

TEST_F(Pages, GoOnWhenEveryHandlerFails)
{
    const auto fail = [](const std::string& event) { return " on" + event + "='wrong(\"" + event + "\")'"; };
    // The head itself raises after defining the handler, so the page must load and draw although
    // its script ended with an error.
    RML* page = open("<script>\ndef wrong(event):\n    raise ValueError('in ' + event)\nwrong('the head')\n</script>",
                     "<div id='box' style='width: 200px; height: 200px; background: #f00;'" + fail("click") +
                         fail("mousemove") + fail("touchbegan") + fail("touchended") + "/>");
    RML* other = open("<script>\nframes = 0\n</script>", "<div/>", 500);
    {
        const GILGuard guard;
        // Runs in the namespace of the page, so the counter is the one its script set to 0.
        python::exec("def step():\n    global frames\n    frames += 1\ndocument.AddEventListener('update', step)\n"
                     "def fail():\n    raise ValueError('in update')\n",
                     other->documentNamespace(), other->documentNamespace());
        python::exec("def fail():\n    raise ValueError('in update')\ndocument.AddEventListener('update', fail)\n",
                     page->documentNamespace(), page->documentNamespace());
    }
    host.frames(2);
    // The point is 50 from the left and, in a page 300 high, 50 from the top, inside the red box.
    page->simulateClick(50, 250);
    page->sendEvent("startPage");
    host.frames(2);
    for (const char* event : {"the head", "click", "mousemove", "touchbegan", "touchended", "update"})
        EXPECT_THAT(log.text(), HasSubstr(std::string("ValueError: in ") + event));
    EXPECT_EQ(colourAt(page, 100, 100), "ff0000");
    // Two frames before the click and two after it make four steps, so the failures next door cost
    // this page none.
    EXPECT_EQ(valueOf(other, "frames"), "4");
    // A handler that raised must not leave its page marked as the current one.
    EXPECT_EQ(RML::getCurrentNode(), nullptr);
}

TEST_F(Pages, AreReplacedByTheirOwnClick)
{
    const std::string next = write("", "<div style='width: 400px; height: 300px; background: #00f;'/>");
    // The handler goes on after it has replaced its own page: it rewrites its element and logs a
    // line. Both need the page and the element to stay alive until the handler returns.
    const std::string body = "<div style='width: 200px; height: 200px;' onclick='node.replaceScene(\"" + next +
                             "\", 6); self.inner_rml = \"gone\"; kavo.log(\"still here\")'/>";
    RML* page = open("<script>\nimport kavo\n</script>", body);
    // This removes the page from the scene while its click is still being handled further up the
    // stack.
    page->setReplaceSceneCallback([&](const std::string& path, int transition) {
        EXPECT_EQ(transition, 6);
        scene->removeChild(page);
        scene->addChild(RML::create(path, {400, 300}));
    });
    host.frames(1);
    pelio2d::EventDispatcher& events = director.events();
    events.touches(pelio2d::TouchPhase::Began, {{0, 50, 768 - 250}});
    events.touches(pelio2d::TouchPhase::Ended, {{0, 50, 768 - 250}});
    host.frames(1);
    EXPECT_THAT(log.text(), HasSubstr("still here"));
    EXPECT_EQ(host.colourAt(100, 100).b, 255);
}

TEST_F(Pages, EndNoEarlierThanTheirNode)
{
    // All three heights must give 384. Rounding to the nearest would turn 383.4 into 383, and
    // simply rounding up would turn 384.001 into 385, so a tiny excess is ignored and a real
    // fraction rounded up.
    for (const float height : {384.0f, 384.001f, 383.4f}) {
        RML* page = RML::create(write("", ""), {682.67f, height});
        scene->addChild(page);
        const Folio::Core::Vector2i& size = documentOf(page)->GetContext()->GetDimensions();
        EXPECT_EQ(size, Folio::Core::Vector2i(683, 384)) << "while it loads";
        host.frames(1);
        EXPECT_EQ(size, Folio::Core::Vector2i(683, 384));
    }
}

TEST_F(Pages, NeedTheirFileAndNothingElse)
{
    try {
        RML::create("rml/nowhere.rml", {400, 300});
        FAIL() << "a page without a file";
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "Can't open file rml/nowhere.rml");
    }
    // The page that failed to load may still wait in the pool, and its context would be counted
    // below.
    pelio2d::Object::emptyPool();
    EXPECT_EQ(Folio::Core::GetNumContexts(), 0);

    // The style sheet, script and font don't exist. The page must name them in the log and still
    // apply the inline style after them.
    RML* page = open("<link type='text/rcss' href='nowhere.rcss'/><script src='nowhere.py'/><style>@font-face { src: "
                     "nowhere.ttf; } #box { width: 90px; height: 90px; background: #0f0; }</style>",
                     "<div id='box'/>");
    host.frames(1);
    EXPECT_EQ(colourAt(page, 50, 50), "00ff00");
    for (const char* name : {"nowhere.rcss", "nowhere.py", "nowhere.ttf"})
        EXPECT_THAT(log.text(), HasSubstr(name));
}

TEST_F(Pages, DoNotRunTheCallbacksOfADeadPageAtTheirAddress)
{
    Folio::Core::RenderInterface& renderer = *Folio::Core::GetRenderInterface();
    RML* first = open("", "");
    // The renderer's context belongs to the current node, so it is read while the first page is
    // made current for the length of this expression.
    const auto firstContext = (CurrentNode(first), renderer.GetAppContext());
    first->removeFromParent();
    host.frames(1);
    // The new page may be given the memory of the first. A callback scheduled for the old context
    // must not run just because the addresses are equal.
    open("", "");
    renderer.ScheduleCallback(firstContext, [] { FAIL() << "the page is gone"; });
    host.frames(2);
}

TEST_F(Pages, RunWhatOthersPutOffInTheNextFrame)
{
    RML* page = open("", "<div/>");
    std::string order;
    // The callbacks are queued from another thread, and joining it makes sure that all three are
    // there before the update.
    std::thread([&] {
        page->scheduleCallback([&] {
            order += "1";
            // This one is queued while the queue is being worked off and has to wait for the next
            // update. Running it at once would let a callback that queues itself block the frame.
            page->scheduleCallback([&] { order += "4"; });
        });
        page->scheduleCallback([&] {
            order += "2";
            // The error is logged, and the third callback must still run.
            throw std::runtime_error("the second fails");
        });
        page->scheduleCallback([&] { order += "3"; });
    }).join();
    page->update(0);
    EXPECT_EQ(order, "123");
    EXPECT_THAT(log.text(), HasSubstr("Callback error: the second fails"));
    page->setEnabled(false);
    page->update(0);
    EXPECT_EQ(order, "123") << "a disabled page stands still";
    page->setEnabled(true);
    page->update(0);
    EXPECT_EQ(order, "1234");
}

TEST_F(Pages, LetGoOfTheirScriptsAndElements)
{
    RML* page = open("", "<div id='box'/>");
    const GILGuard guard;
    // Holding the dictionary keeps the namespace beyond the end of the page, so the test can see
    // that node and document were taken out of it.
    const python::dict names = python::extract<python::dict>(page->documentNamespace());
    EXPECT_FALSE(names.get("node").is_none());
    const python::object box = names["document"].attr("GetElementById")("box");
    const Folio::Core::Element* element = find(page, "box");

    // Its elements may die while another page is at work.
    RML* other = open("", "<div/>", 500);
    scene->removeChild(page);
    pelio2d::Object::emptyPool();
    EXPECT_TRUE(names.get("node").is_none());
    EXPECT_TRUE(names.get("document").is_none());
    // The script's object still holds the element, so the pointer is valid, but the element no
    // longer belongs to a document.
    EXPECT_TRUE(element->IsDetached());
    const CurrentNode current(other);
    EXPECT_EQ(RML::getCurrentNode(), other);
}

TEST_F(Pages, LeaveNothingBehind)
{
    // The script's object, its document and the listener refer to one another in a circle across
    // Python and the engine, which reference counting alone can't free.
    const std::string path = write("<script>\nclass Page(object):\n    def __init__(self, document):\n"
                                   "        self.document = document\n"
                                   "        document.AddEventListener('update', lambda: self.step())\n"
                                   "    def step(self):\n        self.box = self.document.GetElementById('box')\n"
                                   "page = Page(document)\n</script>",
                                   "<div id='box'><dud src='proof.dud' playing='1'/>A page as good as any</div>");
    RML* page = nullptr;
    // Replaces the page a number of times and returns the bytes then in use on the heap. The last
    // page stays in the scene, so the count always includes exactly one.
    const auto change = [&](int times) {
        for (int i = 0; i < times; ++i) {
            if (page)
                scene->removeChild(page);
            page = RML::create(path, {400, 300});
            scene->addChild(page);
            host.frames(2);
            // A driver that draws with the processor would keep frames waiting.
            glFinish();
            // A growing log would look like a leak.
            log.clear();
        }
        const GILGuard guard;
        // Circles that wait for the garbage collector are not leaks, so they are collected before
        // counting.
        PyGC_Collect();
        // The sum of ordinary blocks and of large ones that the allocator maps separately.
        return int64_t(mallinfo2().uordblks + mallinfo2().hblkhd);
    };
    // A driver that draws with the processor takes a buffer more now and then, but not every time.
    int64_t used = change(10), least = INT64_MAX;
    for (int round = 0; round < 4; ++round) {
        // The old figure moves to before and the new one to used, so rounds are compared with
        // their predecessor.
        const int64_t before = std::exchange(used, change(45));
        least = std::min(least, used - before);
    }
    // The limit comes to about 111 bytes a page, so even one small object lost with each page
    // would soon pass it.
    EXPECT_LT(least, 5'000) << "for 45 pages";
}

} // namespace
