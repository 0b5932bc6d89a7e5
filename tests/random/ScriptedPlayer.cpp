/*
 * Plays a page as a file in a scene of the platform engine, with its statements carried out by
 * Python. play() writes the markup, puts the functions of Turns into __main__ for the scripts, and
 * then sends a gesture, schedules the statements and runs a frame for each step. A page that has
 * gone or grown too large is opened again from the same file. In the end the page is removed, its
 * handlers are tried once more without it, and the script objects held are compared with the
 * number from before.
 */
#include "random/Player.h"

#include "audio/Sounds.h"
#include "core/Shared.h"
#include "desktop/HeadlessHost.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/text/FontDatabase.h"
#include "pages/FolioGlue.h"
#include "pages/RML.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/AssertionObserver.h"
#include "platform/package/Files.h"
#include "platform/package/Package.h"
#include "screens/book/scripts/KavoModule.h"
#include "scripting/GILGuard.h"
#include "scripting/HeldObject.h"
#include "sound/SoundModule.h"
#include "support/Fonts.h"

#include <boost/mpl/vector.hpp>
#include <boost/python/import.hpp>
#include <boost/python/make_function.hpp>
#include <boost/python/object.hpp>

#include <fstream>

namespace random_pages {

namespace python = boost::python;
using pelio2d::TouchPhase;
using tessel::python::HeldObject;

namespace {

/// The book's own, with the time of the frames: a page must not know how fast the machine is.
class FrameClock : public FolioPelioSystemInterface {
public:
    Folio::Core::Time GetElapsedTime() override { return time; }
    Folio::Core::Time time = 10;
};

class ScriptedPlayer : public Player {
public:
    explicit ScriptedPlayer(const std::string& folder) : folder(folder + "/")
    {
        // Comes first, so that a failed assertion during the rest of the start ends the process
        // too.
        pelio2d::setAssertionObserver(failOnAssertion);
        pelio2d::Package::setFolder(BOOK_TEST_PACKAGE "/");
        pelio2d::Files::setSearchPaths({folder});
        director.setView(pelio2d::View::create("pages"));
        zu::installSound();
        zu::Shared::setAudioType(3);
        // The member, not the parameter: only the member ends with the slash.
        sounds::write(this->folder + "bird.wav", sounds::noise(0.1));
        FolioGlue::addScriptModule(initkavo);
        FolioGlue::instance();
        // Follows FolioGlue::instance(), so that this clock is the one in use whatever was set
        // there.
        Folio::Core::SetSystemInterface(&clock);
        Folio::Core::FontDatabase::LoadFontFace(support::fonts::sans, "Sans", Folio::Core::Font::STYLE_NORMAL,
                                                Folio::Core::Font::WEIGHT_NORMAL);
        director.replaceScene(scene);
        host.frames(1);
    }
    ~ScriptedPlayer() noexcept override
    {
        // An empty scene takes over and a frame passes before the scripts' side is ended.
        director.replaceScene(pelio2d::Scene::create());
        host.frames(1);
        FolioGlue::end();
        // Last, so that assertions during the end still count.
        pelio2d::setAssertionObserver(nullptr);
    }

    std::string play(const Page& page, Progress& progress) override
    {
        turns.emplace(progress);
        // Objects that were held before the page are not its leftovers.
        const int before = HeldObject::count();
        const std::string path = folder + "page.rml";
        // The temporary stream closes at the end of this statement, so the file is complete before
        // it is opened below.
        std::ofstream(path) << toMarkup(page);
        {
            const GILGuard guard;
            main().attr("enter") = function<bool>([this] { return turns->enter(HeldObject::count()); });
            main().attr("leave") = function<void>([this] { turns->leave(); });
            main().attr("at") = function<void, int>([this](int item) { turns->at(item); });
            // Lets a statement create a node with this same page and put it inside an element.
            main().attr("nested") = path;
        }

        // The script's run() counts the handlers first and the steps after them: with 4 handlers,
        // step 2 is number 6.
        const int handlers = int(page.handlers.size()), steps = int(page.steps.size());
        for (int i = 0; i < steps; ++i) {
            turns->startStep(i);
            // The page may have closed itself, or have become too large for quick steps.
            if (!shown() || !shown()->getDocument()->GetParentNode() || HeldObject::count() > MOST_ELEMENTS) {
                scene->removeAllChildren();
                forgetKept();
                // The old page gets a frame to go away before the new one is there.
                host.frames(1);
                open(path);
            }
            send(page.steps[i].gesture);
            // Asks for the node again, since the gesture may have removed it; the statements of
            // this step are then left out. Otherwise they run later, from the scheduled callback.
            if (RML* node = shown())
                node->scheduleCallback([number = handlers + i] { run(number); });
            host.frames(1);
            clock.time += 1 / 60.0f;
        }

        scene->removeAllChildren();
        host.frames(1);
        turns->startStep(steps);
        // Held to the end of the method, as everything below touches Python objects.
        const GILGuard guard;
        for (int i = 0; i < handlers; ++i)
            run(i);
        // These names hold the kept elements and functions that refer to this player, so they have
        // to go before the count.
        for (const char* name : {"kept", "run", "enter", "leave", "at", "nested"})
            PyObject_DelAttrString(main().ptr(), name);
        // A name that isn't there, such as "run" if no page defined it, leaves an error behind.
        PyErr_Clear();
        // Elements that were removed outside of every context wait for the next update of any.
        Folio::Core::Context* next = Folio::Core::CreateContext("next", Folio::Core::Vector2i(WIDTH, HEIGHT));
        next->Update();
        Folio::Core::ReleaseContext(next);
        // What dies may have held more.
        while (PyGC_Collect() > 0) {
        }
        // A difference in either direction is reported.
        const int left = HeldObject::count() - before;
        return left ? std::to_string(left) + " script objects are left" : "";
    }

private:
    static python::object main() { return python::import("__main__"); }

