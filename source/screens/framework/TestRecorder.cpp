/*
 * Records touches as the Java source of an Appium test. The start of a touch adds a waiting line
 * or a screenshot line, and its end adds a tap or a swipe and writes the file. The lines pile up
 * in `lines` for the life of the recorder, and `skipsGesture` carries the decision made at the
 * start of a touch over to its end.
 */
#include "screens/framework/TestRecorder.h"

#include "core/DataStorage.h"
#include "core/Shared.h"
#include "network/http/Addresses.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/package/Log.h"
#include "ui/widgets/Theme.h"

#include <boost/format.hpp>

#include <fstream>

namespace zu {

using namespace pelio2d;

namespace {

constexpr int quickTouchMilliseconds = 50, thirdFinger = 2, longestTap = 30;

/// Takes the game's name and the server's address.
constexpr auto header = R"java(package common;
import io.appium.java_client.AppiumDriver;
import org.openqa.selenium.remote.DesiredCapabilities;
import org.junit.After;
import org.junit.Before;
import org.junit.Test;
import java.net.URL;
import java.util.concurrent.TimeUnit;
import testsupport.TestSupport;
public class RecordedTest2 {
private AppiumDriver driver;
private String gameName="%1%";
private String testName="HERE INSERT NAME OF TEST!!!";
public static void main(String[] args) {
RecordedTest2 test1 = new RecordedTest2();
try{
test1.setUp();
test1.runTest();
test1.exit();
} catch (Exception ex){
System.out.print("TEST LOG: RUNNING TEST FAILED: " + ex);
ex.printStackTrace();
}
}
@Before
 public void setUp() throws Exception{
//setup test enviroment to appium
DesiredCapabilities capabilities = new DesiredCapabilities();
capabilities.setCapability("appium-version", "1.0");
capabilities.setCapability("platformName", "iOS");
capabilities.setCapability("platformVersion", "7.1");
capabilities.setCapability("deviceName", "iPhone");
//setup test server to local device
System.out.println("TEST LOG: RUNNING TEST: %1%");
driver = new AppiumDriver(new URL("%2%/wd/hub"), capabilities);
//some timeout for application to be ready
driver.manage().timeouts().implicitlyWait(60, TimeUnit.SECONDS);}

@After
public void exit() throws Exception {
driver.quit();
 System.out.println("TEST LOG: TEST COMPLETE!");
}
@Test
public void runTest() throws Exception{
)java";

template <class... Values>
std::string formatted(const char* format, const Values&... values)
{
    return (boost::format(format) % ... % values).str();
}

} // namespace

TestRecorder* TestRecorder::create()
{
    auto* recorder = pooled(new TestRecorder);
    // The first recorded pause thus counts from the creation of the recorder.
    recorder->sinceLastTouch.start();
    return recorder->init() ? recorder : nullptr;
}

TestRecorder::Point TestRecorder::pointOf(const Touch& touch)
{
    const Rect visible = pelio2d::Director::shared().visibleArea();
    // The engine's y grows upwards, while the test counts from the top. In a visible area of 1024
    // by 768 at the origin, a touch at (100, 700) becomes (100, 68).
    const Point point{int(touch.location().x) - int(visible.getMinX()),
                      int(visible.getMaxY()) - int(touch.location().y)};
    if (!isPhone())
        return point;
    const Size frame = pelio2d::Director::shared().view()->frameSize();
    // Scaled from the visible area to the frame and then halved. With a frame 1136 wide and a
    // visible area ending at 1024, an x of 512 becomes 284.
    return {int(point.x * frame.width / visible.getMaxX() / 2), int(point.y * frame.height / visible.getMaxY() / 2)};
}

bool TestRecorder::plTouchBegan(Touch& touch, Event&)
{
    // Measured from the start of the previous touch, so the time for which that one was held is
    // included.
    const int pause = sinceLastTouch.getTime();
    if (pause > quickTouchMilliseconds && touch.id() != thirdFinger) {
        skipsGesture = false;
        quickTouches = 0;
        start = pointOf(touch);
        logLine("SETTING DELAY: %i", pause);
        lines.push_back(formatted("TestSupport.waitFor(%i);", pause));
    } else {
        // This also drops the gesture of a finger that is still down, though its waiting line is
        // already recorded.
        skipsGesture = true;
        // The count rises even when the finger's id alone would decide. A normal touch followed by
        // two quick ones takes a screenshot, and comparing with exactly 2 keeps further quick
        // touches from repeating it.
        if (++quickTouches == 2 || touch.id() == thirdFinger) {
            logLine("SETTING SCREENSHOT PLACE");
            lines.push_back("TestSupport.takeScreenshot(driver, gameName, testName);");
        }
    }
    sinceLastTouch.start();
    return true;
}

void TestRecorder::plTouchEnded(Touch& touch, Event&)
{
    if (skipsGesture)
        return;
    const Point end = pointOf(touch);
    // Moving 30 points along both axes is still a tap, recorded where the finger was lifted. At 31
    // along either axis it is a swipe.
    if (std::abs(end.x - start.x) > longestTap || std::abs(end.y - start.y) > longestTap) {
        lines.push_back(formatted("TestSupport.swipe(driver, %i, %i, %i, %i, 1);", start.x, start.y, end.x, end.y));
    } else {
        lines.push_back(formatted("TestSupport.tapOn(driver, %i, %i);", end.x, end.y));
        logLine("pelio2d::Touch ON POSITION X:%i, Y:%i", end.x, end.y);
    }
    saveTestToFile();
}

void TestRecorder::saveTestToFile() const
{
    // Opening the file discards its old content, so each save writes the whole test again and
    // leaves complete source behind.
    std::ofstream file(DataStorage::getWritablePath() + "RecordedTest2.java");
    file << getTestHeader();
    for (const std::string& line : lines)
        file << line << '\n';
    // Closes `runTest` and the class, which the header leaves open.
    file << "}\n}";
}

std::string TestRecorder::getTestHeader()
{
    // The order matters: the name fills both places marked %1%, and the address fills %2%.
    return formatted(header, Shared::getGameName(), Addresses::all()["recorder"].asText());
}

} // namespace zu
