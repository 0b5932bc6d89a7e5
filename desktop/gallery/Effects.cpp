/*
 * Builds five gallery scenes: lights over a village, hills that can be touched, drawing by finger,
 * a lantern on a rope and shapes with soft edges. Each starts from a scenery with a hint, and all
 * but the last follow the finger through one shared listener helper, which passes on where it was
 * and where it is. The scenes' callbacks run long after their builders have returned, so they
 * capture by value and keep changing state behind a shared pointer.
 */
#include "desktop/gallery/Gallery.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/Listener.h"
#include "platform/engine/render/Outline.h"
#include "platform/engine/text/TextLabel.h"
#include "platform/engine/widgets/LabelMenuItem.h"
#include "platform/engine/widgets/Menu.h"
#include "platform/package/Log.h"
#include "ui/effects/Primitives.h"
#include "ui/effects/SmoothDrawNode.h"
#include "ui/effects/Springs.h"
#include "ui/effects/TriSprite.h"
#include "ui/effects/lights/Light.h"
#include "ui/effects/lights/LightNode.h"

using namespace pelio2d;

namespace {

const char* const nightSky = "SD/scenery/sky.png";
constexpr FloatColour candlelight{1, 0.66f, 0.14f, 1}, moonlight{0.75f, 0.85f, 1, 1};

TextLabel* makeLabel(const std::string& text)
{
    TextLabel* label = TextLabel::create(text, "zufonts/story-regular.ttf", 32);
    label->setFillColor({255, 226, 170, 255});
    label->setShadow({2, -2}, 0.8f, 2);
    return label;
}

Scene* sceneWithHint(const std::string& scenery, const std::string& hint)
{
    Scene* scene = gallery::sceneWith(scenery);
    TextLabel* label = makeLabel(hint);
    label->setPosition(Director::shared().visibleArea().topCentre() - Vec2(0, 44));
    // Above what the scenes below add, which goes up to 20 for the lantern.
    scene->addChild(label, 100);
    return scene;
}

Sprite* addPicture(Node& parent, const std::string& file, const Vec2& place, float scale, int z)
{
    Sprite* sprite = Sprite::create(file);
    sprite->setPosition(place);
    sprite->setScale(scale);
    parent.addChild(sprite, z);
    return sprite;
}

/// Calls the function when a finger lands and whenever it moves, with where it was and where it is.
TouchListener* onFinger(Node& owner, const std::function<void(Vec2 from, Vec2 to)>& function)
{
    TouchListener* listener = TouchListener::create();
    // A landing passes the same place twice, so a function that works with the difference sees no
    // movement.
    listener->began = [=](Touch& touch, Event&) {
        function(touch.location(), touch.location());
        return true;
    };
    listener->moved = [=](Touch& touch, Event&) { function(touch.previousLocation(), touch.location()); };
    Director::shared().events().add(listener, &owner);
    // Callers may still replace or add handlers on the returned listener, as the hills and the
    // swing do.
    return listener;
}

/// The rotation of a node whose x axis points this way.
float rotationAlong(const Vec2& direction)
{
    // The minus turns the counter-clockwise angle of atan2 into a clockwise one in degrees:
    // straight up, (0, 1), gives -90.
    return -std::atan2(direction.y, direction.x) * 180 / float(M_PI);
}

Scene* makeLights()
{
    using namespace zu::Lights;
    Scene* scene = sceneWithHint("SD/scenery/village.png", "Carry the lantern through the village");
    LightNode* night = LightNode::create(10);
    night->setDarkness(130);
    night->setDarknessColor({0.01f, 0.01f, 0.06f, 1});
    scene->addChild(night, 10);

    // The light is made for the night but hung under the parent, so it moves along with that node.
    // Capturing by reference will do, as this is called only before the function returns.
    const auto addGlow = [&](Node& parent, const Vec2& place, float radius, FloatColour colour, float intensity) {
        Light* light = RadialLight::create(night);
        light->setPosition(place);
        light->setDistance(radius);
        light->setColor(colour);
        light->setIntensity(intensity);
        parent.addChild(light);
    };
    const Vec2 moon(1135, 626);
    addGlow(*scene, moon, 170, moonlight, 0.33f);
    for (const Vec2 lantern : {Vec2(411, 205), {462, 193}, {515, 204}, {857, 204}, {911, 189}, {963, 202}})
        addGlow(*scene, lantern, 52, candlelight, 0.85f);

    // A beam opens behind its node, so the node stands before the moon, on an arm that turns.
    Node* arm = Node::create();
    arm->setPosition(moon);
    scene->addChild(arm);
    Light* beam = SpotLight::create(night);
    beam->setDistance(1500);
    // Along the arm's x axis, which is turned towards the finger, so the node stands 205 from the
    // moon on the finger's side.
    beam->setPositionX(205);
    beam->setScaleY(0.3f);
    beam->setColor(moonlight);
    beam->setIntensity(0.03f);
    arm->addChild(beam);

    // Carries only the glow. The picture of the lantern is a child of the scene instead, at order
    // 20 and so above the night at 10; both must be moved together.
    Node* hand = Node::create();
    scene->addChild(hand);
    addGlow(*hand, {}, 300, candlelight, 0.52f);
    Sprite* lantern = addPicture(*scene, "things/lantern.png", {}, 0.4f, 20);
    const auto follow = [=](Vec2, Vec2 finger) {
        hand->setPosition(finger);
        lantern->setPosition(finger);
        arm->setRotation(rotationAlong(finger - moon));
    };
    // Puts glow, picture and beam in place before the first touch. The first argument is not used.
    follow({}, {683, 240});
    onFinger(*scene, follow);
    return scene;
}

/// Of the mesh's outline above the point, in its parent's space.
Vec2 summitAbove(TriSprite& mesh, const Vec2& point)
{
    const Vec2 inside = point - mesh.getPosition();
    std::vector<MathOperations::Collision> crossings;
    // Looks straight up for 1000 units; an outline farther away is not met.
    mesh.updateCollisionPoints(crossings, inside, inside + Vec2(0, 1000));
    // Starting from the point itself, the result is never lower than it: without a crossing above,
    // it is the point, and of several crossings the highest wins.
    Vec2 summit = point;
    for (const auto& crossing : crossings)
        if (crossing.point.y > summit.y)
            summit = crossing.point;
    return summit;
}

Scene* makeHills()
{
    // From the farthest to the nearest.
    static const std::pair<const char*, float> places[] = {{"5_1", 0},    {"5_2", 1437}, {"4", 1590},   {"3_1", 0},
                                                           {"3_2", 1996}, {"3_3", 3368}, {"2_1", 0},    {"2_2", 2321},
                                                           {"2_3", 2775}, {"2_4", 4166}, {"1_1", 1439}, {"1_2", 1892},
                                                           {"1_3", 2589}, {"1_4", 2944}, {"1_5", 3504}};
    // The land is 5464 wide before scaling and 4371.2 after.
    constexpr float scale = 0.8f, landWidth = 5464 * scale;
    const Rect visible = Director::shared().visibleArea();

    Scene* scene = sceneWithHint(nightSky, "Touch a hill or a house to put a star on it. Drag to travel");
    Node* land = Node::create();
    land->setScale(scale);
    land->setPosition(-1000, visible.getMinY());
    scene->addChild(land);
    std::vector<TriSprite*> nearestFirst;
    for (const auto& [name, x] : places) {
        // A mesh that can't be made is left out, and the others still appear.
        if (TriSprite* mesh = TriSprite::create(std::string("TriSprites/") + name + ".tri", 1)) {
            mesh->setName(name);
            mesh->setPositionX(x);
            land->addChild(mesh);
            // Put in front, against the order of drawing, so that the first hit in a search is the
            // nearest mesh.
            nearestFirst.insert(nearestFirst.begin(), mesh);
        }
    }

    TouchListener* listener = onFinger(*scene, [=](Vec2 from, Vec2 to) {
        // Neither end of the land may come into view: with the right edge of the screen at 1366, x
        // stays between -3005.2 and 0. The clamp needs a lower bound that isn't above the upper,
        // so the land must reach at least as far as that edge.
        land->setPositionX(std::clamp(land->getPositionX() + to.x - from.x, visible.getMaxX() - landWidth, 0.f));
    });
    // Shared by the two handlers below: one writes where the finger landed, the other reads it
    // when the finger lifts.
    const auto landed = std::make_shared<Vec2>();
    // Takes the place of the helper's own handler, which would only have moved the land by
    // nothing.
    listener->began = [=](Touch& touch, Event&) {
        *landed = touch.location();
        return true;
    };
    listener->ended = [=](Touch& touch, Event&) {
        const auto touched = std::find_if(nearestFirst.begin(), nearestFirst.end(), [&](TriSprite* mesh) {
            return mesh->isInside(mesh->toNode(touch.location()));
        });
        // A finger lifted more than 20 from where it landed has dragged the land and leaves no
        // star. After a drag of 15 the land has moved a little and the star is still set.
        if (touched == nearestFirst.end() || landed->distance(touch.location()) > 20)
            return;
        logLine("Touched the mesh %s", (*touched)->getName().c_str());
        // In the land's space, since the star becomes its child and travels with it. It starts
        // under the finger and glides to 22 above the summit.
        const Vec2 point = land->toNode(touch.location());
        addPicture(*land, "things/star.png", point, 0.5f, 1)
            ->runAction(Eased::create(MoveTo::create(0.4f, summitAbove(**touched, point) + Vec2(0, 22)), SineOut));
    };
    return scene;
}

Scene* makeDrawing()
{
    Scene* scene = sceneWithHint(nightSky, "Draw on the sky");
    ShapeNode* smooth = zu::SmoothDrawNode::create(2);
    ShapeNode* glitter = zu::SmoothDrawNodeWithTexture::create("map/brush.png", 2);
    // If either brush can't be made, only the sky and the hint are shown.
    if (!smooth || !glitter)
        return scene;
    // Added first, so that smooth strokes lie over the glitter, whichever was drawn later.
    scene->addChild(glitter);
    scene->addChild(smooth);

    // The finger and the tools hold the same pointer, so choosing a tool changes the brush of the
    // next segment, even though the lambdas capture by value.
    const auto brush = std::make_shared<ShapeNode*>(smooth);
    onFinger(*scene, [=](Vec2 from, Vec2 to) {
        (*brush)->drawSegment(from, to, *brush == smooth ? 9 : 26, {0.99f, 0.96f, 0.85f, 1});
    });

    const std::pair<const char*, std::function<void()>> tools[] = {
        {"Moonlight", [=] { *brush = smooth; }},
        {"Glitter", [=] { *brush = glitter; }},
        {"Wipe", [=] { smooth->clear(), glitter->clear(); }}};
    Menu* menu = Menu::create();
    menu->setPosition(0, Director::shared().visibleArea().getMinY() + 44);
    float x = 683 - 240;
    for (const auto& [name, use] : tools) {
        // The loop's name is a structured binding, which C++17 doesn't let a lambda capture
        // directly; the initialiser makes a copy, which also outlasts the table.
        MenuItem* item = LabelMenuItem::create(makeLabel(name), [use = use](auto&&...) { use(); });
        // The exchange hands over the present x and stores the next, so the items stand at 443,
        // 683 and 923.
        item->setPosition(std::exchange(x, x + 240), 0);
        menu->addChild(item);
    }
    scene->addChild(menu, 1);
    return scene;
}

/// Draws soft primitives, which leave the GL state to their caller.
class Sketch : public Node, public zu::CustomDrawInterface {
public:
    explicit Sketch(std::function<void()> drawing) : drawing(std::move(drawing)) {}

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override
    {
        // Both bases are involved: the node's draw is passed on to that of the interface.
        CustomDrawInterface::draw(renderer, transform, flags);
    }
    void customDraw(const Mat4& transform) override
    {
        // The drawing function is given no transform, so it must be in place before the call.
        useVertexColours(transform);
        drawing();
    }

private:
    std::function<void()> drawing;
};

void drawSoftLine(const std::vector<Vec2>& points, float width, float feather, const FloatColour& colour)
{
    zu::Primitives::drawLine(width, feather, 0, int(points.size()), points.data(), colour);
}

/// A lantern on a rope of springs. While a finger holds the lantern, it is pinned there.
class Swing : public Node {
public:
    explicit Swing(const Vec2& hook)
    {
        world.gravity = 8;
        world.relax = true;
        // The weight none pins the hook, as it later pins a held lantern. The hook stays the first
        // point, and its weight is not changed afterwards.
        PPe::Point* above = &world.add(PPe::Point(hook.x, hook.y, PPe::none));
        // Fourteen knots 22 apart make a rope of 308, each joined to the one above it.
        for (int knot = 1; knot <= 14; ++knot) {
            PPe::Point& point = world.add(PPe::Point(hook.x, hook.y - 22.f * float(knot), knotWeight, drag));
            world.add(PPe::Join(*above, point));
            above = &point;
        }
        // Asks for the knots at each drawing, so the line follows the simulation.
        addChild(pooled(new Sketch([this] { drawSoftLine(knots(), 2, 2, {0.78f, 0.58f, 0.36f, 1}); })));
        lantern = addPicture(*this, "things/lantern.png", {}, 0.7f, 1);
        // Near the top of the picture, so that the lantern hangs and turns from the end of the
        // rope.
        lantern->setAnchorPoint({0.5f, 0.93f});

        TouchListener* listener = onFinger(*this, [this, hook](Vec2, Vec2 finger) {
            const Vec2 reach = finger - hook;
            // Holds the lantern within 310 of the hook, just over the rope's length: a reach of
            // 620 is halved, while one of 200 gets the factor 1 and stays. The lower limit also
            // prevents a division by zero when the finger is on the hook.
            const Vec2 place = hook + reach * (310 / std::max(reach.length(), 310.f));
            *world.points.back() = PPe::Point(place.x, place.y, PPe::none, drag);
        });
        // With its weight back the knot falls and swings again. A cancelled touch has to do this
        // too, or the lantern would stay hanging in the air.
        listener->ended = listener->cancelled = [this](Touch&, Event&) { world.points.back()->weight = knotWeight; };
        startUpdates();
    }

