/*
 * Follows an event named ring through inner, which lies in outer, while listeners leave, the page
 * is unloaded, or the event is stolen or kept. Listeners write to calls, so each test compares one
 * list for both the set of calls and their order. Note listeners live on the stack and have to be
 * removed before their test ends, whereas Once deletes itself when it is detached.
 */
#include "ShownPage.h"

#include <gmock/gmock.h>

namespace Folio::Core {
namespace {

using ::testing::ElementsAre;

class Events : public ShownPage {
protected:
    void SetUp() override
    {
        ShownPage::SetUp();
        Show("", "<div id=\"outer\"><div id=\"inner\"/></div>");
        outer = Find("outer");
        inner = Find("inner");
    }

    /// Listens once: it detaches itself in its first event, and is gone as soon as it is told that it is detached.
    class Once : public EventListener {
    public:
        explicit Once(std::vector<std::string>& calls) : calls(calls) {}
        void ProcessEvent(Event& event) override
        {
            calls.push_back("once");
            // The next statement still uses a member, so OnDetach, which deletes this object, must
            // wait until ProcessEvent has returned.
            event.GetCurrentElement()->RemoveEventListener(event.GetType(), this);
            calls.push_back("still here");
        }
        void OnDetach(Element*) override { delete this; }

    private:
        std::vector<std::string>& calls;
    };

    class Note : public EventListener {
    public:
        Note(std::vector<std::string>& calls, std::string name) : calls(calls), name(std::move(name)) {}
        // In the expected texts the phase is 1 on the way down, 2 at the target and 3 on the way
        // up.
        void ProcessEvent(Event& event) override { calls.push_back(name + " " + std::to_string(event.GetPhase())); }

    private:
        std::vector<std::string>& calls;
        std::string name;
    };

    std::vector<std::string> calls;
    Element* outer = nullptr;
    Element* inner = nullptr;
};

TEST_F(Events, GoDownToTheirTargetAndUpAgain)
{
    Note outer_down(calls, "outer down"), outer_up(calls, "outer up");
    Note inner_down(calls, "inner down"), inner_up(calls, "inner up");
    // The last argument, true, asks for the event on its way down.
    inner->AddEventListener("ring", &inner_down, true);
    inner->AddEventListener("ring", &inner_up);
    outer->AddEventListener("ring", &outer_up);
    outer->AddEventListener("ring", &outer_down, true);

    EXPECT_TRUE(inner->DispatchEvent("ring", Dictionary()));
    // At the target the ordinary listener runs before the capturing one, although that was added
    // first.
    EXPECT_THAT(calls, ElementsAre("outer down 1", "inner up 2", "inner down 2", "outer up 3"));

    for (Element* element : {outer, inner})
        element->RemoveAllEventListeners("ring");
}

TEST_F(Events, SkipNobodyWhenAListenerLeaves)
{
    Note last(calls, "last");
    // Two listeners in a row leave during the event. A loop that merely stepped its index over the
    // shrinking list would miss a neighbour, so the second Once and last show that nobody is
    // skipped.
    inner->AddEventListener("ring", new Once(calls));
    inner->AddEventListener("ring", new Once(calls));
    inner->AddEventListener("ring", &last);

    inner->DispatchEvent("ring", Dictionary());
    EXPECT_THAT(std::exchange(calls, {}), ElementsAre("once", "still here", "once", "still here", "last 2"));
    inner->DispatchEvent("ring", Dictionary());
    EXPECT_THAT(calls, ElementsAre("last 2"));
    inner->RemoveAllEventListeners("ring");
}

TEST_F(Events, ReachTheEndWhenThePageVanishesOnTheWay)
{
    Note top(calls, "root");
    context->GetRootElement()->AddEventListener("ring", &top);
    // The update destroys what was unloaded while the event is still on its way. The event must
    // therefore hold on to its path: outer's listener is gone, and the root is still reached in
    // phase 3.
    On(inner, "ring", [&](Event&) {
        outer->RemoveChild(inner);
        context->UnloadAllDocuments();
        context->Update();
    });
    On(outer, "ring", [&](Event& event) { calls.push_back(event.GetTargetElement()->GetId().CString()); });

    inner->DispatchEvent("ring", Dictionary());
    // Listeners of an unloaded page are gone with it, those of the context are not.
    EXPECT_THAT(calls, ElementsAre("root 3"));
    EXPECT_EQ(context->GetNumDocuments(), 0);
    context->GetRootElement()->RemoveAllEventListeners("ring");
}

TEST_F(Events, StopOnlyWhereTheyMay)
{
    On(inner, "ring", [](Event& event) { event.Steal(); });
    On(outer, "ring", [&](Event&) { calls.push_back("outer"); });
    const auto note_theft = [&](Event*) { calls.push_back("stolen"); };

    // The third argument says whether the event may be stopped. The callback is told of the theft
    // either way, but with false the event goes on to outer and the call returns true.
    EXPECT_FALSE(inner->DispatchEvent("ring", Dictionary(), true, note_theft));
    EXPECT_THAT(std::exchange(calls, {}), ElementsAre("stolen"));
    EXPECT_TRUE(inner->DispatchEvent("ring", Dictionary(), false, note_theft));
    EXPECT_THAT(calls, ElementsAre("stolen", "outer"));
}

TEST_F(Events, KeepTheirElementsForAScriptThatKeepsThem)
{
    Event* kept = nullptr;
    On(inner, "ring", [&](Event& event) {
        kept = &event;
        kept->AddReference();
    });
    // The callback belongs to the dispatch, which is over once this call returns. Stealing the
    // kept event later must not call it.
    inner->DispatchEvent("ring", Dictionary(), true, [&](Event*) { calls.push_back("too late"); });
    context->UnloadAllDocuments();
    context->Update();

    // The kept event still has to hold its target, although the page is unloaded.
    EXPECT_STREQ(kept->GetTargetElement()->GetId().CString(), "inner");
    kept->Steal();
    EXPECT_TRUE(calls.empty());
    kept->RemoveReference();
}

} // namespace
} // namespace Folio::Core
