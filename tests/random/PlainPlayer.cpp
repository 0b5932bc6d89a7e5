/*
 * Plays a page by calling the document engine directly, with a clock that is moved by hand and a
 * screen that draws nothing. play() goes through the steps in order: gesture, statements, an
 * "update" event, animations, then the context's update and rendering. Events that arise on the
 * way reach hear() through the page's listeners, and it runs a handler's statements with run(), as
 * play() does for those of a step. run() looks up the elements and passes a Call, through which a
 * statement reaches this player as its Stage. At the end the references are dropped and the
 * elements still known are counted.
 */
#include "random/Player.h"

#include "controls/Controls.h"
#include "controls/data/DataSource.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/EventInstancer.h"
#include "document/elements/EventListener.h"
#include "document/elements/Factory.h"
#include "document/elements/Plugin.h"
#include "document/elements/PluginRegistry.h"
#include "document/media/MediaCommands.h"
#include "document/render/RenderInterface.h"
#include "document/text/FontDatabase.h"
#include "document/values/SystemInterface.h"
#include "random/Statements.h"
#include "support/Fonts.h"

#include <array>
#include <cstdlib>
#include <map>
#include <set>

namespace random_pages {

using namespace Folio::Core;

namespace {

// The clock stands still unless play() or a Wait gesture moves it, so a page meets the same times
// in each run.
class Host : public SystemInterface {
public:
    Time GetElapsedTime() override { return time; }
    bool LogMessage(Log::Type type, const String& message) override
    {
        // An assertion ends the process unless failOnAssertion() lets it pass. Messages of other
        // types are dropped.
        if (type == Log::Assert)
            failOnAssertion(message.CString());
        return true;
    }

    // Starts at 10 like the clock of the scripted player. 60 steps without a Wait bring it to
    // about 11.
    Time time = 10;
};

/// Draws nothing, and plays animations that are one frame long.
class Screen : public RenderInterface {
public:
    void RenderGeometry(Vertex*, int, unsigned short*, int, TextureHandle, const Vector2f&) override {}
    void EnableScissorRegion(bool) override {}
    void SetScissorRegion(int, int, int, int) override {}
    // Generated textures share handle 1. Loaded ones start at 2, because lastHandle begins at 1
    // and is raised before use, so the two kinds don't mix in callbacks.
    bool GenerateTexture(TextureHandle& handle, const unsigned char*, const Vector2i&) override
    {
        handle = 1;
        return true;
    }
    // A source with "missing" in its name fails to load, which lets a page reach that case too.
    // Others get a handle of their own and a size of 60 by 40.
    bool DudTexture(TextureHandle& handle, Vector2i& dimensions, const String& source) override
    {
        if (source.Find("missing") != String::npos)
            return false;
        handle = ++lastHandle;
        dimensions = {60, 40};
        return true;
    }
    // Keeps a copy of the callback that data points to: slot 0 for the one of every frame, slot 1
    // for the one at the end. Other commands do nothing.
    int DudCommand(TextureHandle& handle, const char* command, void* data) override
    {
        const std::string name = command;
        if (name == "everyFrameCallback")
            callbacks[handle][0] = *static_cast<Callback*>(data);
        else if (name == "endCallback")
            callbacks[handle][1] = *static_cast<Callback*>(data);
        return 0;
    }
    void ReleaseTexture(TextureHandle handle) override { callbacks.erase(handle); }

