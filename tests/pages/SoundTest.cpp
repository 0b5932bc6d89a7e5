/*
 * Plays a short noise from pages and checks who is told when it ends. Playing is started by an
 * attribute or by a script, and the end arrives in some later frame, so tests run frames until it
 * is heard or long enough to show that it isn't. In between they take away the page or the
 * element, because the end may then find its receiver gone.
 */
#include "PageFixture.h"

#include "audio/Sounds.h"
#include "core/Shared.h"
#include "document/elements/EventListener.h"
#include "document/elements/Factory.h"
#include "scripting/GILGuard.h"
#include "sound/SoundModule.h"
#include "support/Waiting.h"

namespace {

class PageSounds : public PageFixture {
protected:
    class Counter : public Folio::Core::EventListener {
    public:
        void ProcessEvent(Folio::Core::Event&) override { ++count; }
        int count = 0;
    };

    PageSounds()
    {
        // The comma makes a value of the call, so the static installs the module once in a
        // process.
        static const bool isInstalled = (zu::installSound(), true);
        EXPECT_TRUE(isInstalled);
        zu::Shared::setAudioType(3);
        sounds::write(BOOK_TEST_OUTPUT "/owl.wav", sounds::noise(0.2));
    }
};

TEST_F(PageSounds, TellTheirPageWhenTheyEnd)
{
    RML* page = show("", "<sound id='owl' src='owl.wav'/>");
    Folio::Core::Element* owl = find(page, "owl");
    Counter ends;
    owl->AddEventListener("end", &ends);
    for (int round = 1; round <= 2; ++round) {
        owl->SetAttribute("playing", 1);
        // The end is never told from within the call that starts the sound.
        EXPECT_EQ(ends.count, round - 1);
        EXPECT_TRUE(support::runFramesUntil(host, [&] { return ends.count >= round; }));
        EXPECT_EQ(ends.count, round);
        // The default is 1, so a missing attribute would fail as well.
        EXPECT_EQ(owl->GetAttribute<int>("playing", 1), 0);
    }
    // A page that has gone hears nothing more.
    owl->SetAttribute("playing", 1);
    scene->removeAllChildren();
    host.frames(20);
    EXPECT_EQ(ends.count, 2);
}

TEST_F(PageSounds, StopWhenTheyAreRemovedThoughSomebodyHoldsThem)
{
    RML* page = show("", "<div id='box'><sound id='owl' src='owl.wav' playing='1'/></div>");
    const GILGuard guard;
    Counter ends;
    // Declared last, so this reference is dropped before the listener goes and while the
    // interpreter's lock is still held.
    const Folio::Core::ElementReference box = find(page, "box");
    find(page, "owl")->AddEventListener("end", &ends);
    documentOf(page)->RemoveChild(*box);
    host.frames(25);
    EXPECT_EQ(ends.count, 0);
}

TEST_F(PageSounds, LetScriptsWorkOnTheirPageWhenTheyEnd)
{
    // go() is called when the effect ends, outside any event of the page, and still has to find
    // the page's `document`.
    RML* page =
        open("<script>\nimport kavo\ndef go():\n    document.GetElementById('film').SetAttribute('playing', '1')\n"
             "def call():\n    kavo.audio.playEffect('owl.wav', go)\n"
             "document.AddEventListener('startPage', call)\n</script>",
             "<dud id='film' src='proof.dud'/>");
    host.frames(2);
    page->sendEvent("startPage");
    EXPECT_TRUE(
        support::runFramesUntil(host, [&] { return find(page, "film")->GetAttribute<int>("playing", 0) == 1; }));
}

TEST_F(PageSounds, MayEndAfterThePageThatStartedThem)
{
    RML* page = show("", "");
    const GILGuard guard;
    // No page owns what a script makes between two frames.
    const Folio::Core::ElementReference owl(Folio::Core::Factory::InstanceElement(nullptr, "sound", "sound", {}));
    // The factory's own reference is given back, which leaves `owl` as the only holder.
    owl->RemoveReference();
    {
        // The page is current only while the sound is started. It is gone when the sound ends, and
        // getting through the frames is the whole test.
        const CurrentNode current(page);
        owl->SetAttribute("src", "owl.wav");
        owl->SetAttribute("playing", 1);
    }
    scene->removeAllChildren();
    host.frames(20);
}

} // namespace
