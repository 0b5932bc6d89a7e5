/*
 * Drives the animation, camera, node and sound elements against a host that records their requests
 * as text. A test changes an attribute or a node, the element calls into the host, and the test
 * compares the words that were added. In the other direction the tests call the callbacks the host
 * has kept, playing the part of a frame or an ending. Sound endings take one more step: they wait
 * in a list until the test runs it.
 */
#include "ShownPage.h"

#include "document/elements/Factory.h"
#include "document/media/ElementPelio.h"
#include "document/media/MediaCommands.h"
#include "document/media/MediaInterface.h"

#include <sstream>
#include <stdexcept>

namespace Folio::Core {
namespace {

using MediaCommands::DudCallback;

/// A host that writes down what media elements ask of it. Nodes are numbers here.
class MediaHost : public DrawnFrame, public MediaInterface {
public:
    // Uninstalls the host, so that no pointer to it is left behind when the fixture's member is
    // destroyed.
    ~MediaHost() noexcept override { Install(nullptr); }

    bool DudTexture(TextureHandle& handle, Vector2i& dimensions, const String& source) override
    {
        // Handle and dimensions stay untouched on failure, and nothing is recorded.
        if (source == "missing.dud")
            return false;
        record << "open " << source.CString() << "; ";
        handle = 7;
        dimensions = {400, 200};
        return true;
    }
    void GetDudBoundingBox(TextureHandle&, Vector2f& offset, Vector2f& size) override
    {
        // Half the numbers matter later: in an element of 200 by 100 this 400 by 200 picture is
        // halved, and so is its box.
        offset = {40, 20};
        size = {100, 60};
    }
    int DudCommand(TextureHandle& handle, const char* command, void* data) override
    {
        EXPECT_EQ(handle, 7u);
        const std::string name = command;
        // Thrown before anything is recorded, so a refused command leaves no trace in the record.
        if (name == unknown_command)
            throw std::invalid_argument("unknown command " + name);
        // The command decides what data points to. Callbacks are copied, so a test can call them
        // after this function has returned. Callbacks and the element size are kept without a word
        // in the record. The two numbers of "ab" are unsigned, and the cast to int makes the
        // highest value read as -1.
        if (name == "endCallback")
            on_end = *static_cast<DudCallback*>(data);
        else if (name == "everyFrameCallback")
            on_frame = *static_cast<DudCallback*>(data);
        else if (name == "ab")
            record << "ab " << int(static_cast<uint32_t*>(data)[0]) << " " << int(static_cast<uint32_t*>(data)[1])
                   << "; ";
        else if (name == "elementSize")
            element_size = *static_cast<Vector2f*>(data);
        else
            record << name << "; ";
        return 0;
    }
    void ReleaseTexture(TextureHandle) override { record << "release; "; }

    bool CameraTexture(TextureHandle& handle, Vector2i& dimensions) override
    {
        handle = 8;
        dimensions = {640, 480};
        return camera_sees;
    }
    void AttachCamera() override
    {
        // A failed attach records nothing, so a later "detach" would stand without a partner.
        if (!has_camera)
            throw std::runtime_error("no camera");
        record << "attach; ";
    }
    void DetachCamera() override { record << "detach; "; }

    void HoldNode(pelio2d::Node* node) override { record << "hold " << Number(node) << "; "; }
    void DropNode(pelio2d::Node* node) override { record << "drop " << Number(node) << "; "; }
    void EnterNode(pelio2d::Node* node) override { record << "enter " << Number(node) << "; "; }
    void LeaveNode(pelio2d::Node* node) override { record << "leave " << Number(node) << "; "; }
    Vector2f GetNodeSize(const pelio2d::Node*) override { return {30, 40}; }
    void RenderPelio(void* node, const Vector2f& position) override
    {
        record << "draw " << Number(node) << " at " << position.x << " " << position.y << "; ";
    }

