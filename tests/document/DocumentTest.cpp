/*
 * Exercises documents in a context: stacking and focus, modal pages, tabbing, cursors, scripts,
 * changes to the element tree, and the start and end of the engine. Documents::Open loads and
 * shows a page and leaves its ownership to the context, so tests work with borrowed pointers.
 * Trees opens one page in SetUp and looks up its elements anew through the context. Removal takes
 * full effect in Context's Update, which is why many tests update before they count references or
 * look at parents.
 */
#include "Host.h"
#include "ShownPage.h"

#include "document/elements/ElementInstancer.h"
#include "document/elements/Factory.h"
#include "document/elements/Plugin.h"
#include "document/style/StyleNames.h"
#include "document/text/FontDatabase.h"
#include "document/values/Stream.h"
#include "support/Fonts.h"

#include <gmock/gmock.h>

namespace Folio::Core {
namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;

class Documents : public ShownPage {
protected:
    /// A page that is shown above the others, and whose id is its name.
    ElementDocument* Open(const char* id, const char* body = "<button/>", int flags = ElementDocument::FOCUS)
    {
        // The style makes buttons part of the tab order, which the focus tests depend on.
        const std::string page =
            std::string("<rml><head><style>button { tab-index: auto; }</style></head><body id=\"") + id + "\">" + body +
            "</body></rml>";
        ElementDocument* document = context->LoadDocumentFromMemory(page.c_str());
        document->Show(flags);
        // Gives up the reference that loading handed over. The context still holds the document,
        // so the returned pointer is good only while the page stays loaded.
        document->RemoveReference();
        context->Update();
        return document;
    }

