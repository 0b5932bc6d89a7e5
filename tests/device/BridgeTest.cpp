#include "DeviceFixture.h"
#include "device/CameraManager.h"
#include "device/KLocalytics.h"
#include "device/NativeBridge.h"
#include "device/NativeManager.h"

#include <set>

namespace zu {
namespace {

using std::string;
using testing::ElementsAre;

/// As on a device whose Java side is missing, also when another test has started one.
struct WithoutJava : DeviceFixture {
    WithoutJava() { pelio2d::Java::setVm(nullptr); }
    ~WithoutJava() override { pelio2d::Java::setVm(machine); }
    JavaVM* const machine = pelio2d::Java::vm();
};

TEST_F(WithoutJava, everythingAnswersItsDefault)
{
    NativeManager& manager = *NativeManager::shared();
    EXPECT_FALSE(manager.openUrl("https://a") || manager.canOpenUrl("https://a") || manager.isConnected());
    EXPECT_FALSE(manager.copyAssets("a", "b") || manager.replaceInFile("a", {{"b", "c"}}) || manager.isAmazon());
    EXPECT_EQ(manager.getManufacturer() + manager.getBundleVersion() + getValueForKeyJNI("a", "b", "c"), "");
    EXPECT_EQ(manager.getAndroidVersion() + getInchesJNI(), 0);
    EXPECT_FALSE(CameraManager::shared()->hasCamera());
    KLocalytics::tagEvent("event", "attribute");
    log.clear();
    isLanguageOnJNI();
    EXPECT_THAT(log.taggedLines(), ElementsAre("DebuggerBridge|Java VM is not available"));
}

TEST_F(JavaFixture, eachOperationReachesItsJavaMethodWithItsValuesInOrder)
{
    using M = NativeManager;
    const std::pair<std::function<void(M&)>, string> cases[] = {
        {[](M& m) { m.openUrl("x:🏮"); }, "openUrl(x:🏮)"},
        {[](M& m) { EXPECT_TRUE(m.canOpenUrl("snow://")); }, "canOpenUrl(snow://)"},
        {[](M& m) { EXPECT_FALSE(m.canOpenUrl("kites://")); }, "canOpenUrl(kites://)"},
        {[](M& m) { EXPECT_TRUE(m.isAmazon()); }, "getManufacturer()"},
        {[](M& m) { EXPECT_EQ(m.getBundleVersion(), "2.5"); }, "getVersionName()"},
        {[](M& m) { EXPECT_EQ(m.getAndroidVersion(), 30); }, "getAndroidVersion()"},
        {[](M& m) { m.isConnected(); }, "isNetworkConnected()"},
        {[](M& m) { m.showDialog("t", "m", "ok"); }, "showDialog(t, m, ok)"},
        {[](M& m) { m.showDialog("t", "m", M::Button("yes", {}), M::Button("no", {})); }, "showDialog(t, m, yes, no)"},
        {[](M& m) { m.setKeyboardType(7); }, "setKeyboardType(7)"},
        {[](M& m) { m.closeKeyboard(); }, "closeKeyboard()"},
        {[](M& m) { m.saveImageToLibrary(nullptr, true, nullptr, nullptr, "/p"); }, "saveImageToLibrary(/p)"},
        {[](M& m) { EXPECT_FALSE(m.copyAssets("/none", "/b")); }, "copyAssets(/none, /b)"},
        // These throw in Java, which must not harm the calls after them.
        {[](M& m) { m.replaceFile("/none", "/b"); }, "replaceFile(/none, /b)"},
        {[](M& m) {
             EXPECT_FALSE(m.replaceInFile("/none", {{"b", "2"}}));
         },
         "replaceInFile(/none, {b=2})"},
        {[](M& m) { EXPECT_FALSE(m.replaceInFile("/none", {})); }, "replaceInFile(/none, {})"},
        {[](M& m) { m.shareFile("1", "2", "3", "4"); }, "shareFile(1, 2, 3, 4)"},
        {[](M& m) {
             m.presentLocalNotification("s1", "s2", {"p1", "p2"}, "s4", true, 1, 2, 3, "s5");
         },
         "presentLocalNotification(s1, s2, p1, p2, true, 1, 2, 3, s5)"},
        {[](M& m) {
             m.cancelLocalNotification({"p1", "p2"});
         },
         "cancelLocalNotification(p1, p2)"},
        {[](M& m) { m.removeUserDefault(); }, "removeUserDefault()"},
        {[](M& m) { m.playVideo("videos/intro.mp4", {}, true, true, true, true); }, "playVideo(videos/intro)"},
        {[](M& m) { m.playVideo("movie", true, true, true, {}, true); }, "playVideo(movie)"},
        {[](M& m) { m.playVideo("data.old/movie", {}, true, true, true, true); }, "playVideo(data.old/movie)"},
        {[](M&) { EXPECT_TRUE(getFlagByNumberJNI(3)); }, "getFlagByNumber(3)"},
        {[](M&) { EXPECT_EQ(getValueForKeyJNI("a", "b", "c"), "c"); }, "getValueForKey(a, b, c)"},
        {[](M&) { EXPECT_EQ(getInchesJNI(), 7.5); }, "getInches()"},
        {[](M&) { CameraManager::shared()->showCameraView(0, 0, 640, 480, 0, ""); }, "showCameraView(, 480)"},
        {[](M&) { CameraManager::shared()->showLibraryView(1, 2, 3, 4, 5); }, "showLibraryView()"},
        {[](M&) { EXPECT_TRUE(CameraManager::shared()->hasCamera()); }, "hasCamera()"},
    };
    for (const auto& [call, recorded] : cases) {
        call(*NativeManager::shared());
        EXPECT_EQ(takeCalls(), "Pelio2dHelperExt." + recorded + "\n");
    }
}

TEST_F(JavaFixture, whatIsMissingIsNamed)
{
    constexpr JavaClass absent{"com/brightmoss/None", "Tag"}, present{"java/lang/Math", "Tag"};
    EXPECT_FALSE(absent.call<bool>("any"));
    EXPECT_EQ(present.call<int>("cube", 3), 0);
    EXPECT_THAT(log.taggedLines(), testing::IsSupersetOf({"Tag|Failed to find class of com/brightmoss/None",
                                                          "Tag|Failed to find static method id of cube"}));
    EXPECT_EQ(present.call<int>("max", 3, 4), 4);
}

TEST_F(JavaFixture, laterAnswersFindWhoeverAsked)
{
    NativeManager& manager = *NativeManager::shared();
    std::set<string> heard;
    const auto hear = [&](const string& what) { return [&heard, what] { heard.insert(what); }; };

    manager.showDialog("t", "m", "ok", hear("ok"));
    manager.showDialog("t", "m", {"yes", hear("yes")}, {"no", hear("no")});
    manager.isMuteHWButton([&](bool muted) { heard.insert(muted ? "muted" : "loud"); });
    manager.playVideo(
        "a.mp4", true, true, true, [&](bool result) { heard.insert(result ? "?" : "end"); }, true);
    framesUntil([&] { return heard.size() == 4; });
    EXPECT_THAT(heard, ElementsAre("end", "muted", "no", "ok"));
}

TEST_F(JavaFixture, statisticsArriveAsRecords)
{
    const auto attributes = pelio2d::Ref<pelio2d::Dictionary>::adopt(new pelio2d::Dictionary);
    attributes->set("b", 5);
    attributes->set("c", "two");
    KLocalytics::screenFlow("s");
    KLocalytics::tagEvent("e");
    KLocalytics::tagEvent("e", "a");
    KLocalytics::tagEvent("e", "a", "v");
    KLocalytics::tagEvent("e", "a", 5);
    KLocalytics::tagEvent("e", attributes.get());
    KLocalytics::tagEvent("e", static_cast<pelio2d::Dictionary*>(nullptr));
    KLocalytics::setValues("n", {"v"}, Localytics_Scope(1));
    KLocalytics::setDimension("d", 7);
    KLocalytics::rmDimension(7);
    KLocalytics::revenue("e", "a", "v", 3);
    string expected;
    for (const char* call : {"screenFlow(s)", "tagEvent(e)", "tagEvent(e, {a=})", "tagEvent(e, {a=v})",
                             "tagEvent(e, {a=5})", "tagEvent(e, {b=5, c=two})", "tagEvent(e, {})", "setDimension(d, 7)",
                             "rmDimension(7)", "revenue(e, a, v, 3)"})
        expected += string("LocalyticsBridge.") + call + "\n";
    EXPECT_EQ(takeCalls(), expected);
}

} // namespace
} // namespace zu
