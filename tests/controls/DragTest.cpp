/*
 * Tests what happens between pressing a draggable element and letting it go: the copy drawn under
 * the finger, presses on pieces that handlers move or remove, and handles that drag another
 * element along. A SmallPage holds the style, body and script of a case; Drags::Open builds a
 * document from it, Middle gives the point to grab and Draw answers the quads of one frame. The
 * copy is drawn after the page, so its quads stand last in that list.
 */
#include "controls/ControlsPage.h"
#include "document/values/StreamMemory.h"

namespace Folio::Core {
namespace {

/// Has one picture, beside the page.
class Shelf : public DrawnFrame {
public:
    ~Shelf() noexcept override {}

    // Succeeds only for the path resolved against the document's URL book/page.rml; a plain
    // "lantern.png" is refused.
    bool LoadTexture(TextureHandle& handle, Vector2i& dimensions, const String& source) override
    {
        handle = 2;
        dimensions = {64, 32};
        return source == "book/lantern.png";
    }
};

using testing::ElementsAre;

// `style` goes after the default rules, `body` inside an element with the id "page", and `script`
// runs once page, find and it are defined.
struct SmallPage {
    const char* name;
    const char* style;
    const char* body;
    const char* script;
};

void PrintTo(const SmallPage& page, std::ostream* stream)
{
    *stream << page.body;
}

/// The finger takes "it" and moves by 30, 20.
class Drags : public ControlsPage, public testing::WithParamInterface<SmallPage> {
protected:
    using Quads = std::vector<DrawnFrame::Quad>;

    void SetUp() override
    {
        ControlsPage::SetUp();
        context->SetRenderInterface(&shelf);
    }

    void Open(const SmallPage& page)
    {
        const std::string text =
            std::string(
                "<rml><head><style>body { display: block; width: 800px; height: 600px; font-family: Mono; "
                "font-size: 20px; color: #00ff00; } div, select, handle { display: block; } #it { width: 60px; height: "
                "40px; background-color: #ff0000; drag: clone; } ") +
            page.style + "</style></head><body id='page'>" + page.body + "</body></rml>";
        const auto stream = Adopt(new StreamMemory(text.data(), text.size()));
        stream->SetSourceURL("book/page.rml");
        ElementDocument* document = context->LoadDocument(stream);
        document->Show();
        // Gives back the reference that came with the loaded document; the context still holds it,
        // and the script picks it up there as documents[0].
        document->RemoveReference();
        NextFrame();
        Run(std::string("page = context.documents[0]\nfind = page.GetElementById\nit = find('it')\n") + page.script);
        NextFrame();
    }

    Vector2i Middle()
    {
        const Vector2f middle =
            Find("it")->GetAbsoluteOffset(Box::BORDER) + Find("it")->GetBox().GetSize(Box::BORDER) * 0.5f;
        return Vector2i(int(middle.x), int(middle.y));
    }

    Quads Draw()
    {
        shelf.quads.clear();
        NextFrame();
        return shelf.quads;
    }