    void playAnimations()
    {
        // Walks a copy, because a callback may release a texture or set new callbacks and so
        // change the map. Handles that are added meanwhile have their turn in the next frame.
        const auto present = callbacks;
        for (const auto& [handle, pair] : present) {
            for (const Callback& callback : pair) {
                // Asks the map itself, not the copy: if the first callback releases the texture,
                // its end callback must not run any more.
                if (callback && callbacks.count(handle))
                    callback();
            }
        }
    }

private:
    TextureHandle lastHandle = 1;
    std::map<TextureHandle, std::array<Callback, 2>> callbacks;
};

/// "data.top" has some rows, one of them with two rows below it.
class Rows : public Folio::Controls::DataSource {
public:
    Rows() : DataSource("data") {}
    int GetNumRows(const String& table) override { return table == "top" ? count : 2; }
    void GetRow(StringList& row, const String& table, int index, const StringList& columns) override
    {
        // Just row 1 of "top" names a child source. The rows of "data.sub" get an empty one, so
        // the nesting ends after one level.
        for (const String& column : columns)
            row.push_back(column != CHILD_SOURCE         ? "<datagridexpand/>x"
                          : table == "top" && index == 1 ? "data.sub"
                                                         : "");
    }
    void setCount(int newCount)
    {
        // The count changes before the notice goes out, so whoever asks for GetNumRows() during
        // the notice gets the new number. From 3 to 5 this announces 2 rows added at 3; from 5 to
        // 1 it announces 4 rows removed at 1.
        const int former = std::exchange(count, newCount);
        if (count > former)
            NotifyRowAdd("top", former, count - former);
        else
            NotifyRowRemove("top", count, former - count);
    }

private:
    int count = 3;
};

/// Clones are not announced, and don't count.
class LivingElements : public Plugin {
public:
    int GetEventClasses() override { return EVT_ELEMENT; }
    void OnElementCreate(Element* element) override { known.insert(element); }
    void OnElementDestroy(Element* element) override { known.erase(element); }

    // The size decides when play() loads the page again and when Turns refuses a handler, and it
    // is the result in the end. The pointers are for counting and are not followed.
    std::set<Element*> known;
};

class PlainPlayer : public Player, public Stage {
public:
    PlainPlayer()
    {
        // Both interfaces are in place before Initialise(), so the engine has them from its start.
        SetSystemInterface(&host);
        SetRenderInterface(&screen);
        Initialise();
        Folio::Controls::Initialise();
        // Registered before play() creates a context, so that the elements of the page are counted
        // from the first one.
        PluginRegistry::RegisterPlugin(&elements);
        FontDatabase::LoadFontFace(support::fonts::sans, "Sans", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL);
    }
    // Members are destroyed after this body, so host, screen, elements and rows are still there
    // while the engine shuts down.
    ~PlainPlayer() noexcept override { Shutdown(); }

    std::string play(const Page& page, Progress& progress) override
    {
        // Points into the caller's page, which must outlive the events that are heard from here
        // on.
        handlers = &page.handlers;
        turns.emplace(progress);
        // Has to be registered before the page is loaded, since the event attributes in the markup
        // get their listeners from it.
        Factory::RegisterEventListenerInstancer(Adopt(new AttributeListeners(*this)).Get());
        shown = CreateContext("random", Vector2i(WIDTH, HEIGHT));

        for (int i = 0; i < int(page.steps.size()); ++i) {
            turns->startStep(i);
            // The page may have closed itself, or have become too large for quick steps.
            if (!document || !document->GetParentNode() || elements.known.size() > MOST_ELEMENTS) {
                // Nothing of the old page may get into the new one, or the two would grow for ever.
                kept = {};
                // Our own reference has to go as well, or the old document would outlive the
                // unloading.
                document = nullptr;
                shown->UnloadAllDocuments();
                // Lets removed elements go before those of the new page are added to the count.
                shown->Update();
                // The page starts afresh but the steps don't: the loop goes on with step i, and
                // earlier gestures are not repeated.
                document = Adopt(shown->LoadDocumentFromMemory(toMarkup(page).c_str()));
                document->Show(ElementDocument::NONE);
            }
            send(page.steps[i].gesture);
            // No event is being heard here, so statements of a step that ask for Target or Self
            // find nothing and are skipped.
            run(page.steps[i].statements);
            // The document may have been closed by the statements above; the reference in document
            // keeps it alive for this call.
            document->DispatchEvent("update", Dictionary());
            screen.playAnimations();
            shown->Update();
            shown->Render();
            host.time += 1 / 60.0f;
        }

        document = nullptr;
        // shown is null before the context goes. Handlers that run during its end then find no
        // context, and run() skips statements that would need it.
        std::exchange(shown, nullptr)->RemoveReference();
        // The number after the last step marks this final part in the progress, and gives it a new
        // allowance of handlers.
        turns->startStep(int(page.steps.size()));
        // With document, shown and heard all null, only the places of kind Kept can still find an
        // element. This tries the handlers on elements that have outlived their page.
        for (const auto& statements : page.handlers)
            run(statements);
        // Must come before the last update, or the kept elements would be counted as left over.
        kept = {};
        // Elements that were removed outside of every context wait for the next update of any.
        Adopt(CreateContext("next", Vector2i(WIDTH, HEIGHT)))->Update();
        return elements.known.empty() ? "" : std::to_string(elements.known.size()) + " elements are left";
    }

