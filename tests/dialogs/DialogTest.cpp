/*
 * Opens dialogs over a running book scene and works them as a reader would, with touches, keys and
 * waiting, while each callback adds a word to one string. That string then shows which answers
 * came, in which order and how often. Some questions stand behind a parental gate, where a picture
 * must be held before the question appears. Other tests stack dialogs, throw from callbacks,
 * change the scene or remove pictures, and check that the dialogs can still be closed and do not
 * let input through to what lies below.
 */
#include "platform/engine/base/Application.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/scene/SlideInFromLeft.h"
#include "platform/engine/widgets/TextField.h"
#include "support/BookFixture.h"
#include "ui/dialogs/AlertDialog2.h"
#include "ui/dialogs/DialogManager.h"
#include "ui/dialogs/NoSoundWarningDialog.h"
#include "ui/dialogs/ParentalLock.h"
#include "ui/widgets/TextField.h"

namespace zu {
namespace {

using namespace pelio2d;
using desktop::centreOf;
using desktop::findNode;

struct Dialogs : support::BookFixture {
    // The answer is written down before the extra step runs, so it is kept even when that step
    // throws, closes the dialogs or replaces the scene.
    AlertDialog2* question(std::function<void()> then = {})
    {
        const auto answer = [this, then](bool yes) {
            heard += yes ? "yes " : "no ";
            if (then)
                then();
        };
        return AlertDialog2::create(scene, answer, tr["LABEL_DIALOG_RESET"], tr["LABEL_ATTENTION"])
            ->showNegativeButton(colours::grey)
            ->showPositiveButton(colours::teal);
    }
    static Vec2 picture(int number) { return centreOf(*findNode("gate-picture-" + std::to_string(number))); }
    // In world coordinates, since the compared nodes may have different parents.
    static Rect areaOf(const Node* node) { return node->nodeToWorld().transform(Rect({}, node->getContentSize())); }

    std::string heard;
};

TEST_F(Dialogs, AQuestionBehindTheGateFitsEveryScreenAndLanguage)
{
    for (const support::Device& device : {support::tablet, support::phone}) {
        for (const std::string language : {"en", "zh", "ar"}) {
            SCOPED_TRACE(language + " " + device.name);
            start(language, device);
            scene->addChild(ColourLayer::create({90, 80, 160, 255}));
            question()->show(true);
            touch(TouchPhase::Began, picture(1));
            // The finger stays down over both waits. After 0.8 seconds the gate is still there and
            // can be pictured; the further 0.6 bring the hold to 1.4 seconds, which is enough to
            // open the question.
            seconds(0.8);
            save(std::string("gate-") + device.name + "-" + language);
            const Rect instruction = areaOf(findNode("gate-instruction"));
            // The y axis points up, so the instruction has to lie above the pictures and below the
            // header without touching either.
            EXPECT_GT(instruction.getMinY(), areaOf(findNode("gate-picture-1")).getMaxY());
            EXPECT_LT(instruction.getMaxY(), areaOf(find<ParentalLock>()->getHeader()).getMinY());
            seconds(0.6);
            touch(TouchPhase::Ended, {});
            save(std::string("question-") + device.name + "-" + language);

            const Node* yes = findNode(tr["LABEL_LOGOUT_YES"].getText());
            ASSERT_TRUE(yes);
            // The buttons are mirrored for Arabic: Yes lies in the right half there and in the
            // left half for the other languages.
            EXPECT_EQ(centreOf(*yes).x > 683, language == "ar");
            tap(centreOf(*yes));
            EXPECT_EQ(std::exchange(heard, ""), "yes ");
            EXPECT_FALSE(find<Abstract_Dialog>());
        }
    }
}

TEST_F(Dialogs, TheGateOpensForNothingElseAndLetsGoOfItsQuestion)
{
    start("en", support::smallTablet);
    // After the interruption the rest of the wait is longer than a whole hold needs. If the time
    // went on counting, the gate would be gone by then, so finding it shows that the hold was
    // given up.
    const auto interrupted = [this](const std::function<void()>& interrupt) {
        touch(TouchPhase::Began, picture(1));
        seconds(0.8);
        interrupt();
        seconds(1.5);
        EXPECT_TRUE(find<ParentalLock>());
        key(KeyCode::Back);
    };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"another picture", [&] { hold(picture(2), 1.5); }},
        {"lifted", [&] { interrupted([&] { touch(TouchPhase::Ended, picture(1)); }); }},
        {"cancelled", [&] { interrupted([&] { touch(TouchPhase::Cancelled, picture(1)); }); }},
        {"a trip to the background",
         [&] { interrupted([] { Application::toBackground(), Application::toForeground(); }); }},
        {"keys", [&] { key(KeyCode::Centre), key(KeyCode::Back); }},
        {"the cross", [&] { tap("close"); }},
        {"all dialogs closed", [&] { DialogManager::getInstance()->closeAllDialogs(); }},
        {"another scene", [&] { scene = nullptr, director.replaceScene(Scene::create()); }},
    };
    for (const auto& [name, way] : ways) {
        // Held weakly, so that the test does not keep the question alive itself. Once the gate has
        // gone, the reference must be empty, or the gate has leaked the question that it never
        // showed.
        const WeakRef<AlertDialog2> asked = question();
        asked.lock()->show(true);
        frames(1);
        way();
        frames(2);
        EXPECT_FALSE(find<Abstract_Dialog>()) << name;
        EXPECT_FALSE(asked.lock()) << name;
    }
    EXPECT_EQ(heard, "");
}