    // Boost.Python can't work out the signature of a lambda, so it is spelled out with the result
    // first: function<void, int> takes an int and returns nothing.
    template <typename Result, typename... Arguments, typename Function>
    static python::object function(Function body)
    {
        return python::make_function(body, python::default_call_policies(), boost::mpl::vector<Result, Arguments...>());
    }

    /// Nothing of the old page may get into the new one, or the two would grow for ever.
    static void forgetKept()
    {
        const GILGuard guard;
        // Empties the list in place, so that whoever else refers to it sees the change. Before the
        // first page there is no list yet.
        PyRun_SimpleString("if 'kept' in globals(): kept[:] = [None] * len(kept)");
    }

    /// A handler of the page that was opened last, whether or not it still lives.
    static void run(int number)
    {
        // An error in a statement is printed and cleared, and the play goes on. The caller must
        // hold the GIL, as none is taken here.
        try {
            main().attr("run")(number);
        } catch (const python::error_already_set&) {
            PyErr_Print();
        }
    }

    // Null if the page has been removed from the scene, which makes play() open it again.
    RML* shown() const
    {
        const auto& nodes = scene->getChildren();
        return nodes.empty() ? nullptr : dynamic_cast<RML*>(nodes.front().get());
    }

    void open(const std::string& path)
    {
        RML* node = RML::create(path, {WIDTH, HEIGHT});
        scene->addChild(node);
        // As in the book: the page stands still in the middle of its own event, and leaves when the next one is there.
        node->setReplaceSceneCallback([this, path](const std::string&, int) {
            // Keeps the node alive while its own callback runs, though removeFromParent() takes it
            // out of the scene. The new page gets the same callback through open(), so it can be
            // replaced in turn.
            const pelio2d::Ref<RML> former(shown());
            if (!former)
                return;
            former->setEnabled(false);
            open(path);
            former->removeFromParent();
        });
    }

    void send(const Gesture& gesture)
    {
        // With HEIGHT at 300, y = 10 in the page is sent as 478.
        const auto touch = [&](TouchPhase phase) {
            // From the top of the screen; the page stands at its bottom.
            director.events().touches(phase, {{gesture.finger, float(gesture.x), float(768 - HEIGHT + gesture.y)}});
        };
        switch (gesture.kind) {
        case Gesture::None:
        case Gesture::Wheel:
            break;
        case Gesture::Down:
            touch(TouchPhase::Began);
            break;
        case Gesture::Move:
            touch(TouchPhase::Moved);
            break;
        case Gesture::Up:
            touch(TouchPhase::Ended);
            break;
        case Gesture::Cancel:
            touch(TouchPhase::Cancelled);
            break;
        case Gesture::Key:
            // One erased character whatever x is; the plain player picks among six keys instead.
            pelio2d::Keyboard::erase();
            break;
        case Gesture::Text:
            pelio2d::Keyboard::type("ab");
            break;
        case Gesture::Resize:
            if (RML* node = shown())
                node->setContentSize({float(gesture.x + 100), float(gesture.y + 100)});
            break;
        case Gesture::Wait:
            // The time jumps by a second at once and then stands still during the ten frames.
            clock.time += 1;
            host.frames(10);
            break;
        case Gesture::EndEditing:
            director.events().endInput();
            break;
        }
    }

    // Ends with a slash, so that file names can be appended directly.
    const std::string folder;
    pelio2d::Director& director = pelio2d::Director::shared();
    desktop::HeadlessHost host;
    FrameClock clock;
    // One scene for the player's whole life; the pages come and go as its children.
    const pelio2d::Ref<pelio2d::Scene> scene = pelio2d::Scene::create();
    std::optional<Turns> turns;
};

} // namespace

std::unique_ptr<Player> makeScriptedPlayer(const std::string& folder)
{
    return std::make_unique<ScriptedPlayer>(folder);
}

} // namespace random_pages