    Context* context() override { return shown; }
    Event* event() override { return heard; }
    // The slot holds a reference, so the element survives its removal from the tree. Null empties
    // the slot. The slot must be from 0 to KEPT_ELEMENTS - 1.
    void keep(int slot, Element* element) override { kept[slot] = element; }
    void setRows(int count) override { rows.setCount(count); }
    // Nobody here owns the result. It has to be attached to an element, because it deletes itself
    // when it is detached.
    EventListener* newListener(int handler) override { return new Listener(*this, handler); }

private:
    /// Belongs to the element that it is attached to, as those of scripts do.
    class Listener : public EventListener {
    public:
        Listener(PlainPlayer& player, int handler) : player(player), handler(handler) {}
        // Both members are read before the handler runs, and nothing of this object is used
        // afterwards: the statements may detach the listener and so delete it.
        void ProcessEvent(Event& event) override { player.hear(event, handler); }
        void OnDetach(Element*) override { delete this; }

    private:
        PlainPlayer& player;
        const int handler;
    };

    /// Reads "run(HANDLER, event, self)".
    class AttributeListeners : public EventListenerInstancer {
    public:
        explicit AttributeListeners(PlainPlayer& player) : player(player) {}
        EventListener* InstanceEventListener(const String& value, Element*) override
        {
            // Skips the four characters of "run(", and atoi stops at the comma: "run(12, event,
            // self)" gives 12.
            return player.newListener(std::atoi(value.CString() + 4));
        }
        void Release() override { delete this; }

    private:
        PlainPlayer& player;
    };

    void hear(Event& event, int handler)
    {
        // Refused with four handlers already running inside each other, after 60 in one step, or
        // with more than 800 elements. leave() must follow only where enter() agreed.
        if (!turns->enter(elements.known.size()))
            return;
        // A statement may cause another event, whose handler comes through here as well. Putting
        // the outer one back keeps Target and Self right for the rest of the outer handler.
        Event* const outer = std::exchange(heard, &event);
        run((*handlers)[handler]);
        heard = outer;
        turns->leave();
    }

    void run(const std::vector<Statement>& statements)
    {
        for (const Statement& statement : statements) {
            const StatementKind& kind = *statement.kind;
            // All three are looked up before the statement runs, and the references hold them
            // until it is done, even if it removes them from the tree.
            const ElementReference found[] = {find(statement.places[0]), find(statement.places[1]),
                                              find(statement.places[2])};
            // A kind with two elements needs the first two places to be found; the third may be
            // null. A kind without elements needs the context instead.
            const bool isComplete = kind.elements ? std::all_of(found, found + kind.elements,
                                                                [](const auto& element) { return bool(element); })
                                                  : shown != nullptr;
            // Kinds without a function act on the scripted player's node and have no counterpart
            // here.
            if (!isComplete || !kind.run)
                continue;
            // Noted before the call, so that the progress names this statement if the process dies
            // in it.
            turns->at(statement.item);
            Call call{*this,
                      *found[0],
                      *found[1],
                      *found[2],
                      statement.number,
                      statement.name.c_str(),
                      statement.text.c_str()};
            kind.run(call);
        }
    }

    Element* find(const Place& place)
    {
        Element* const element = findItself(place);
        const std::string neighbour = place.neighbour;
        if (!element || neighbour.empty())
            return element;
        // A name other than these five leads to the owner document.
        return neighbour == "parent_node"     ? element->GetParentNode()
               : neighbour == "first_child"   ? element->GetFirstChild()
               : neighbour == "last_child"    ? element->GetLastChild()
               : neighbour == "next_sibling"  ? element->GetNextSibling()
               : neighbour == "offset_parent" ? element->GetOffsetParent()
                                              : element->GetOwnerDocument();
    }

