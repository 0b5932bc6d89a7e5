/*
 * Plays a small generated skeleton inside a page and checks where its square is, what is drawn and
 * which listeners are called. The page's script offers short helpers; a test sends it an
 * expression as an event, and the helpers answer through the log with marked lines. Time passes
 * only by the seconds given to the page's update, so positions can be compared exactly. Reading
 * the answers also checks that nothing failed and empties the log, so a test that expects warnings
 * has to read and clear them first.
 */
#include "PageFixture.h"

#include "skeleton/Puppet.h"

#include <gmock/gmock.h>

namespace {

/// A skeleton in a box of 200 x 100 around (200, 150), and scripts that say what they hear.
class PageSkeleton : public PageFixture {
protected:
    // Only what the page itself says should count, not the setup before it.
    PageSkeleton() { log.clear(); }

    void load(const std::string& attributes, const std::string& children = "")
    {
        // Answers begin with a tilde, by which heard() tells them from other lines. put() sets its
        // values in alphabetical order, so playing=1, repeat=1 sets playing first. The code is
        // given to eval, which takes expressions only: tests join calls with commas and use
        // setattr in place of an assignment.
        page = open(R"(<style>spine { position: absolute; left: 100px; top: 100px; }</style><script>
import kavo
def say(text): kavo.log('%s', '~' + str(text))
def it(name='it'): return document.GetElementById(name)
def put(name, **values):
    for key in sorted(values): it(name).SetAttribute(key, str(values[key]))
def where(): say('%.0f %.0f' % tuple(it().GetRectangle('Square')[:2]))
document.AddEventListener('run', lambda: eval(event.parameters['code']))
</script>)",
                    "<spine id='it' width='200' height='100' src='" + source + "' " + attributes + ">" + children +
                        "</spine>");
        // No time passes here, so an animation that plays from the start is still at its beginning
        // when load() returns.
        page->update(0);
    }
    void run(const std::string& code)
    {
        Folio::Core::Dictionary parameters;
        parameters.Set("code", Folio::Core::String(code.c_str()));
        // The event is sent from within the page's own update, and the update that follows with
        // zero seconds makes it happen at once without moving an animation.
        page->scheduleCallback([this, parameters] { documentOf(page)->DispatchEvent("run", parameters); });
        page->update(0);
    }
    std::string heard()
    {
        // Clearing the log at the end makes each call return only what was said since the last
        // one.
        EXPECT_EQ(log.failures(), std::vector<std::string>());
        std::string all;
        for (const std::string& line : log.lines())
            if (line.rfind('~', 0) == 0)
                all += (all.empty() ? "" : "; ") + line.substr(1);
        log.clear();
        return all;
    }
    /// What was heard, and then where the square's top left corner is; at rest "90 40".
    std::string after(float seconds)
    {
        page->update(seconds);
        run("where()");
        return heard();
    }

    const std::string source = puppet::write(BOOK_TEST_OUTPUT "/" + support::testName());
    RML* page = nullptr;
};

TEST_F(PageSkeleton, IsDrawnTurnedWithItsElementAndCutAtItsBox)
{
    load("animation='up' playing='1'", "<spinetrack id='track' animation='fade'/>");
    host.frames(2);
    // The box covers x from 100 to 300, so 290 is inside and 310 is cut off.
    EXPECT_EQ(colourAt(page, 192, 110), "ff0000");
    EXPECT_EQ(colourAt(page, 290, 150), "00ff00");
    EXPECT_EQ(colourAt(page, 310, 150), "000000");
    // The drawing must come back after the context is lost, with everything it had loaded there.
    host.loseContext();
    run("setattr(it().style, 'transform', 'rotate(180deg)')");
    host.frames(2);
    // Half a turn around the box's centre (200, 150) takes (192, 110) to (208, 190) and (290, 150)
    // to (110, 150).
    EXPECT_EQ(colourAt(page, 208, 190), "ff0000");
    EXPECT_EQ(colourAt(page, 110, 150), "00ff00");

    run("put('track', playing=1)");
    page->update(0.6f);
    host.frames(1);
    EXPECT_EQ(colourAt(page, 208, 190), "000000") << "not shown";
    EXPECT_EQ(colourAt(page, 110, 150), "000000") << "transparent";
}

