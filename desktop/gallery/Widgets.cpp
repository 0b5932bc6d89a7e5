/*
 * Shows the widgets of the `ui` folder, grouped into small scenes. Most makers start from
 * `eveningScene`, which brings a dusky gradient and a hint at the top. Where touches are reported,
 * `reporter` supplies callbacks that write to one line at the bottom and to the log; the pickers
 * log by themselves. Callbacks hold plain pointers to nodes that the scene owns, so they mustn't
 * outlive it. `delayedChange` takes an argument and builds its own successor, so that two scenes
 * can take turns.
 */
#include "desktop/gallery/Gallery.h"

#include "core/Utilities.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/scene/GradientLayer.h"
#include "platform/package/Log.h"
#include "ui/dialogs/MenuItemPicker.h"
#include "ui/effects/RenderCommands.h"
#include "ui/widgets/ClickableSprite.h"
#include "ui/widgets/ContextMenu.h"
#include "ui/widgets/KavoLabelTTF.h"
#include "ui/widgets/LabelTTF.h"
#include "ui/widgets/MaskingNode.h"
#include "ui/widgets/MenuItemImage.h"
#include "ui/widgets/Scale9Sprite.h"
#include "ui/widgets/TextField.h"
#include "ui/widgets/TouchableDud.h"
#include "ui/widgets/TouchableNode.h"
#include "ui/widgets/TransitionReplaceScene.h"
#include "ui/widgets/YATouchableAnimation.h"