    // Looks at the page as it is now, so the same place can give another element, or none, when
    // its statement runs again.
    Element* findItself(const Place& place)
    {
        switch (place.kind) {
        case Place::ById:
            return document ? document->GetElementById(("e" + std::to_string(place.number)).c_str()) : nullptr;
        case Place::Kept:
            return *kept[place.number];
        case Place::Target:
            return heard ? heard->GetTargetElement() : nullptr;
        case Place::Self:
            return heard ? heard->GetCurrentElement() : nullptr;
        case Place::Focused:
            return shown ? shown->GetFocusElement() : nullptr;
        case Place::Hovered:
            return shown ? shown->GetHoverElement() : nullptr;
        case Place::Below: {
            Element* element = document.Get();
            // An index wraps around the number of children: 5 among 3 children gives child 2. An
            // element without children ends the search with nothing, and an empty path gives the
            // document itself.
            for (int index : place.path)
                element = element && element->HasChildNodes() ? element->GetChild(index % element->GetNumChildren())
                                                              : nullptr;
            return element;
        }
        case Place::Document:
            return shown && shown->GetNumDocuments() ? shown->GetDocument(place.number % shown->GetNumDocuments())
                                                     : nullptr;
        }
        return nullptr;
    }

    /// The first finger plays the mouse, as it does in the book.
    void send(const Gesture& gesture)
    {
        const bool isMouse = gesture.finger == 0;
        switch (gesture.kind) {
        case Gesture::None:
            break;
        case Gesture::Down:
        case Gesture::Move:
        case Gesture::Up:
        case Gesture::Cancel:
            // The mouse moves first, so that a press or release happens at the place of the
            // gesture.
            if (isMouse)
                shown->ProcessMouseMove(gesture.x, gesture.y, 0);
            if (isMouse && gesture.kind == Gesture::Down)
                shown->ProcessMouseButtonDown(0, 0);
            // Set ahead of the release below, so that a cancelled press isn't taken for a click.
            // The next touch of another kind sets it back.
            shown->SetPreventClick(gesture.kind == Gesture::Cancel);
            if (isMouse && (gesture.kind == Gesture::Up || gesture.kind == Gesture::Cancel))
                shown->ProcessMouseButtonUp(0, 0);
            shown->ProcessTouchEvent(gesture.kind == Gesture::Down   ? "touchbegan"
                                     : gesture.kind == Gesture::Move ? "touchmoved"
                                     : gesture.kind == Gesture::Up   ? "touchended"
                                                                     : "touchcanceled",
                                     gesture.x, gesture.y, gesture.finger);
            break;
        case Gesture::Key: {
            constexpr Input::KeyIdentifier keys[] = {Input::KI_TAB,  Input::KI_RETURN, Input::KI_BACK,
                                                     Input::KI_LEFT, Input::KI_DOWN,   Input::KI_UP};
            // Wraps around the six keys: x = 8 gives KI_BACK.
            const auto key = keys[gesture.x % std::size(keys)];
            shown->ProcessKeyDown(key, 0);
            shown->ProcessKeyUp(key, 0);
            break;
        }
        case Gesture::Text:
            shown->ProcessTextInput(String("ab"));
            break;
        case Gesture::Wheel:
            shown->ProcessMouseWheel(gesture.x % 2 ? 1 : -1, 0);
            break;
        case Gesture::Resize:
            shown->SetDimensions({gesture.x + 100, gesture.y + 100});
            break;
        case Gesture::Wait:
            // The page notices the jump when it is next updated, in this same step.
            host.time += 1;
            break;
        case Gesture::EndEditing:
            if (Element* focused = shown->GetFocusElement())
                focused->Blur();
            break;
        }
    }

    Host host;
    Screen screen;
    LivingElements elements;
    Rows rows;
    const std::vector<std::vector<Statement>>* handlers = nullptr;
    // Empty until play() has the Progress that Turns refers to.
    std::optional<Turns> turns;
    Context* shown = nullptr;
    SharedReference<ElementDocument> document;
    std::array<ElementReference, KEPT_ELEMENTS> kept;
    // The innermost event being handled, or null outside of handlers.
    Event* heard = nullptr;
};

} // namespace

// The engine runs from here until the returned player is destroyed.
std::unique_ptr<Player> makePlainPlayer()
{
    return std::make_unique<PlainPlayer>();
}

} // namespace random_pages