TEST_F(PageSkeleton, PausesResumesRestartsAndEnds)
{
    load("animation='right' playing='1' onend='say(self.GetAttribute(\"playing\"))'");
    // The square moves 100 to the right in a second, so a quarter of a second takes it from 90 to
    // 115.
    EXPECT_EQ(after(0.25), "115 40");
    run("put('it', playing=0)");
    EXPECT_EQ(after(5), "115 40");
    run("put('it', playing=1)");
    EXPECT_EQ(after(0.25), "140 40");
    // A paused animation goes on in the direction it had: 140 becomes 165 although reverse is set
    // now.
    run("put('it', playing=0), put('it', reverse=1), put('it', playing=1)");
    EXPECT_EQ(after(0.25), "165 40");
    // The attribute is already 0 when the listener runs, and the square is back at rest.
    EXPECT_EQ(after(1), "0; 90 40");
    EXPECT_EQ(after(1), "90 40");
    run("put('it', playing=1, repeat=1)");
    // A new start does obey reverse. After two full rounds, a quarter of a second backwards from
    // 190 gives 165.
    EXPECT_EQ(after(2.25), "165 40");
}

TEST_F(PageSkeleton, InterposesOneAnimationAtATime)
{
    load("animation='right' repeat='1' mix='a:b:x,right:up:0.5'");
    // An animation interposed before playing starts is not shown, and the unknown name makes the
    // one failure. The unusable first entry of the mix adds none.
    run("put('it', interpose='up'), put('it', playing=1), put('it', interpose='unknown')");
    EXPECT_EQ(log.failures().size(), 1u);
    log.clear();
    EXPECT_EQ(after(0.25), "115 40");
    run("put('it', interpose='up'), put('it', interpose='curves'), say(repr(it().GetAttribute('interpose')))");
    // Half of the 0.5 seconds of mixing has passed. The square's own animation is at (140, 40) by
    // then and the interposed one at (90, 0), which gives (115, 20). The second request was
    // dropped and its attribute emptied.
    EXPECT_EQ(after(0.25), "''; 115 20") << "half way from the moving square";
    page->update(0.75);
    // Its own animation starts from the beginning after the other has ended; had it run on unseen,
    // it would be at 140.
    EXPECT_EQ(after(0.25), "115 40") << "its own again";
    run("put('it', interpose='curves'), put('it', animation='right'), put('it', interpose='up')");
    EXPECT_EQ(after(0.5), "90 0") << "one that was cut short blocks nothing";
}

// The log is where the author of a page finds them.
TEST_F(PageSkeleton, WarnsOnceOfEachMistake)
{
    load("animation='rihgt' playing='1'", "<spinetrack id='track' animation='up' playing='1'/>");
    host.frames(2);
    // The second round repeats each mistake and must add no line to the log.
    for (int frame = 0; frame < 2; ++frame)
        run("put('it', interpose='jmup'), put('it', animation='right'), put('track', animation='donw')");
    const std::string source = page->getDocument()->GetSourceURL().CString();
    EXPECT_THAT(log.failures(), testing::ElementsAre(source + ": Element 'spine#it': unknown animation rihgt",
                                                     source + ": Element 'spine#it': unknown animation jmup",
                                                     source + ": Element 'spinetrack#track': unknown animation donw"));
    log.clear();
    // The element was told to play under the wrong name, and the right name is enough to start it.
    EXPECT_EQ(after(0.25), "115 40");
}

// Their elements turn this into a warning.
TEST_F(PageSkeleton, RefusesUnknownCommandsAsAnimationsDo)
{
    load("");
    Folio::Core::RenderInterface& renderer = *Folio::Core::GetRenderInterface();
    const CurrentNode current(page);
    void* skeleton = renderer.CreateSpineRenderer(source.c_str());
    EXPECT_THROW(renderer.SpineCommand(skeleton, "blink", nullptr), std::invalid_argument);
    renderer.DestroySpineRenderer(skeleton);

    Folio::Core::TextureHandle film;
    Folio::Core::Vector2i size;
    ASSERT_TRUE(renderer.DudTexture(film, size, "proof.dud"));
    EXPECT_THROW(renderer.DudCommand(film, "blink", nullptr), std::invalid_argument);
    renderer.ReleaseTexture(film);
}

