/*
 * Plays a small film in pages and reads from the drawn pixels how far it has come. A test shows
 * pages with a dud element, lets the host run some frames and asks runner which film frame is
 * visible. About six host frames pass for one film frame: 35 of them bring a film from frame 0 to
 * frame 5. Other tests change or remove a film from within its own events, feed in a damaged one,
 * or take the GL context away.
 */
#include "PageFixture.h"

#include "animation/Film.h"
#include "core/AppLifeController.h"
#include "document/elements/EventListener.h"
#include "platform/engine/base/Application.h"

#include <GLES2/gl2.h>
#include <functional>
#include <memory>

namespace {

using Folio::Core::Element;
using Folio::Core::Event;

/// "proof.dud" has 12 frames, 10 a second, on a stage of 100 x 100. A square runs to the right in it.
class Animations : public PageFixture {
protected:
    class Listener : public Folio::Core::EventListener {
    public:
        explicit Listener(std::function<void()> action) : action(std::move(action)) {}
        void ProcessEvent(Event&) override { action(); }

    private:
        std::function<void()> action;
    };

    void on(Element* element, const char* event, std::function<void()> action)
    {
        // The element gets a bare pointer, so the fixture owns the listener. The vector may grow,
        // since that moves the unique_ptrs and not the listeners.
        listeners.push_back(std::make_unique<Listener>(std::move(action)));
        element->AddEventListener(event, listeners.back().get());
    }

    RML* showFilm(const std::string& attributes, float x = 0)
    {
        return show("body { background: #fff; } dud { position: absolute; left: 50px; top: 50px; width: 200px; height: "
                    "200px; }",
                    "<dud id='film' src='proof.dud' " + attributes + "/>", x);
    }