    int PlaySound(const Sound& sound, std::function<void()> end) override
    {
        // A negative id says that the sound can't be played. Neither on_end nor last_sound
        // changes, so the ids of successful sounds run 1, 2, 3 without gaps.
        if (sound.source == "missing.mp3")
            return -1;
        record << "play " << sound.source.CString() << " " << sound.volume << (sound.repeated ? " repeated" : "")
               << (sound.synchronised ? " synchronised" : "") << "; ";
        // Only the callback of the latest sound is kept. A test that needs an older one must copy
        // it first.
        on_end = std::move(end);
        return ++last_sound;
    }
    void StopSound(int id) override { record << "stop " << id << "; "; }
    void PauseSound(int id) override { record << "pause " << id << "; "; }
    void ResumeSound(int id) override { record << "resume " << id << "; "; }
    void SetSoundVolume(int id, float volume) override { record << "volume " << id << " " << volume << "; "; }
    void AddSoundFilter(int id, Filter filter, double hertz) override
    {
        record << (filter == Filter::LowPass ? "low" : "high") << "-pass " << id << " " << hertz << "; ";
    }
    void RemoveSoundFilters(int id) override { record << "no filters " << id << "; "; }
    // The context carries the address of this host beside an empty owner, and ScheduleCallback
    // checks that the same address comes back.
    AppContext GetAppContext() override { return AppContext(AppContext(), this); }
    void ScheduleCallback(const AppContext& app_context, Callback callback) override
    {
        EXPECT_EQ(app_context.get(), this);
        scheduled.push_back(std::move(callback));
    }
    void RunScheduled()
    {
        // The list is emptied before the first call. A callback that schedules another one
        // therefore doesn't disturb the loop, and the new one waits for the next run.
        for (const Callback& callback : std::exchange(scheduled, {}))
            callback();
    }

    // Returns the record and empties it. Entries end in "; ", so the last two characters are cut
    // off, except from an empty record, where there is nothing to cut.
    std::string Take()
    {
        std::string taken = record.str();
        record.str("");
        return taken.substr(0, taken.size() - (taken.empty() ? 0 : 2));
    }

    std::ostringstream record;
    std::string unknown_command;
    // Animations and sounds share on_end, so the last to register wins. Calling either function
    // before an element has filled it throws std::bad_function_call.
    std::function<void()> on_frame, on_end;
    std::vector<Callback> scheduled;
    Vector2f element_size{0, 0};
    int last_sound = 0;
    bool has_camera = true, camera_sees = true;

private:
    // Nodes are never dereferenced here. Their addresses are made-up numbers and are only printed.
    static uintptr_t Number(const void* node) { return reinterpret_cast<uintptr_t>(node); }
};

class Media : public ShownPage {
protected:
    ~Media() noexcept override {}

    // The base goes first, because the lines after it already use the context.
    void SetUp() override
    {
        ShownPage::SetUp();
        SetRenderInterface(&media);
        context->SetRenderInterface(&media);
        MediaInterface::Install(&media);
    }
    void TearDown() override
    {
        // The page is torn down while the host is still installed, so elements that let go of
        // something on the way out still reach it.
        ShownPage::TearDown();
        SetRenderInterface(nullptr);
    }

    /// What the host hears when the attribute changes.
    std::string Set(const char* attribute, const char* value)
    {
        // Throws away what earlier steps have recorded, so the answer belongs to this change
        // alone.
        media.Take();
        Find("it")->SetAttribute(attribute, value);
        return media.Take();
    }