TEST_F(PageSkeleton, WarnsWhenNothingGivesItASize)
{
    const struct {
        const char* size;
        // Becomes the expected number of warnings, 1 or 0, and three frames show that it isn't
        // repeated. A width attribute alone is too little, while a height of zero in the style
        // counts as a size.
        bool warns;
    } cases[] = {{"", true}, {"width='10'", true}, {"style='width: 10px; height: 0px;'", false}};
    for (const auto& [size, warns] : cases) {
        show("spine { position: absolute; }", "<spine src='" + source + "' " + size + "/>");
        host.frames(3);
        EXPECT_EQ(log.failures().size(), size_t(warns)) << size;
        log.clear();
    }
}

TEST_F(PageSkeleton, ReportsEveryAttachmentUnderATap)
{
    std::string listeners;
    // The type is "click_square" or the like, and cutting six characters leaves the part's name.
    for (const char* part : {"square", "slot_hand", "bone_arm", "diamond", "flag"})
        listeners += std::string(" onclick_") + part + "='say(event.type[6:])'";
    load(listeners);
    // Measured from the page's top left corner. The diamond's corners are at (200, 105), (220,
    // 125), (200, 145) and (180, 125), so (170, 125) is beside it and (210, 115) lies exactly on
    // its upper right edge.
    const struct {
        int x, y;
        const char* events;
    } taps[] = {{200, 142, "square; slot_hand; bone_arm; diamond"},
                {200, 125, "diamond"}, // level with two corners
                {170, 125, ""},
                {210, 115, "diamond"}, // on an edge
                {250, 140, "flag"},
                {250, 160, ""}}; // drawn, but outside the hull
    for (const auto& tap : taps) {
        // A click is measured from the bottom, so 142 from the top becomes 158.
        page->simulateClick(tap.x, 300 - tap.y);
        EXPECT_EQ(heard(), tap.events) << tap.x << " " << tap.y;
    }
    run("say([it().GetRectangle(name) for name in ('diamond', 'flag', 'square')])");
    EXPECT_EQ(heard(), "[[80.0, 5.0, 40.0, 40.0], None, None]");
}

TEST_F(PageSkeleton, SurvivesListenersThatRemoveThings)
{
    // Each code runs inside the first track's end listener. Setting the source again or emptying
    // it drops the skeleton whose second end was still to be told; removing the page doesn't.
    const struct {
        const char *code, *heard;
    } cases[] = {{"None", "first; second"},
                 {"put(\"it\", src=it().GetAttribute(\"src\"))", "first"},
                 {"put(\"it\", src=\"\")", "first"},
                 {"node.removeFromParent()", "first; second"}};
    for (const auto& [code, expected] : cases) {
        load("", std::string("<spinetrack animation='up' playing='1' onend='say(\"first\"), ") + code +
                     "'/><spinetrack animation='right' playing='1' onend='say(\"second\")'/>");
        // Pooled references would keep the page alive, and its removal in a listener would then
        // prove nothing.
        pelio2d::Object::emptyPool();
        page->update(2);
        EXPECT_EQ(heard(), expected) << code;
    }

    load("onclick_square='put(\"it\", src=\"\")' onclick_diamond='say(\"late\")' onend='say(\"late\")'",
         "<spinetrack id='track' animation='turn' playing='1'/>");
    // "late" would show that a listener was called after its track or its skeleton had gone.
    run("it().RemoveChild(it('track'))");
    page->update(0);
    page->update(2);
    page->simulateClick(192, 150);
    host.frames(1);
    EXPECT_EQ(heard(), "");
}

TEST_F(PageSkeleton, TracksWaitForASkeletonAndFindANewOne)
{
    load("", "<spinetrack id='track' onend='say(\"end\")'/>");
    // All in one run: the track is told to play while there is no skeleton, and must start once
    // the source is back.
    run("put('it', src=''), put('track', animation='right', playing=1), put('it', src='" + source + "')");
    EXPECT_EQ(after(1), "end; 190 40");
    // Setting the same source makes a new skeleton at rest, so x is 90 again and not the 190 where
    // the track had left it.
    run("put('it', src='" + source + "'), put('track', animation='up', playing=1)");
    EXPECT_EQ(after(1), "end; 90 0");
}

} // namespace