    // The default button has no id of its own, so tests search the whole address for the id of the
    // page around it.
    std::string Focused() const { return context->GetFocusElement()->GetAddress().CString(); }
};

TEST_F(Documents, GiveTheFocusBackInTheOrderInWhichTheyHadIt)
{
    ElementDocument* first = Open("first");
    ElementDocument* second = Open("second");
    ElementDocument* third = Open("third");
    EXPECT_EQ(context->GetDocument(2), third);
    // Focusing an element raises its document: first moves from the bottom to index 2, the top.
    first->GetFirstChild()->Focus();
    EXPECT_EQ(context->GetDocument(2), first);

    // The focus was last with third before it went to first, so third gets it back. Closing
    // second, which does not have the focus, changes nothing, and after third only the root is
    // left.
    first->Close();
    EXPECT_THAT(Focused(), HasSubstr("third"));
    second->Close();
    EXPECT_THAT(Focused(), HasSubstr("third"));
    third->Close();
    EXPECT_EQ(context->GetFocusElement(), context->GetRootElement());
    context->Update();
    EXPECT_EQ(context->GetNumDocuments(), 0);
}

TEST_F(Documents, LetNobodyElseHaveTheFocusWhileModal)
{
    ElementDocument* page = Open("page");
    ElementDocument* question = Open("question", "<button/>", ElementDocument::MODAL);
    // Focus reports the refusal and leaves the focus with the modal page. Closing that page lifts
    // the ban at once, without an update in between.
    EXPECT_FALSE(page->GetFirstChild()->Focus());
    EXPECT_THAT(Focused(), HasSubstr("question"));
    question->Close();
    EXPECT_TRUE(page->GetFirstChild()->Focus());
}

TEST_F(Documents, TabGoesAroundWhatCanTakeTheFocus)
{
    // Button b is disabled and c is not displayed, so both are skipped, while d is found although
    // it lies deeper. The order is therefore a, d and back to a; with shift, going back from a
    // wraps around to d.
    Open("page", "<div><button id=\"a\"/><button id=\"b\" disabled=\"\"/>"
                 "<button id=\"c\" style=\"display: none;\"/><p><button id=\"d\"/></p></div>");
    const auto press = [this](Input::KeyIdentifier key, int modifiers = 0) {
        context->ProcessKeyDown(key, modifiers);
        return std::string(context->GetFocusElement()->GetId().CString());
    };
    EXPECT_STREQ(context->GetFocusElement()->GetId().CString(), "a");
    EXPECT_EQ(press(Input::KI_TAB), "d");
    EXPECT_EQ(press(Input::KI_TAB), "a");
    EXPECT_EQ(press(Input::KI_TAB, Input::KM_SHIFT), "d");
    // Recording starts after the tabbing, so the record holds just the click that the return key
    // causes on the focused button.
    Record({"click"});
    press(Input::KI_RETURN);
    EXPECT_THAT(TakeRecord(), ElementsAre("click d"));
}

TEST_F(Documents, AreDrawnAtThePointerAsItsCursor)
{
    // The cursor's text needs a font; the check of the font handle below would fail without a
    // loaded face.
    FontDatabase::LoadFontFace(support::fonts::sans, "Sans");
    ElementDocument* cursor = context->LoadMouseCursor(BOOK_TEST_DATA "/cursor.rml");
    ASSERT_NE(cursor, nullptr);
    cursor->RemoveReference();
    cursor->Show(ElementDocument::NONE);
    context->ProcessMouseMove(30, 40, 0);
    NextFrame();
    // The quad's position equals the pointer's, so the cursor document is drawn with its origin
    // there.
    ASSERT_EQ(frame.quads.size(), 1);
    EXPECT_EQ(frame.quads[0].position, Vector2f(30, 40));
    EXPECT_NE(cursor->GetFirstChild()->GetFirstChild()->GetFontFaceHandle(), nullptr);

    EXPECT_FALSE(context->SetMouseCursor("moon"));
    expected_log = "Failed to find cursor 'moon' in context 'book', reverting to default cursor.\n";
    // Once the cursor is unloaded, nothing may be drawn in its place.
    context->UnloadMouseCursor("lantern");
    NextFrame();
    EXPECT_TRUE(frame.quads.empty());
}

/// Stands for the script layer.
class ScriptedDocument : public ElementDocument {
public:
    using ElementDocument::ElementDocument;
    void LoadScript(Stream* stream, const String& source_name) override
    {
        String script;
        stream->Read(script, stream->Length());
        scripts.push_back(std::string(source_name.CString()) + ":" + script.CString());
    }
    // Static because the factory creates the documents, and because the list has to outlive them.
    static std::vector<std::string> scripts;
};
std::vector<std::string> ScriptedDocument::scripts;

TEST_F(Documents, RunTheirScriptsAsTheyAreWritten)
{
    // A page's document is created for its body tag, so this registration makes the loaded page a
    // ScriptedDocument. The registration holds its own reference, and the one from new is dropped.
    Factory::RegisterElementInstancer("body", new ElementInstancerGeneric<ScriptedDocument>)->RemoveReference();
    // The first script must arrive unparsed, including the less-than sign and the closing b tag in
    // its string. The missing file leads to a message instead of a call, and the empty script,
    // closed with a space in its tag, leads to no call either. An inline script has an empty
    // source name, hence the leading colon.
    const char* page = "<rml><head><script>if a < b and c > d: print '</b>'</script><script src=\"missing.py\"/>"
                       "<script></script ></head><body/></rml>";
    context->LoadDocumentFromMemory(page)->RemoveReference();
    EXPECT_THAT(std::exchange(ScriptedDocument::scripts, {}), ElementsAre(":if a < b and c > d: print '</b>'"));
    expected_log = "Unable to open file missing.py.\n";
}

/// Looks at its style in every frame, as controls do.
struct Watcher : Element {
    using Element::Element;
    // Reads the property during the update itself, so an outdated style would show in width.
    void OnUpdate() override { width = GetProperty<int>(WIDTH); }
    int width = 0;
};

TEST_F(Documents, UpdateElementsThatKnowTheirNewStyle)
{
    Factory::RegisterElementInstancer("lamp", new ElementInstancerGeneric<Watcher>)->RemoveReference();
    Show("lamp { width: 1px; } .lit lamp { width: 2px; }", "<div id=\"room\"><lamp id=\"lamp\"/></div>");
    // The class changes on the parent, yet it alters which rule applies to the lamp. One update
    // has to settle that before OnUpdate runs, giving 2 and not 1.
    Find("room")->SetClass("lit", true);
    context->Update();
    EXPECT_EQ(static_cast<Watcher*>(Find("lamp"))->width, 2);
}

class Trees : public Documents {
protected:
    void SetUp() override
    {
        Documents::SetUp();
        Open("page", "<div id=\"a\"><div id=\"b\"/></div><div id=\"c\"/>");
    }
    Element* Get(const char* id) { return context->GetDocument(0)->GetElementById(id); }
    std::string Markup() { return context->GetDocument(0)->GetInnerRML().CString(); }
};

TEST_F(Trees, NeverCloseToARing)
{
    const std::string markup = Markup();
    // Tries three ways to make a ring: a parent put into its child, an element inserted into
    // itself, and the page put into its own descendant. Each is to be refused with the tree left
    // as it was.
    Get("b")->AppendChild(Get("a"));
    Get("b")->InsertBefore(Get("b"), nullptr);
    Get("c")->ReplaceChild(Get("page"), nullptr);
    EXPECT_EQ(Markup(), markup);
    EXPECT_THAT(std::exchange(host.log, ""), HasSubstr("can't be put into itself"));
}

TEST_F(Trees, KeepARemovedChildUntilTheNextUpdate)
{
    Element* a = Get("a");
    Element* b = Get("b");
    a->RemoveChild(b);
    // A removed child still names its old parent until the update, so putting it back or elsewhere
    // before then has to cancel the removal.
    EXPECT_EQ(b->GetParentNode(), a);
    a->AppendChild(b);
    Get("c")->AppendChild(b);
    context->Update();
    // Exactly one reference remains, that of c. More would mean that a still holds b, fewer that b
    // was released once too often.
    EXPECT_EQ(b->GetReferenceCount(), 1);
    EXPECT_EQ(Markup(), "<div id=\"a\" /><div id=\"c\"><div id=\"b\" /></div>");

    // Kept by a script, it must not find the page that is gone.
    const ElementReference kept(b);
    context->UnloadAllDocuments();
    context->Update();
    EXPECT_EQ(kept->GetOwnerDocument(), nullptr);
}

TEST_F(Trees, LetGoOfElementsThatRemovedEachOther)
{
    const auto swap_and_remove = [this] {
        Element* page = context->GetDocument(0);
        // First b moves out of a, then a moves into b, and then b leaves the page. Within one
        // frame each has been the parent of the other, so references kept for pending removals
        // could form a ring that frees neither.
        page->SetInnerRML("<div id=\"a\"><div id=\"b\"/></div>");
        Element* b = Get("b");
        page->AppendChild(b);
        b->AppendChild(Get("a"));
        page->RemoveChild(b);
    };
    const auto count_objects = [&] {
        swap_and_remove();
        context->Update();
        // The report goes into the log. Two equal rounds must give the same report, since objects
        // left over from the second would change it.
        ReferenceCountable::DumpLeakReport();
        return std::exchange(host.log, "");
    };
    const std::string count = count_objects();
    EXPECT_EQ(count_objects(), count);

    // The context may also go without another update. What it left would be told at the end.
    swap_and_remove();
}

TEST_F(Trees, TellLateChildrenWhatTheyInherit)
{
    ElementDocument* page = context->GetDocument(0);
    page->SetProperty("color", "#010203");
    // While the page is locked, one element comes and goes and another is added with a child.
    // Neither may miss the update after unlocking.
    page->LockDirty();
    Element* early = page->CreateElement("p");
    Get("a")->AppendChild(early);
    Get("a")->RemoveChild(early);
    context->Update();
    EXPECT_EQ(early->GetParentNode(), nullptr);
    // CreateElement gave the test a reference of its own, which has to be released separately from
    // the one held by the tree.
    early->RemoveReference();
    Get("a")->AppendRML("<p id=\"late\" style=\"z-index: 1;\"><i/></p>");
    page->UnlockDirty();
    context->Update();
    // The colour is set on the page and read two levels below the point of insertion: the i inside
    // late inherits 3, the blue part of #010203.
    EXPECT_EQ(Get("late")->GetFirstChild()->GetProperty<Colourb>(COLOR).blue, 3);
    EXPECT_EQ(Get("late")->GetZIndex(), 1);
}

TEST_F(Trees, CopyTheirLook)
{
    Get("a")->SetAttribute("title", "a \"lamp\"");
    // The clone includes id and children, so the page now has two elements called a. The test
    // therefore reads the markup of c instead of looking the copy up.
    Element* copy = Get("a")->Clone();
    String markup;
    Get("c")->AppendChild(copy);
    copy->RemoveReference();
    // A value that contains double quotes is written in single quotes, so that the markup can be
    // read again.
    EXPECT_EQ(Get("c")->GetInnerRML(), "<div id=\"a\" title='a \"lamp\"'><div id=\"b\" /></div>");
}

TEST(Engine, StartsOnceAndOnlyWithAHost)
{
    struct Counter : Plugin {
        // Asks for the basic events, among them start and shutdown.
        int GetEventClasses() override { return EVT_BASIC; }
        void OnInitialise() override { ++starts; }
        void OnShutdown() override { ++ends; }
        int starts = 0;
        int ends = 0;
    } counter;
    RegisterPlugin(&counter);
    // Without a host the engine refuses to start, and a context cannot be created before the
    // start.
    EXPECT_FALSE(Initialise());
    EXPECT_EQ(CreateContext("too early", Vector2i(1, 1)), nullptr);

    LogKeeper host;
    EXPECT_TRUE(Initialise());
    // Repeating the call succeeds without telling the plugins again. Starts are not counted
    // either: one Shutdown ends the engine after two calls.
    EXPECT_TRUE(Initialise());
    EXPECT_EQ(counter.starts, 1);
    // The attempt made too early must not have left a context behind.
    EXPECT_EQ(GetContext(0), nullptr);
    Shutdown();
    EXPECT_EQ(counter.ends, 1);
}

} // namespace
} // namespace Folio::Core