    /// How far the square has come, in frames; -1 when there is none.
    int runner(RML* page)
    {
        // The stage of 100 is shown 200 wide from 50 on, so a stage point x lies at 50 + 2x on the
        // page. For frame 4 that is stage 27 and page 104. Any colour but the white of the paper
        // counts as the square.
        for (int frame = 0; frame < 12; ++frame)
            if (colourAt(page, 50 + 2 * (7 + 5 * frame), 70) != "ffffff")
                return frame;
        return -1;
    }

private:
    std::vector<std::unique_ptr<Listener>> listeners;
};

TEST_F(Animations, EachElementPlaysItsOwn)
{
    RML* still = showFilm("");
    RML* playing = showFilm("playing='1'", 450);
    RML* part = showFilm("playing='1' start='4' end='5'", 900);
    playing->setRotation(-20);
    host.frames(1);
    EXPECT_EQ(runner(playing), 0);
    EXPECT_EQ(runner(part), 4);
    host.frames(34);
    save("films");
    EXPECT_EQ(runner(still), 0);
    EXPECT_EQ(runner(playing), 5);

    const CurrentNode current(still);
    find(still, "film")->SetAttribute("start", 7);
    host.frames(1);
    EXPECT_EQ(runner(still), 7);
}

TEST_F(Animations, StopAtTheirEndAndSaySo)
{
    RML* page = showFilm("playing='1' repeat='0' end='8'");
    int ends = 0, frames = 0;
    on(find(page, "film"), "end", [&] { ++ends; });
    on(find(page, "film"), "everyframe", [&] { ++frames; });
    host.frames(200);
    EXPECT_EQ(ends, 1);
    // Frames 0 to 8 report once each, nine in all, and the film then rests on frame 9, one past
    // its end.
    EXPECT_EQ(frames, 9);
    EXPECT_EQ(runner(page), 9);
    EXPECT_EQ(find(page, "film")->GetAttribute<int>("playing", 1), 0);
}

TEST_F(Animations, GoOnAfterARoundOnlyWhenTheyRepeat)
{
    // In 100 host frames some 16 film frames pass, which is four rounds of four. Without the
    // attribute the film plays once and goes back to 0; repeat='0' leaves it on 4, the frame
    // behind its end.
    struct Case {
        const char* attributes;
        int ends, playing, frame;
    };
    // A round of four frames, and time for four of them.
    for (const Case& expected : {Case{"", 1, 0, 0}, Case{"repeat='0'", 1, 0, 4}, Case{"repeat='1'", 4, 1, 0}}) {
        SCOPED_TRACE(expected.attributes);
        RML* page = showFilm(std::string("playing='1' end='3' ") + expected.attributes);
        int ends = 0;
        on(find(page, "film"), "end", [&] { ++ends; });
        host.frames(100);
        EXPECT_EQ(ends, expected.ends);
        EXPECT_EQ(find(page, "film")->GetAttribute<int>("playing", -1), expected.playing);
        EXPECT_EQ(runner(page), expected.frame);
    }
}

// What an animation calls may release the animation, its element and the whole page.
TEST_F(Animations, MayBeReplacedAndRemovedByTheirOwnEvents)
{
    for (const char* event : {"everyframe", "end"}) {
        RML* page = showFilm("playing='1' repeat='0' end='1'");
        Element* film = find(page, "film");
        int calls = 0;
        // Swaps the source while the film is still busy reporting. When "end" arrives the playing
        // attribute is already 0, at "everyframe" it is still 1. Stopping the film last keeps
        // calls at 1 and lets frame 6 stand.
        on(film, event, [&] {
            ++calls;
            film->SetAttribute("src", "proof.dud");
            film->SetAttribute("start", 6);
            film->GetParentNode()->UpdateLayout();
            EXPECT_EQ(film->GetAttribute<int>("playing", 1), event == std::string("end") ? 0 : 1);
            film->SetAttribute("playing", 0);
        });
        host.frames(30);
        EXPECT_EQ(calls, 1) << event;
        EXPECT_EQ(runner(page), 6) << event;

        // Joins the first listener and does not replace it, so both hear the next event: calls
        // goes to 2 and stays there, as the film and its page are gone.
        on(film, event, [&] {
            film->GetParentNode()->RemoveChild(film);
            page->removeFromParent();
        });
        const CurrentNode current(page);
        film->SetAttribute("playing", 1);
        host.frames(30);
        EXPECT_EQ(calls, 2) << event;
    }
}

TEST_F(Animations, WithADamagedFrameLeaveTheirPageWhole)
{
    using namespace DUD::film;
    Film film;
    film.add(data(0, Bytes(u16(0), u16(2), u16(10), u16(10), u16(25), u16(0))));
    film.add(data(9, Bytes(10.f, 10.f, 0.f, 0.f, 0.f, 0.f)));
    // With start='1' the film opens on the second group, whose data has only three bytes. The
    // green box that follows the film in the document must be drawn all the same.
    film.add(group<KBF::BlockMappedGroup>(4, group(0, data(5, redHalf)), group(0, data(5, Bytes(u16(5), u8(7))))));
    film.save();
    RML* page = show("dud { display: block; }", "<dud id='film' src='" + path() +
                                                    "' start='1' playing='1'/><div style='left: 50px; top: 50px; "
                                                    "width: 50px; height: 50px; background: #0f0;'/>");
    host.frames(1);
    EXPECT_EQ(colourAt(page, 75, 75), "00ff00");
    const CurrentNode current(page);
    EXPECT_NO_THROW(find(page, "film")->SetAttribute("start", "1"));
    host.frames(2);
    EXPECT_EQ(colourAt(page, 75, 75), "00ff00");
}

/// Tells the book of a lost context, as its application does.
class Life : public pelio2d::Application {
public:
    bool didLaunch() override { return true; }
    // Empty, as the test itself calls the AppLifeController for the way to the background and
    // back.
    void didEnterBackground() override {}
    void willEnterForeground() override {}
    void glLost() override { zu::AppLifeController::clearGLResource(); }
    void glRecreated() override { zu::AppLifeController::reinitGLResource(); }
};

TEST_F(Animations, SurviveTheBackgroundAndALostContext)
{
    pelio2d::Application::setMaker([](JNIEnv*) { return new Life; });
    pelio2d::Application::start(host);
    RML* page = showFilm("playing='1'");
    host.frames(35);
    zu::AppLifeController::applicationDidEnterBackground();
    const CurrentNode current(page);
    find(page, "film")->SetAttribute("start", 3);
    zu::AppLifeController::applicationWillEnterForeground();
    host.frames(1);
    EXPECT_EQ(runner(page), 3);

    zu::AppLifeController::applicationDidEnterBackground();
    host.loseContext();
    zu::AppLifeController::applicationWillEnterForeground();
    host.frames(1);
    save("after-loss");
    EXPECT_EQ(runner(page), 3);
    // Twelve host frames are two film frames, so reaching 5 shows that the film went on from 3 and
    // did not start over.
    host.frames(12);
    EXPECT_EQ(runner(page), 5);
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}

} // namespace