    MediaHost media;
};

TEST_F(Media, AnimationsHearTheirStateWhenTheyArriveAndEveryChangeAfterwards)
{
    Show("dud { position: absolute; left: 5px; top: 6px; width: 200px; height: 100px; }", "<dud id='it'/>");
    EXPECT_EQ(Set("start", "3"), "");
    EXPECT_EQ(Set("repeat", "0"), "");
    Set("src", "lamp.dud");
    media.quads.clear();
    NextFrame();
    // The record was emptied by Set, so the file is opened only with the frame. The attributes set
    // before that follow at once: "ab 3 -1" is start 3 without an end, and "stop" comes from the
    // missing playing attribute.
    EXPECT_EQ(media.Take(), "open lamp.dud; norepeat; ab 3 -1; stop");

    ASSERT_EQ(media.quads.size(), 1u);
    // The box starts at 40, 20 in the picture, which is drawn at half size from 5, 6. That gives
    // 25, 16, and a size of 50 by 30.
    EXPECT_EQ(media.quads[0].position, Vector2f(5 + 20, 6 + 10));
    EXPECT_EQ(media.quads[0].size, Vector2f(50, 30));
    EXPECT_EQ(media.element_size, Vector2f(200, 100));

    EXPECT_EQ(Set("playing", "1"), "play");
    EXPECT_EQ(Set("end", "9"), "ab 3 9");
    EXPECT_EQ(Set("repeat", "1"), "repeat");
    EXPECT_EQ(Set("repeat", "0"), "norepeat");

    Record({"end", "everyframe"});
    media.on_frame();
    // The end sets playing back to 0, and this change sends the "stop".
    media.on_end();
    EXPECT_EQ(media.Take(), "stop");
    EXPECT_EQ(TakeRecord(), (std::vector<std::string>{"everyframe it", "end it"}));
    EXPECT_EQ(Find("it")->GetAttribute<int>("playing", 1), 0);

    // A detached element must ignore both new attributes and an ending that arrives late.
    Find("it")->Detach();
    EXPECT_EQ(Set("playing", "1"), "");
    media.on_end();
    EXPECT_TRUE(TakeRecord().empty());
}

TEST_F(Media, AnAnimationMayReplaceItselfWhenItEnds)
{
    Show("", "<dud id='it' src='lamp.dud' playing='1'/>");
    // The source changes while the end callback is still running, so the element must get through
    // losing its animation in the middle of its own event.
    On(Find("it"), "end", [&](Event&) { Find("it")->SetAttribute("src", "fox.dud"); });
    media.Take();
    media.on_end();
    NextFrame();
    // The first "stop" belongs to the old animation. The new one hears the whole state afresh, and
    // its "stop" shows that playing stayed 0.
    EXPECT_EQ(media.Take(), "stop; release; open fox.dud; repeat; ab -1 -1; stop");
}

TEST_F(Media, ACommandThatTheHostDoesNotKnowIsReportedOnce)
{
    media.unknown_command = "play";
    Show("", "<dud id='it' src='lamp.dud'/>");
    // "play" is refused for the first and the third value, yet the log below holds one message.
    for (const char* playing : {"1", "0", "1"})
        Set("playing", playing);
    expected_log = "[document from memory]: Element 'dud#it': unknown command play\n";
}

TEST_F(Media, AMissingAnimationDrawsNothing)
{
    Show("dud { display: block; width: 200px; height: 100px; }", "<dud id='it' src='missing.dud'/>");
    // Without an opened animation there is nobody to send the command to.
    EXPECT_EQ(Set("playing", "1"), "");
    EXPECT_TRUE(media.quads.empty());
    expected_log = "Failed to get DUD texture for missing.dud\n";
}

TEST_F(Media, TheCameraIsHeldOnceAndGivenBackOnce)
{
    Show("camera { display: block; width: 200px; height: 100px; }", "<camera id='it' coords='0.25, 0, 0.75, 1'/>");
    EXPECT_TRUE(media.quads.empty());
    EXPECT_EQ(Set("active", "1"), "attach");
    // Any value but 0 means active, so going from 1 to 2 must not attach a second time.
    EXPECT_EQ(Set("active", "2"), "");
    NextFrame();
    ASSERT_EQ(media.quads.size(), 1u);
    // The coords choose half the width of the picture, but the quad still fills the element.
    EXPECT_EQ(media.quads[0].size, Vector2f(200, 100));

    EXPECT_EQ(Set("active", "0"), "detach");
    Set("active", "1");
    Find("it")->Detach();
    EXPECT_EQ(Set("active", "0"), "");
    context->UnloadAllDocuments();
    context->Update();
    // The text is searched, not compared, so other words recorded during unloading don't matter.
    EXPECT_EQ(media.record.str().find("detach"), std::string::npos);

    // The attach throws, the element reports it, and switching off afterwards must not detach a
    // camera it never got.
    media.has_camera = false;
    Show("", "<camera id='it' active='1'/>");
    EXPECT_EQ(Set("active", "0"), "");
    expected_log = "Element 'camera#it' can't open the camera: no camera\n";
}

TEST_F(Media, NodesEnterAndLeaveInTheRightOrder)
{
    Show("pelio { position: absolute; left: 5px; top: 6px; }", "<pelio id='it'/>");
    auto* const element = dynamic_cast<ElementPelio*>(Find("it"));
    const auto node = [](uintptr_t number) { return reinterpret_cast<pelio2d::Node*>(number); };
    element->SetNode(node(1));
    EXPECT_EQ(media.Take(), "hold 1; enter 1");
    element->SetNode(node(1));
    // The new node is held before the old one is dropped. When both are the same, it thus has a
    // holder all the time.
    EXPECT_EQ(media.Take(), "hold 1; leave 1; drop 1; enter 1");
    element->SetNode(node(2));
    EXPECT_EQ(media.Take(), "hold 2; leave 1; drop 1; enter 2");
    NextFrame();
    EXPECT_EQ(media.Take(), "draw 2 at 5 6");
    Vector2f size;
    // The size is the one the host gives for the node, 30 by 40.
    EXPECT_TRUE(element->GetIntrinsicDimensions(size));
    EXPECT_EQ(size, Vector2f(30, 40));
    element->Detach();
    EXPECT_EQ(media.Take(), "leave 2; drop 2");
    // After Detach a node is neither held nor kept, since nothing would drop it again.
    element->SetNode(node(1));
    EXPECT_EQ(element->GetNode(), nullptr);
    EXPECT_EQ(media.Take(), "");
}

TEST_F(Media, SoundsFollowTheirAttributes)
{
    Show("", "<sound id='it'/>");
    // The steps share one element, so their order matters. Volume and multiplier are multiplied:
    // 0.5 * 0.5 = 0.25. Repeat and sync are silent while a sound plays and count from the next
    // start, as the change to fox.mp3 shows. The missing file still stops sound 2 and leaves
    // nothing to pause.
    const struct {
        const char *attribute, *value, *heard;
    } steps[] = {
        {"playing", "1", ""}, // without a file it goes back to 0
        {"volume", "0.5", ""},
        {"src", "owl.mp3", ""},
        {"playing", "1", "play owl.mp3 0.5"},
        {"multiplier", "0.5", "volume 1 0.25"},
        {"playing", "0", "pause 1"},
        {"playing", "1", "resume 1"},
        {"lowPassFilter", "1", "low-pass 1 1250"},
        {"highPassFilter", "1", "high-pass 1 2000"},
        {"lowPassFilter", "0", "no filters 1"},
        {"repeat", "1", ""},
        {"sync", "1", ""},
        {"src", "fox.mp3", "stop 1; play fox.mp3 0.25 repeated synchronised"},
        {"src", "missing.mp3", "stop 2"},
        {"playing", "0", ""},
    };
    for (const auto& step : steps)
        EXPECT_EQ(Set(step.attribute, step.value), step.heard) << step.attribute << " " << step.value;
    expected_log = "Element 'sound#it < body#page:focus < #root#book' can't play audio 'missing.mp3'.\n";
}

TEST_F(Media, TheEndOfASoundReachesOnlyAPageThatStillPlaysIt)
{
    Show("", "<sound id='it' src='owl.mp3' playing='1'/>");
    Record({"end"});
    // The host's call only schedules the news. The event and the change of playing come when the
    // scheduled callbacks run.
    media.on_end();
    EXPECT_TRUE(TakeRecord().empty());
    media.RunScheduled();
    EXPECT_EQ(TakeRecord(), std::vector<std::string>{"end it"});
    EXPECT_EQ(Find("it")->GetAttribute<int>("playing", 1), 0);

    // The news of an old sound must not end the one that took its place.
    Set("playing", "1");
    // The end of the first sound is already scheduled when the source changes, so it runs while
    // fox.mp3 is playing and must be ignored.
    media.on_end();
    Set("src", "fox.mp3");
    media.RunScheduled();
    EXPECT_EQ(Find("it")->GetAttribute<int>("playing", 0), 1);

    // One ending is scheduled before the page goes, another arrives after it has gone. The first
    // must run without an event, the second must not schedule anything.
    const auto late = media.on_end;
    media.on_end();
    context->UnloadAllDocuments();
    context->Update();
    media.RunScheduled();
    late();
    EXPECT_TRUE(media.scheduled.empty());
    EXPECT_TRUE(TakeRecord().empty());
}

} // namespace
} // namespace Folio::Core
