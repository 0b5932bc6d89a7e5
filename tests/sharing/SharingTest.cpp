/*
 * Drives the sharing menu, dialogs and petals of a running book and checks what comes out. Posts
 * sent through ShareBridge are collected as strings, while the petals take their answer from
 * UserDefaults and are judged by their alerts, a record file and the log. The tests tap nodes by
 * name and then let time pass, since some dialogs and alerts come only later. The share handler is
 * one shared instance, so a dialog left open by one step is met by the next.
 */
#include "platform/engine/input/KeyCode.h"
#include "platform/package/UserDefaults.h"
#include "services/sharing/ShareBridge.h"
#include "services/sharing/ShareButton.h"
#include "services/sharing/ShareMenu.h"
#include "services/sharing/ShareUIHandler.h"
#include "support/BookFixture.h"
#include "ui/dialogs/AlertDialog2.h"
#include "ui/dialogs/DialogManager.h"
#include "ui/dialogs/ParentalLock.h"

namespace zu {
namespace {

using namespace pelio2d;
using namespace KavoSocial;
using std::string;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class SharingTest : public support::BookFixture {
protected:
    void SetUp() override
    {
        start("en", support::smallTablet);
        // Each post becomes one line of seven fields split by "|", so an empty field shows as two
        // bars in a row.
        ShareBridge::install([this](const ShareBridge::Post& post) {
            posts.push_back(std::to_string(post.site) + "|" + post.applicationId + "|" + post.title + "|" + post.text +
                            "|" + post.imagePath + "|" + post.videoPath + "|" + std::to_string(post.flag));
        });
    }
    // The installed function holds this fixture's address, so it is replaced by an empty one
    // before posts goes away.
    ~SharingTest() override { ShareBridge::install({}); }

    // Answers by calling the lock's callback directly, without solving it. A missing lock ends
    // only this helper, because ASSERT_TRUE returns from the function it stands in.
    void answerGate(bool passed)
    {
        ASSERT_TRUE(find<ParentalLock>());
        find<ParentalLock>()->callbackFunc(passed);
        seconds(0.2);
    }
    static bool shows(const string& key) { return desktop::findNode(tr[key].getText()); }
    string record() const { return support::readFile(files.writable + Sharing::recordFile); }

    ShareUIHandler& handler = *ShareUIHandler::getInstance();
    std::vector<string> posts;
};

// Two rounds over four sites give eight posts. Only Facebook carries the application id, Wechat
// drops the text, and once there is a video only Mail keeps the image beside it. The last field is
// 0 in the round with the empty video path, although addVideo gets true both times.
TEST_F(SharingTest, eachSiteGetsItsFormOfThePost)
{
    const auto share = Ref<KavoShare>::adopt(KavoShare::create());
    share->setTitle("title");
    share->setText("text");
    share->addImage("image", false);
    const Facebook facebook("id");
    const Mail mail;
    const Twitter twitter;
    const Wechat wechat;
    for (const char* video : {"", "video"}) {
        share->addVideo(video, true);
        for (const SiteConfig* site : std::initializer_list<const SiteConfig*>{&facebook, &mail, &twitter, &wechat}) {
            share->sharePostWithouthParentalLock(site);
            tap("I agree");
            // The handler is shared by all rounds, so its dialog is closed before the next site is
            // tried.
            handler.closeDialog();
        }
    }
    EXPECT_THAT(posts, ElementsAre("0|id|title|text|image||0", "1||title|text|image||0", "2||title|text|image||0",
                                   "3||title||image||0", "0|id|title|text||video|1", "1||title|text|image|video|1",
                                   "2||title|text||video|1", "3||title|||video|1"));
}

TEST_F(SharingTest, theMenuPostsOncePerConsentBehindTheGateEvenWhenItIsGone)
{
    ShareMenu* menu = place(*scene, ShareMenu::create("menu"), {600, 300});
    menu->setTitle("title");
    tap("mail button");
    answerGate(false);
    EXPECT_FALSE(shows("SHARE_CONTENT"));

    tap("twitter button");
    answerGate(true);
    // Passing the gate is not enough: leaving the consent with Back posts nothing.
    key(KeyCode::Back);
    EXPECT_THAT(posts, IsEmpty());

    // The menu is removed while its gate is open, then gate and consent are each answered twice;
    // exactly one post with the menu's title must come out.
    menu->shareClicked(desktop::findNode("facebook button"));
    menu->removeFromParent();
    answerGate(true);
    answerGate(true);
    tap("I agree");
    tap("I agree");
    EXPECT_THAT(posts, ElementsAre("0|581036947219386|title||||0"));
}

// The messages of success must show at once, those of failure only within the next 0.7 seconds. In
// both cases the progress dialog is gone directly after the report.
TEST_F(SharingTest, outcomesReplaceTheKeptDialogAndFailuresComeLater)
{
    const std::tuple<std::function<void()>, string, bool> cases[] = {
        {[&] { handler.showSharingFinishedDialog(true); }, "SHARE_COMPLETED", true},
        {[&] { handler.showSharingFinishedDialog(false); }, "SOMETHING_WENT_WRONG", false},
        {[&] { handler.showVideoDownloadedToDeviceFinishedDialog(true); }, "VIDEO_DOWNLOADED", true},
        {[&] { handler.showVideoDownloadedToDeviceFinishedDialog(false); }, "NO_ACCESS_PHOTOS", false},
        {[&] { handler.showShareNoFBAccountOnDevice(); }, "NO_FB_ACCOUNT", false},
    };
    for (const auto& [report, message, atOnce] : cases) {
        handler.showStartedSharingDialog(false);
        handler.updateProgress(0.5f);
        report();
        EXPECT_FALSE(shows("SHARING_IN_PROGRESS"));
        EXPECT_EQ(shows(message), atOnce) << message;
        seconds(0.7);
        EXPECT_TRUE(shows(message)) << message;

        // The next round's first call meets a kept dialog that was destroyed without its close callback.
        handler.showStartedSharingDialog(false);
        DialogManager::getInstance()->closeAllDialogs();
        frames(1);
    }
}

TEST_F(SharingTest, petalsWaitForTheAnswerAndItsAlert)
{
    using State = Sharing::State;
    const std::tuple<string, State, const char*> cases[] = {
        {"facebook", State::Success, "Thank you for sharing!"},
        {"facebook", State::Failure, nullptr},
        {"twitter", State::Cancelled, nullptr},
        {"mail", State::Failure, "could not be sent"},
        {"pinterest", State::Failure, "install the Pinterest app"},
        {"instagram", State::Success, "install the Instagram app"},
    };
    ShareButton* flower = place(*scene, ShareButton::create(), {0, 0});
    flower->shareContent(desktop::findNode("mail petal"));
    tap("share flower");
    seconds(0.7);
    const auto* petals = dynamic_cast<Menu*>(desktop::findNode("mail petal")->getParent());
    for (const auto& [site, state, alert] : cases) {
        SCOPED_TRACE(site);
        // The answer to the next petal is read from this stored number, so it must be set before
        // the tap.
        UserDefaults::setInt(Sharing::answerKey, int(state));
        tap(site + " petal");
        // Instagram leaves the petals enabled and asks for its app even with Success stored; the
        // other sites lock them until the answer.
        EXPECT_EQ(petals->isEnabled(), site == "instagram");
        seconds(0.7);
        ASSERT_EQ(find<AlertDialog2>() != nullptr, alert != nullptr);
        if (alert) {
            // A structured binding cannot be captured by name before C++20, hence the copy of
            // alert into text.
            EXPECT_TRUE(desktop::findNode([text = alert](Node& node) {
                const auto* label = dynamic_cast<TextLabel*>(&node);
                return label && label->getString().find(text) != string::npos;
            }));
            key(KeyCode::Back);
        }
        EXPECT_TRUE(petals->isEnabled());
    }

    // The flower goes away while its answer is pending, yet this share must still be recorded.
    tap("facebook petal");
    flower->removeFromParent();
    seconds(0.7);
    key(KeyCode::Back);
    const string posted = record();
    // Five of the six cases write a line and the last tap adds the sixth; the Instagram case and
    // the early shareContent call add none.
    EXPECT_EQ(std::count(posted.begin(), posted.end(), '\n'), 6);
    // The expected text runs across a line break, so it also fixes the order of two neighbouring
    // records.
    EXPECT_THAT(posted, HasSubstr("/faceboook.png\ttitle=Lanterns\ttype=2\nplatform=11\tstate=3"));
    for (const char* secret : {"wvk38", "3c7a0b94", "Tn4Wc8Rk"})
        EXPECT_THAT(posted + log.text(), testing::Not(HasSubstr(secret)));
}

} // namespace
} // namespace zu