TEST_F(Dialogs, KeysChooseAndAnswer)
{
    start("en", support::smallTablet);
    // The first pair of keys ends in yes and the second in no, so Right has to move the choice to
    // the other button.
    for (const std::vector<int>& keys :
         {std::vector<int>{KeyCode::Enter, KeyCode::Enter}, {KeyCode::Right, KeyCode::Centre}}) {
        question()->show(false);
        for (const int code : keys)
            key(code);
        EXPECT_FALSE(find<AlertDialog2>());
    }
    EXPECT_EQ(heard, "yes no ");

    AlertDialog2::create(
        scene, [this](bool yes) { heard += yes ? "ok" : "no"; }, tr["LABEL_DIALOG_RESET"])
        ->showOKButton(colours::teal)
        ->show(false);
    // Left must not lead away from the single button, so that one Enter is enough to answer.
    key(KeyCode::Left);
    key(KeyCode::Enter);
    EXPECT_EQ(heard, "yes no ok") << "with one button there is nothing to choose";
}

TEST_F(Dialogs, TheCrossAnswersNo)
{
    start("en", support::smallTablet);
    question()->show(false);
    // The cross counts as an answer, so the caller hears false and is not left waiting.
    tap("close");
    EXPECT_EQ(heard, "no ");
}

TEST_F(Dialogs, CloseWhenACallbackThrows)
{
    start("en", support::smallTablet);
    // Both settings are tried, because the dialog has to go whichever side is meant to close it.
    // The close callback throws as well, and its error must be logged beside the first, not lost
    // with it.
    for (const bool callbackCloses : {false, true}) {
        AlertDialog2* dialog = question([] { throw std::runtime_error("the answer was not expected"); });
        dialog->setCloseCallback([] { throw std::runtime_error("nor the end"); });
        dialog->setCallbackClosesDialog(callbackCloses);
        dialog->show(false);
        tap("Yes");
        EXPECT_FALSE(find<AlertDialog2>());
    }
    EXPECT_TRUE(log.contains("the answer was not expected") && log.contains("nor the end"));
}

TEST_F(Dialogs, AFingerThatWasDownBeforePressesNothingBehindThem)
{
    start("en", support::smallTablet);
    auto* below = MenuItemText::create(
        std::string("below"), [&](Object*) { heard += "below "; }, 40, colours::grey, fonts::body);
    // The inner call puts the menu into the scene and returns it, the outer one puts the item into
    // the menu. The item lies near the left edge, where the dialog itself does not cover it.
    place(*place(*scene, Menu::create(), {}), below, {130, 384});
    frames(1);
    touch(TouchPhase::Began, centreOf(*below));
    question()->show(false);
    // The press began before the dialog was there. Opening it has to cancel that press, since
    // otherwise lifting the finger would still activate the item or leave it looking pressed.
    touch(TouchPhase::Ended, centreOf(*below));
    EXPECT_EQ(heard, "");
    EXPECT_FALSE(below->isSelected());
}

