#include "DeviceFixture.h"
#include "device/FlurryJNI.h"
#include "device/Heatmap.h"
#include "device/KLocalytics.h"
#include "device/KeyText.h"
#include "device/OtherDevices.h"
#include "platform/package/PropertyList.h"

namespace zu {
namespace {

using namespace pelio2d;
using testing::ElementsAre;
using testing::IsEmpty;
using DeviceExtras = DeviceFixture;
using AnalyticsBridges = JavaFixture;

TEST_F(DeviceExtras, KeysTypeTheirCharacters)
{
    const std::map<int, char16_t> typed{{7, '\b'}, {34, '/'},  {59, ' '},   {65, '^'},
                                        {93, 'A'}, {149, 'z'}, {154, u'€'}, {165, '\n'}};
    for (const auto& [code, character] : typed)
        EXPECT_THAT(keycodes::getText(code), ElementsAre(character)) << code;
    for (const int code : {-1, 6, 58, 60, 157, 166})
        EXPECT_THAT(keycodes::getText(code), IsEmpty()) << code;
}

TEST_F(DeviceExtras, TheVideoCameraFailsAtOnceAndOnlyToALivingTarget)
{
    std::vector<bool> answers;
    VideoManager::shared()->setSuccessEvent(Node::create(), [&](bool saved) { answers.push_back(saved); });
    VideoManager::shared()->showCameraView(0, "film");
    Object::emptyPool();
    VideoManager::shared()->callSuccess(true);
    EXPECT_THAT(answers, ElementsAre(false));
}

TEST_F(DeviceExtras, TheHeatmapFindsEnabledAreasAroundTheCentre)
{
    const Value::Map objects{{"1", Value::Map{{"name", "door"}, {"x", -10}, {"y", "5"}, {"width", 10}, {"height", 20}}},
                             {"2", Value::Map{{"name", "point"}, {"y", 25}}}};
    files.put("heatmap.plist", writePropertyList(Value::Map{{"scenes", Value::Map{{"menu", objects}}}}));
    Heatmap heatmap;
    const Vec2 corner = Director::shared().visibleArea().centre() + Vec2(0, 25);

    EXPECT_THAT(heatmap.log("menu", corner), ElementsAre("door", "point"));
    EXPECT_THAT(heatmap.log("menu", corner + Vec2(1, 0)), IsEmpty());
    EXPECT_THAT(heatmap.log("page", corner), IsEmpty());
    heatmap.setDisableTouch("door", true);
    EXPECT_THAT(heatmap.log("menu", corner), ElementsAre("point"));
}

TEST_F(AnalyticsBridges, EachKindOfSignatureReachesJava)
{
    Dictionary* parameters = Dictionary::create();
    parameters->set("a", "b");
    parameters->set("number", 1);
    PLFlurry::logEvent("silent", "a", "b", true);
    setAppVersionJNI("2");
    logEventJNI("open", parameters, true);
    endTimedEventJNI("open", nullptr);
    setLatitudeJNI(1.5, 2.5, 3, 4);
    logErrorJNI("id", "message", PLFlurryError{"domain"});
    tagEventJNI("read", "page");
    tagEventJNI("read", "page", "3");
    runTimeEventJNI();
    endTimeEventJNI("read", "time");

    EXPECT_EQ(takeCalls(), "FlurryBridge.setAppVersion(2)\nFlurryBridge.logEvent(open, {a=b}, true)\n"
                           "FlurryBridge.endTimedEvent(open, {})\nFlurryBridge.setLatitude(1.5, 2.5, 3.0, 4.0)\n"
                           "FlurryBridge.logError(id, message, domain)\nLocalyticsBridge.tagEvent(read, page)\n"
                           "LocalyticsBridge.tagEvent(read, page, 3)\nLocalyticsBridge.runTimeEvent()\n"
                           "LocalyticsBridge.endTimeEvent()\n");
    EXPECT_EQ(getFlurryAgentVersionJNI(), "1.0");
}

} // namespace
} // namespace zu