    void update(float seconds) override
    {
        // The simulation advances in fixed steps, whatever the frame rate, and the remainder waits
        // for the next frame: 0.02 s makes two steps and leaves about 0.0033 s. Counting at most
        // 0.1 s of a frame keeps a long pause from causing a burst of more than about twelve
        // steps.
        for (due += std::min(seconds, 0.1f); due >= step; due -= step)
            world.update();
        const std::vector<Vec2> rope = knots();
        lantern->setPosition(rope.back());
        // Tilts the lantern along with the rope: pulled 120 to the right of the hook, it gets -10
        // degrees, which is counter-clockwise.
        lantern->setRotation((rope.front().x - rope.back().x) / 12);
    }

private:
    // From the hook to the lantern, in the order in which the constructor added them; the update
    // relies on this for front and back.
    std::vector<Vec2> knots() const
    {
        std::vector<Vec2> places;
        for (const auto& point : world.points)
            places.emplace_back(point->getX(), point->getY());
        return places;
    }

    // Weight and drag serve both for building the rope and for the last knot around a grab, so
    // that letting go restores it as it was.
    static constexpr float step = 1 / 120.f, knotWeight = 1, drag = 0.008f;
    PPe::World world;
    Sprite* lantern;
    // Time not simulated yet; less than one step once an update is done.
    float due = 0;
};

Scene* makeRope()
{
    Scene* scene = sceneWithHint("SD/scenery/village.png", "Pull the lantern aside and let it go");
    const Vec2 hook(683, Director::shared().visibleArea().getMaxY() - 120);
    scene->addChild(pooled(new Swing(hook)));
    addPicture(*scene, "things/star.png", hook, 0.45f, 1);
    return scene;
}

// Points every 20 units from -20 to 1380. The length is that of one radian, not of a whole wave:
// 48 gives crests about 302 apart.
std::vector<Vec2> wave(float height, float swell, float length, float shift)
{
    std::vector<Vec2> points;
    for (float x = -20; x < 1400; x += 20)
        points.emplace_back(x, height + swell * std::sin(x / length + shift));
    return points;
}

/// A lighthouse by the sea, of nothing but soft circles, trapezoids and lines.
Scene* makePrimitives()
{
    using zu::Primitives::Circle;
    using zu::Primitives::Trapezoid;
    constexpr FloatColour cream{0.98f, 0.94f, 0.8f, 1}, red{0.69f, 0.28f, 0.18f, 1}, rock{0.13f, 0.12f, 0.28f, 1};
    // A slice of the tower, symmetrical about x = 380. The second and fourth numbers are half
    // widths: 66 and 59 make it 132 wide at the bottom and 118 at the top.
    const auto slice = [](float bottom, float lower, float top, float upper, const FloatColour& colour) {
        return Trapezoid({{{380 - lower, bottom}, {380 + lower, bottom}, {380 - upper, top}, {380 + upper, top}}},
                         colour, 2);
    };
    const std::vector<Circle> glows{{{1120, 570}, 40, 130, {0.3f, 0.29f, 0.25f, 0.3f}},
                                    {{1120, 570}, 50, 8, cream},
                                    {{380, 488}, 20, 120, {0.6f, 0.45f, 0.2f, 0.5f}}};
    // The beam comes first, so the tower is drawn over its narrow end.
    const std::vector<Trapezoid> shapes{
        {{{{400, 484}, {1420, 300}, {400, 492}, {1420, 470}}}, {0.26f, 0.21f, 0.1f, 0.12f}, 30},
        slice(60, 230, 190, 110, rock),
        slice(190, 66, 255, 59, red),
        slice(255, 59, 320, 52, cream),
        slice(320, 52, 385, 45, red),
        slice(385, 45, 450, 38, cream),
        slice(462, 28, 514, 28, {1, 0.85f, 0.5f, 1}),
        slice(450, 46, 462, 54, rock),
        slice(514, 46, 556, 3, red)};

    Scene* scene = sceneWithHint(nightSky, "Circles, trapezoids and lines with soft edges");
    scene->addChild(pooled(new Sketch([=] {
        // Painted from back to front: far water, glows, beam and tower, and last the near waves,
        // which run across the foot of the rock.
        drawSoftLine(wave(100, 3, 90, 0), 70, 6, {0.17f, 0.22f, 0.47f, 1});
        for (const Circle& circle : glows)
            circle.draw();
        for (const Trapezoid& shape : shapes)
            shape.draw();
        for (const float row : {0, 1, 2}) {
            // The rows lie at 125, 80 and 35, each darker than the one before. The shift of 2 per
            // row keeps their crests from lining up.
            const float height = 125 - 45 * row;
            drawSoftLine(wave(height - 40, 9, 48, 2 * row), 40, 2,
                         {0.15f - 0.03f * row, 0.21f - 0.04f * row, 0.45f, 1});
            // Same swell, length and shift as the broad band 40 below, so this thin bright line
            // follows its crests.
            drawSoftLine(wave(height, 9, 48, 2 * row), 1, 5, {0.4f, 0.5f, 0.7f, 0.7f});
        }
    })));
    return scene;
}

// A new scene needs a row here, since nothing else refers to the builders.
const gallery::Entry entries[] = {
    {"lights", "The village under radial lights and a spot light that follow the finger", makeLights},
    {"hills", "Mesh sprites that know when they are touched", makeHills},
    {"drawing", "Finger drawing with a smooth and a textured brush", makeDrawing},
    {"rope", "A lantern on a swinging rope of springs", makeRope},
    {"primitives", "Circles, trapezoids and lines with soft edges", makePrimitives}};

} // namespace