TEST_F(Dialogs, EndTheEditingOfWhatTheyCover)
{
    start("en", support::smallTablet);
    // This is the engine's field. The unqualified name in the next line means the one in zu,
    // because names from a using-directive are found only after those of the enclosing namespace.
    pelio2d::TextField* plain = place(*scene, pelio2d::TextField::create("", "", 20), {300, 600});
    TextField* moving = place(*scene, TextField::create("", fonts::body, 20, true), {300, 500});
    const std::pair<TextLabel*, std::function<void()>> fields[] = {
        {dynamic_cast<TextLabel*>(plain->getChildren().front().get()), [&] { plain->attach(); }},
        {moving, [&] { moving->focus(); }}};
    // Of the letters typed, "b" comes while the dialog is open and "c" after it has closed. Both
    // must be lost, which shows that the field does not get the keyboard back by itself. Only a
    // new edit lets "d" in, after the "a" that was kept.
    for (const auto& [field, edit] : fields) {
        edit();
        Keyboard::type("a");
        question()->show(false);
        Keyboard::type("b");
        tap("close");
        Keyboard::type("c");
        EXPECT_EQ(field->getString(), "a");
        edit();
        Keyboard::type("d");
        EXPECT_EQ(field->getString(), "ad");
    }
}

TEST_F(Dialogs, CloseFromTheTopAndShieldWhatLiesBelow)
{
    start("en", support::smallTablet);
    scene->addChild(ColourLayer::create({255, 255, 255, 255}));
    auto* below = MenuItemText::create(
        std::string("below"), [&](Object*) { heard += "below "; }, 40, colours::grey, fonts::body);
    below->setPosition(-550, 0);
    scene->addChild(Menu::create({below}));
    for (const char* name : {"1 ", "2 ", "3 "}) {
        StandardDialog* dialog = NoSoundWarningDialog::create();
        dialog->setCloseCallback([this, name] { heard += name; });
        dialog->open();
    }
    for (int round = 0; round < 3; ++round) {
        tap("below");
        // White under one dimmer is 255 - 77 = 178. If each open dialog laid its own over the
        // others, a second would already bring it down to about 124.
        EXPECT_NEAR(host->colourAt(5, 5).r, 255 - 77, 1) << "one dimmer";
        key(KeyCode::Back);
    }
    tap("below");
    EXPECT_EQ(heard, "3 2 1 below ");
}

TEST_F(Dialogs, ACallbackMayCloseThemAllOrReplaceTheScene)
{
    start("en", support::smallTablet);
    // Without this reference the old scene can really go when a callback replaces it. The
    // questions are then created with a null scene.
    scene = nullptr;
    const std::function<void()> callbacks[] = {[] { DialogManager::getInstance()->closeAllDialogs(); },
                                               [&] { director.replaceScene(Scene::create()); }};
    for (const auto& callback : callbacks) {
        question()->show(false);
        question()->show(false);
        question(callback)->show(false);
        tap("Yes");
        // The two lower dialogs must be gone without giving an answer of their own. One that was
        // left, or its key handler, would react to this key and add a "no".
        key(KeyCode::Back);
        EXPECT_EQ(std::exchange(heard, ""), "yes ");
        EXPECT_EQ(DialogManager::getInstance()->getTopBackKeyPriority(), 0);
    }
}

TEST_F(Dialogs, OneThatOpensDuringASceneTransitionOutlastsIt)
{
    start("en", support::smallTablet);
    auto* transition = pooled(new SlideInFromLeft);
    ASSERT_TRUE(transition->initWithDuration(0.2f, Scene::create()));
    director.replaceScene(transition);
    frames(1);
    // Opened while the transition is still the running scene. It has to move on to the scene that
    // follows, or it would vanish with the transition before it can be answered.
    question()->show(false);
    seconds(0.4);
    tap("Yes");
    EXPECT_EQ(heard, "yes ");
}

TEST_F(Dialogs, WithoutTheirPicturesAndFontsTheyCanStillBeClosed)
{
    // Removed before the start, so that nothing from these folders has been loaded yet.
    for (const char* folder : {"images/dialogs", "images/settings", "images/parental_lock", "zufonts"})
        files.remove(folder);
    start("en", support::smallTablet);
    question()->show(false);
    question()->show(true);
    NoSoundWarningDialog::create()->open();
    // Three rounds for three dialogs: closing the gate also disposes of the question behind it,
    // which was never shown.
    for (int round = 0; round < 3; ++round)
        tap("close");
    EXPECT_FALSE(find<Abstract_Dialog>());
    EXPECT_THAT(log.failures(), testing::Contains(testing::HasSubstr("top_bar.png")));
    EXPECT_THAT(log.failures(), testing::Contains(testing::HasSubstr("fontawesome")));
}

} // namespace
} // namespace zu