namespace zu {
namespace {

using namespace pelio2d;

constexpr RgbColour cream{255, 226, 170};
constexpr Vec2 middle{683, 384};
constexpr auto plate = "buttons/buttonActive.png", pressedPlate = "buttons/buttonHover.png";

Label* addCaption(Node& parent, const std::string& text, const Vec2& at)
{
    // Order 10 keeps captions above the widgets, which are added at lower orders.
    return place(parent, makeLabel(text, getFont(fonts::body), 26, cream), at, 10);
}

Scene* eveningScene(const std::string& hint)
{
    Scene* scene = Scene::create();
    scene->addChild(GradientLayer::create({24, 28, 72, 255}, {120, 72, 120, 255}), -1);
    addCaption(*scene, hint, pelio2d::Director::shared().visibleArea().topCentre() - Vec2(0, 44));
    return scene;
}

/// Makes callbacks that show a text at the bottom of the scene, and log it.
auto reporter(Scene& scene)
{
    // One line serves all callbacks of a scene, so each report replaces the one before. The outer
    // lambda holds the line, the inner one also a copy of its text.
    Label* line = addCaption(scene, "", {middle.x, pelio2d::Director::shared().visibleArea().getMinY() + 44});
    return [line](const std::string& text) -> SenderCallback {
        return [line, text](Object*) {
            line->setString(text);
            logLine("%s", text.c_str());
        };
    };
}

CScale9Sprite* makePlate(const char* file, const Size& size)
{
    CScale9Sprite* sprite = CScale9Sprite::create(file);
    sprite->setPreferredSize(size);
    return sprite;
}

Scene* labels()
{
    Scene* scene = eveningScene("Outlines of 0, 2 and 6, and stacked lines");
    const std::string font = getFont(fonts::display), title = tr["MAINPAGE_TITLE"];
    float y = 660;
    // `y` drops before use, so the outlines 0, 2 and 6 stand at 520, 380 and 240.
    for (const float radius : {0.f, 2.f, 6.f})
        place(*scene, LabelTTF::create(title, font, 72, radius), {400, y -= 140});
    place(*scene,
          KavoLabelTTF::create("One label for each line,\n\nwith a gap between them, and a long line wraps.", font, 34,
                               {440, 0}, HorizontalAlignment::Centre, cream, 30),
          {720, 530});
    return scene;
}

/// Draws the debugging outlines of an animation that was drawn before it.
class Outlines : public Node {
public:
    explicit Outlines(YATouchableAnimation* animation)
    {
        // The renderer runs the command after `draw` has returned, so the lambda holds a counted
        // reference to keep the animation alive until then.
        command.init([animation = Ref(animation)](auto*) { animation->draw(); });
    }
    void draw(Renderer& renderer, const Mat4&, uint32_t) override { renderer.add(&command); }

private:
    // A member and not a local, because the renderer is given its address and still uses it after
    // `draw` has ended.
    CallbackRenderCommand command;
};

Scene* touchables()
{
    Scene* scene = eveningScene("Touch each of them");
    const auto say = reporter(*scene);
    const auto show = [&](Node* node, const std::string& name, float x) {
        place(*scene, node, {x, middle.y});
        addCaption(*scene, name, {x, 190});
    };

    ClickableSprite* bell = ClickableSprite::create("things/bell.png", say("The bell was clicked"));
    bell->addMask("things/star.png");
    // Takes the mask to be the bell's first child, so this has to follow `addMask`.
    bell->getChildren().front()->setScale(0.4f);
    show(bell, "Sprite", 270);

    TouchableNode* area = TouchableNode::create(say("The area is held"), say("The area was let go"));
    // The area has no picture to take a size from, so it gets one here.
    area->setContentSize({160, 200});
    area->showArea(true);
    show(area, "Area", 480);

    TouchableDud* flame = TouchableDud::create("story/flame", say("The flame is held"), say("The flame was let go"), 1);
    show(flame, "Animation", 690);
    // The anchor moves to the lower edge, and `y` goes down by half the height to make up for it:
    // a flame 200 high stands at 284 and spans 284 to 484, still around 384. This has to follow
    // `show`, which would set `y` back to the middle.
    flame->setAnchorPoint({0.5f, 0});
    flame->setPositionY(middle.y - flame->getContentSize().height / 2);

    YATouchableAnimation* glow = YATouchableAnimation::create("buttons/pb_glow.dud", 1);
    glow->setTouchSounds({"sounds/sfx/bell1.mp3", "sounds/sfx/bell2.mp3"});
    glow->setTouchCallback(say("The glow plays"));
    glow->setEndOnFirstFrameEnabled(true);
    glow->setDebugDrawEnabled(true);
    show(glow, "Self-playing", 900);
    // Added after the glow, so the outlines are drawn later and lie on top of it.
    scene->addChild(pooled(new Outlines(glow)));

    MenuItemImage* item = MenuItemImage::create("buttons/button_arrow.png", "buttons/button_arrow_hover.png");
    // The item is captured as a plain pointer: a counted one in its own callback would keep it
    // alive for ever.
    item->setCallback([item, report = say("The item was chosen")](Object* sender) {
        item->replaceImages("buttons/button_menu.png", "buttons/button_menu_hover.png", "");
        report(sender);
    });
    // The menu stands at the origin, so its item takes scene coordinates like the other widgets.
    place(*place(*scene, MMenu::create(), {}), item, {1110, middle.y});
    addCaption(*scene, "Menu item", {1110, 190});
    return scene;
}

Scene* ninePatches()
{
    Scene* scene = eveningScene("Two pictures, stretched");
    place(*scene, CScale9Sprite::create(plate), {280, 540});
    place(*scene, makePlate(plate, {640, 110}), {760, 540});
    place(*scene, makePlate(plate, {120, 300}), {280, 290})->setColor({140, 255, 200});
    place(*scene, makePlate("things/frame.png", {360, 300}), {620, 290});
    place(*scene, makePlate(plate, {200, 200}), {980, 290})->setOpacity(110);
    return scene;
}

Scene* masking()
{
    Scene* scene = eveningScene("Wipe the dusk away");
    MaskingNode* window = place(*scene, MaskingNode::create(1366, 768), {});
    place(*window, Sprite::create("SD/scenery/village.png"), middle);
    // Runs for the first touch and for each move. It makes a sponge at the finger, in the window's
    // own coordinates, and draws it between `maskBegin` and `maskEnd`, so that it lands in the
    // mask and not on the screen. The sponge has no parent and serves for this one wipe.
    const auto wipe = [window](Touch& touch, Event&) {
        Sprite* sponge = Sprite::create("things/light.png");
        sponge->setPosition(window->toNode(touch.location()));
        window->maskBegin();
        // With ordinary blending, four passes of a half-transparent pixel cover 1 - 0.5^4, about
        // 94 percent, so that one wipe leaves a strong mark.
        for (int layer = 0; layer < 4; ++layer)
            sponge->visit(pelio2d::Director::shared().renderer(), Mat4::identity, 0);
        window->maskEnd();
        return true;
    };
    TouchListener* listener = TouchListener::create();
    listener->moved = listener->began = wipe;
    pelio2d::Director::shared().events().add(listener, window);
    return scene;
}

Scene* delayedChange(bool isVillage)
{
    Scene* scene = gallery::sceneWith(isVillage ? "SD/scenery/village.png" : "SD/scenery/shelf.png");
    // The next scene is built at the press and not along with this one; otherwise the two would go
    // on creating each other without end. `isVillage` flips each time, so the scenes alternate.
    const auto leave = [isVillage](Object*) {
        pelio2d::Director::shared().replaceScene(TransitionReplaceScene::create(1, delayedChange(!isVillage)));
    };
    auto* item = MenuItemSprite::create(makePlate(plate, {380, 90}), makePlate(pressedPlate, {380, 90}), leave);
    const std::string text = isVillage ? "Go in after a second" : "Go out after a second";
    place(*item, makeLabel(text, fonts::bodyBold, 26, colours::white), middleOf(*item));
    scene->addChild(Menu::create({item}));
    return scene;
}

Scene* pickers()
{
    Scene* scene = eveningScene("Tick, then drag beside the list");
    // The menu is created once, together with the lambda, and both pickers share it.
    const auto add = [menu = place(*scene, MMenu::create(), {})](const char* title, int limit, float y,
                                                                 const std::vector<std::string>& texts) {
        PickerView::Cells cells;
        for (const std::string& text : texts)
            cells.push_back({{text, text}});
        const auto report = [](const PickerView::Choice& choice) { logLine("Picked %zu", choice.size()); };
        place(*menu,
              MenuItemPicker::create(makePlate(plate, {520, 100}), makePlate(pressedPlate, {520, 100}), title,
                                     fonts::display, colours::white, 36, cells, limit, report),
              {middle.x, y});
    };
    add("One colour", 1, 460, {"Red", "Yellow", "Green", "Blue"});
    add("Two animals", 2, 320, {"Fox", "Owl", "Bear", "Frog", "Horse", "Cat", "Dog", "Dolphin", "Elephant"});
    return scene;
}

Scene* contextMenu()
{
    Scene* scene = gallery::sceneWith();
    // The star turns once in 4 seconds, so a pause shows when it stops.
    place(*scene, Sprite::create("things/star.png"), {280, 560})
        ->runAction(RepeatForever::create(RotateBy::create(4, 360)));
    const Ref<ContextMenu> menu = ContextMenu::create();
    scene->addChild(menu);
    // In a corner there is room for four buttons only.
    menu->setPosition(pelio2d::Director::shared().visibleArea().topCentre() - Vec2(0, 80));
    menu->getMainButton()->setName("context-menu");
    const auto say = reporter(*scene);
    // Relies on the types following `Repeat` one by one, in the order of the names below.
    int type = ContextMenu::Repeat;
    for (const std::string name : {"repeat", "home", "sound", "settings", "help", "pause", "photo"}) {
        menu->addButton(ContextMenu::Type(type), say("Pressed " + name));
        // The new button is looked up with its type as the tag. `type` moves on only here, after
        // both uses.
        menu->getMenu()->getChildByTag(type++)->setName(name);
    }
    return scene;
}

Scene* textFields()
{
    Scene* scene = eveningScene("Tap a line and type");
    const auto add = [scene](const std::string& placeholder, float y, bool overflows) {
        constexpr Size size{520, 56};
        // The backing is 26 wider and 12 higher than the field, a margin of 13 and 6 on each side:
        // it starts at 410 = 423 - 13, and its height of 68 is centred on `y` by the 34.
        place(*scene, GradientLayer::create({255, 255, 255, 255}, {255, 236, 200, 255}), {410, y - 34})
            ->setContentSize(size + Size(26, 12));
        TextField* field = place(*scene, TextField::create("", getFont(fonts::body), 36, overflows), {423, y});
        // Makes `y` the middle of the field, which the backing counts on.
        field->setAnchorPoint({0, 0.5f});
        field->setSize(size);
        field->setPlaceHolder(placeholder);
        return field;
    };
    TextField* name = add("Your name, in capitals", 480, false);
    name->setUppercase(true);
    name->setMaxLength(12);
    add("A wish of any length", 360, true);
    add("A secret", 240, false)->setPasswordMode(true);
    return scene;
}

// `delayedChange` needs its argument, so a lambda serves as the maker of that entry.
const gallery::Entry entries[] = {
    {"labels", "Labels with an outline and a shade, and stacked lines", labels},
    {"touchables", "Sprites, areas, animations and an item that report touches", touchables},
    {"nine-patches", "Pictures stretched without distorting their borders", ninePatches},
    {"masking", "The village through a mask that the finger draws", masking},
    {"delayed-change", "A plain change of scenes after a delay", [] { return delayedChange(true); }},
    {"pickers", "Scrolling lists with a single and a multiple choice", pickers},
    {"context-menu", "The fan of buttons that pauses a game", contextMenu},
    {"text-fields", "Text inputs that move the scene for the keyboard", textFields},
};

} // namespace
} // namespace zu