    Shelf shelf;
};

std::vector<std::string> Describe(const std::vector<DrawnFrame::Quad>& quads, const Vector2f& shift)
{
    std::vector<std::string> lines;
    for (const DrawnFrame::Quad& quad : quads) {
        const Vector2f position = quad.position + shift;
        std::ostringstream line;
        // std::hex stays in force for the rest of the stream, so position and size are written
        // before it and each quad gets a new stream. A red 60x40 piece reads "0,0 60x40
        // ff/0/0/ff".
        line << position.x << "," << position.y << " " << quad.size.x << "x" << quad.size.y << " " << std::hex
             << int(quad.colour.red) << "/" << int(quad.colour.green) << "/" << int(quad.colour.blue) << "/"
             << int(quad.colour.alpha);
        lines.push_back(line.str());
    }
    return lines;
}

// The copy under the finger

using Copies = Drags;

/// Nothing else is drawn on these pages.
TEST_P(Copies, LookLikeThePieceAndLieWhereItWasGrabbed)
{
    Open(GetParam());
    const Vector2i grabbed = Middle();
    // The piece is recorded with the finger down but not yet moved: a pressed look is included,
    // and no copy exists yet.
    Down(grabbed.x, grabbed.y);
    const Quads piece = Draw();
    ASSERT_FALSE(piece.empty());

    Move(grabbed.x + 30, grabbed.y + 20);
    Quads copy = Draw();
    ASSERT_GE(copy.size(), piece.size());
    // The page's own quads come first, as many as before; what is left is the copy. The assertion
    // above keeps the erase inside the list.
    copy.erase(copy.begin(), copy.begin() + int(piece.size()));
    EXPECT_EQ(Describe(copy, {0, 0}), Describe(piece, {30, 20}));
    Up(grabbed.x + 30, grabbed.y + 20);
    EXPECT_EQ(Draw().size(), piece.size());
}

// clang-format off
const SmallPage copies[] = {
    {"PlacedFromTheRight", "#it { position: absolute; right: 90px; bottom: 50px; }", "<div id='it'/>", ""},
    {"InTheMiddle", "#tray { width: 300px; } #it { margin: 10px auto; }", "<div id='tray'><div id='it'/></div>", ""},
    {"PictureBesideThePage", "#it { position: absolute; left: 40px; width: auto; height: auto; }",
     "<img id='it' src='lantern.png'/>", ""},
    {"StyledByAScript", ".wide { padding-left: 20px; }", "<div id='it'>ab <span id='word'>cd</span></div>",
     "it.style.width = '150px'\nit.style.background_color = '#0000ff'\nfind('word').style.color = '#ff00ff'\n"
     "find('word').SetClass('wide', True)"},
    {"RuleThatNamesAnAncestor", "#tray #it { background-color: #ffff00; } #tray span { color: #000000; }",
     "<div id='tray'><div id='it'><span>ab</span></div></div>", ""},
    {"RuleThatCountsSiblings", "#it:nth-child(2) { background-color: #ffff00; }", "<div/><div id='it'/>", ""},
    {"InheritedStyle", "#tray { color: #0000ff; font-size: 30px; text-align: right; opacity: 0.5; } "
     "#it { font-size: 1.5em; width: 4rem; height: 3rem; }", "<div id='tray'><div id='it'>a</div></div>", ""},
    {"WidthInPercent", "#tray { width: 300px; } #it { width: 50%; padding: 10%; }",
     "<div id='tray'><div id='it'/></div>", ""},
    {"NoWidth", "#tray { width: 300px; } #it { width: auto; height: auto; }",
     "<div id='tray'><div id='it'>ab</div></div>", ""},
    {"InALineOfText", "#it { width: auto; height: auto; }", "<span id='it'>cd ef</span>", ""},
    {"Select", "select { width: 80px; height: 30px; } selectvalue { color: #000000; }",
     "<div id='it'><select><option value='a'>ab</option><option value='b' selected=''>cd</option></select></div>", ""},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(Pages, Copies, testing::ValuesIn(copies), [](const auto& info) { return info.param.name; });

TEST_F(Drags, AHandlerOfDragstartDimsThePieceAndNotItsCopy)
{
    // The rule .gone loses to #it, whose id selector weighs more, so the piece stays 60 wide.
    Open({"", ".gone { width: 0px; }", "<div id='it'/>",
          "def dim():\n"
          "    it.style.opacity = '0.5'\n"
          "    it.SetClass('gone', True)\n"
          "it.AddEventListener('dragstart', dim)"});
    Down(20, 20);
    Move(50, 40);
    // Half opacity turns ff into 7f in colour and alpha of the piece, while the copy, shifted by
    // 30, 20, keeps the full red.
    EXPECT_THAT(Describe(Draw(), {0, 0}), ElementsAre("0,0 60x40 7f/0/0/7f", "30,20 60x40 ff/0/0/ff"));
}

TEST_F(Drags, AHandlerOfDragstartChangesThePictureOfBoth)
{
    // Unlike an inline style set in the handler, new content reaches the copy too. The transparent
    // background leaves just the yellow child, 60x10, to be drawn for each.
    Open({"", ".light { background-color: #ffff00; }", "<div id='it' style='background-color: transparent;'/>",
          "it.AddEventListener('dragstart', lambda: setattr(it, 'inner_rml', '<div class=\"light\" "
          "style=\"height: 10px;\"/>'))"});
    Down(20, 20);
    Move(50, 40);
    EXPECT_THAT(Describe(Draw(), {0, 0}), ElementsAre("0,0 60x10 ff/ff/0/ff", "30,20 60x10 ff/ff/0/ff"));
}

TEST_F(Drags, AHandlerOfDragstartHidesThePieceAndKeepsANote)
{
    Open({"", "", "<div id='it'/>",
          "def hide():\n"
          "    it.SetAttribute('taken', '1')\n"
          "    it.style.visibility = 'hidden'\n"
          "it.AddEventListener('dragstart', hide)"});
    Down(20, 20);
    Move(50, 40);
    EXPECT_THAT(Describe(Draw(), {0, 0}), ElementsAre("30,20 60x40 ff/0/0/ff"));
}

TEST_F(Drags, HandlersOfThePieceHearNothingOfItsCopy)
{
    Open({"", "",
          "<div id='it' onresize='import __main__; __main__.note(1)'>"
          "<div style='height: 10px;' onresize='import __main__; __main__.note(2)'/></div>",
          ""});
    // The first layout must have raised resize, or the empty list at the end would prove nothing.
    // Taking the notes also clears them.
    EXPECT_NE(TakeNotes(), "[]");
    Down(20, 20);
    Move(50, 40);
    Draw();
    Draw();
    EXPECT_EQ(TakeNotes(), "[]");
}

TEST_F(Drags, RulesForTheCopyAloneApply)
{
    Open({"", "#it:drag { width: 80px; margin-top: -5px; } #it:drag div { background-color: #0000ff; }",
          "<div id='it'><div style='width: 10px; height: 10px;'/></div>", ""});
    Down(20, 20);
    Move(50, 40);
    // The copy would lie at 30,20; margin-top: -5px lifts it to 30,15 and :drag widens it to 80.
    // The inner div is transparent in the piece and so adds a quad for the copy alone.
    EXPECT_THAT(Describe(Draw(), {0, 0}),
                ElementsAre("0,0 60x40 ff/0/0/ff", "30,15 80x40 ff/0/0/ff", "30,15 10x10 0/0/ff/ff"));
}

// Pieces that handlers move or remove

class Presses : public Drags {
protected:
    void Hear(const SmallPage& page)
    {
        Open(page);
        // The root element hears events even where no page lies under the finger. A dblclick is
        // noted for whichever target, the touch events just for "it".
        for (const char* event : {"dblclick", "touchmoved", "touchended"})
            On(context->GetRootElement(), event, [this](Event& heard) {
                if (heard == "dblclick" || heard.GetTargetElement()->GetId() == "it")
                    notes.push_back(heard.GetType().CString());
            });
    }

    std::vector<std::string> notes;
};

TEST_P(Presses, GoOnForAPieceThatComesToTheFront)
{
    Hear(GetParam());
    Tap(20, 20);
    NextFrame();
    Down(20, 20);
    EXPECT_TRUE(Find("it")->IsPseudoClassSet("active"));
    Move(21, 21);
    Up(21, 21);
    // The piece is put at the end of the page during its own press, and the second press must
    // still count for it: dblclick comes with Down, before the touch moves and ends. The first
    // touchended is the earlier Tap's.
    EXPECT_THAT(notes, ElementsAre("touchended", "dblclick", "touchmoved", "touchended"));
    EXPECT_FALSE(Find("it")->IsPseudoClassSet("active"));
}

// Both pieces can lie under the point 20,20: the second div is 40 high and moves up when "it"
// leaves the flow.
const char* const TWO_PIECES = "<div id='it'/><div style='height: 40px;'/>";
const SmallPage raised[] = {
    {"WhenPressed", "#it { position: absolute; left: 0; top: 0; }", TWO_PIECES,
     "it.AddEventListener('mousedown', lambda: page.AppendChild(it))"},
    {"WhenTouched", "#it { position: absolute; left: 0; top: 0; }", TWO_PIECES,
     "it.AddEventListener('touchbegan', lambda: page.AppendChild(it))"},
};
INSTANTIATE_TEST_SUITE_P(Raised, Presses, testing::ValuesIn(raised), [](const auto& info) { return info.param.name; });

class TapsBeside : public Presses {};

TEST_P(TapsBeside, MakeNoDoubleClickWithAPieceThatIsGone)
{
    Hear(GetParam());
    // The first tap removes the piece, so the second falls on its neighbour or on nothing and must
    // not pair with the first.
    Tap(20, 20);
    Tap(20, 20);
    EXPECT_THAT(notes, testing::Not(testing::Contains("dblclick")));
}

const char* const TAPPED_AWAY = "it.AddEventListener('click', lambda: page.RemoveChild(it))";
const SmallPage gone[] = {
    {"OnTheNextPiece", "", TWO_PIECES, TAPPED_AWAY},
    {"WithoutFocus", "body { focus: none; }", TWO_PIECES,
     "it.AddEventListener('mousedown', lambda: page.RemoveChild(it))"},
    {"BesideThePage", "body { width: 0px; height: 0px; }", "<div id='it'/>", TAPPED_AWAY},
};
INSTANTIATE_TEST_SUITE_P(Gone, TapsBeside, testing::ValuesIn(gone), [](const auto& info) { return info.param.name; });

TEST_F(Presses, CountForAButtonThatChangesItsPicture)
{
    // The press replaces the child under the finger, so the two taps hit different inner elements;
    // "it" around them is the same, and that is enough for a double click.
    Hear({"", "#it div { focus: none; }", "<div id='it'><div style='height: 40px;'/></div>",
          "it.AddEventListener('mousedown', lambda: setattr(it, 'inner_rml', '<div style=\"height: 40px;\"/>'))"});
    Tap(20, 20);
    NextFrame();
    Tap(20, 20);
    EXPECT_THAT(notes, testing::Contains("dblclick"));
}

// Handles

using Handles = Drags;

TEST_P(Handles, MoveTheirTargetByAsMuchAsTheFinger)
{
    Open(GetParam());
    Element* target = Find("target");
    // The second round starts from the position that the first drag has written, and the grab
    // point is read anew because the handle moves along with its target.
    for (int times = 0; times < 2; ++times) {
        const Vector2f place = target->GetAbsoluteOffset(Box::BORDER);
        const Vector2i grabbed = Middle();
        Down(grabbed.x, grabbed.y);
        Move(grabbed.x + 5, grabbed.y + 5);
        // The offset counts from the grab point: after 5,5 the move to 30,20 ends at 30,20 in all,
        // not at 35,25.
        Move(grabbed.x + 30, grabbed.y + 20);
        Up(grabbed.x + 30, grabbed.y + 20);
        NextFrame();
        EXPECT_EQ(target->GetAbsoluteOffset(Box::BORDER), place + Vector2f(30, 20));
    }
}

const char* const HANDLE = "<div id='tray'><div id='target'><handle id='it' move_target='target'/></div></div>";
const SmallPage handles[] = {
    {"Margins", "#target { position: absolute; margin: 10px 20px; }", HANDLE, ""},
    {"Relative", "#tray { padding: 30px; } #target { position: relative; left: 7px; top: 1em; }", HANDLE, ""},
    {"FromTheRight", "#target { position: absolute; right: 200px; bottom: 100px; }", HANDLE, ""},
    {"BorderAround", "#tray { position: relative; border-width: 5px; } #target { position: absolute; }", HANDLE, ""},
    {"InTheMiddle", "#target { position: absolute; width: 100px; margin: 0 auto; }", HANDLE, ""},
};
INSTANTIATE_TEST_SUITE_P(Targets, Handles, testing::ValuesIn(handles),
                         [](const auto& info) { return info.param.name; });

} // namespace
} // namespace Folio::Core
