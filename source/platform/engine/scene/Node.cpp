/*
 * Runs the tree of a scene: children come and go, enter and leave with their parent, follow its
 * transform and are drawn by z. Setters mark the local matrix or the order as stale, and the next
 * reader renews it; colour and opacity are passed down at once. A parentless node that another
 * node's `draw` visits becomes its guest, linked by plain pointers on both sides that must be
 * undone together. Hooks may remove nodes, so entry and exit walk a copy of the child list and
 * check the parent again.
 */
#include "platform/engine/scene/Node.h"

#include "platform/engine/actions/Action.h"
#include "platform/engine/actions/RunningActions.h"
#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/GlThread.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/render/ProgramState.h"

#include <algorithm>

namespace pelio2d {

namespace {

// Shared by all nodes and not reset between frames, so that stamps taken in one frame show the
// order of drawing.
uint64_t visits = 0;
// A child that is removed and added again gets a new number and goes behind its equals.
uint32_t arrivals = 0;

// The node whose `draw` is under way: it hosts the parentless nodes that are visited meanwhile.
Node* drawing = nullptr;

} // namespace

// The state that few nodes need, allocated on demand.
struct Node::Rare {
    RunningActions actions;
    // The place in the scheduler's list, valid while `acts` is set.
    std::list<Node*>::iterator actor;
    bool acts = false;

    // Mirrors an entry in the host's `hosted`. Neither side owns the other, so whichever node dies
    // first clears the link.
    Node* host = nullptr;
    // Of the host and of this node's surroundings, when it was drawn last.
    Mat4 hostTransform, surroundings;
    std::vector<Node*> hosted;
};

Node* Node::create()
{
    auto* node = pooled(new Node);
    return node->init() ? node : nullptr;
}

Node::Node() : ownScheduler(&Director::shared().scheduler()) {}

Node::~Node()
{
    PELIO_ASSERT_GL_THREAD();
    for (const auto& child : children) {
        // A child that is also held elsewhere lives on, so it leaves now and forgets a parent that
        // is about to vanish.
        child->leave();
        child->parent = nullptr;
    }
    // The update function captures a plain `this` and must not outlast the node.
    ownScheduler->removeAll(this);
    if (listening)
        Director::shared().events().removeOf(*this);
    if (!rarePart)
        return;
    if (rarePart->acts)
        ownScheduler->removeActor(rarePart->actor);
    // `leaveHost` would erase from the very list that is walked here, so the guests' side is
    // cleared directly.
    for (Node* guest : rarePart->hosted)
        guest->rarePart->host = nullptr;
    leaveHost();
}

Node::Rare& Node::rare()
{
    if (!rarePart)
        rarePart = std::make_unique<Rare>();
    return *rarePart;
}

void Node::addChild(Node* child)
{
    // A null child is passed on, so that the last form alone refuses it.
    addChild(child, child ? child->z : 0);
}

void Node::addChild(Node* child, int z, int tag)
{
    if (child)
        child->tag = tag;
    addChild(child, z);
}

void Node::addChild(Node* child, int z, const std::string& name)
{
    if (child)
        child->name = name;
    addChild(child, z);
}

/// Whether this is that node or lies below it.
bool Node::isWithin(const Node& node) const
{
    // The walk starts at this node, so a node counts as within itself and `addChild` refuses to
    // add it to itself.
    const Node* at = this;
    while (at && at != &node)
        at = at->parent;
    return at;
}

Node& Node::top()
{
    Node* at = this;
    while (at->parent)
        at = at->parent;
    return *at;
}

void Node::addChild(Node* child, int z)
{
    PELIO_ASSERT_GL_THREAD();
    // Null is ruled out before the child is used. Adding an ancestor would close a ring in which
    // the walks upwards don't end, and a child that has a parent must be removed from it first.
    if (!PELIO_CHECK(child != nullptr && !isWithin(*child)) || !PELIO_CHECK(child->parent == nullptr))
        return;

    // From now on the way up leads through the parent, so the tie to a host ends.
    child->leaveHost();
    // A document may become part of a node that it shows.
    if (isShownIn(*child))
        top().leaveHost();
    child->parent = this;
    child->z = z;
    child->arrival = ++arrivals;
    // Adding with rising z needs no sort. A 3 after a 5 sets the mark; a 5 after a 5 doesn't, as
    // the later arrival belongs behind.
    childrenUnsorted |= !children.empty() && children.back()->z > z;
    children.push_back(child);
    // Passed on before the entrance, so that `onEnter` finds the displayed values that hold under
    // this parent.
    child->updateDisplayedOpacity(opacityForChildren());
    child->updateDisplayedColor(colourForChildren());
    if (running)
        enterChild(*child);
}

void Node::removeFromParent()
{
    removeFromParentAndCleanup(true);
}

void Node::removeFromParentAndCleanup(bool cleanup)
{
    if (parent)
        parent->removeChild(this, cleanup);
}

void Node::removeChild(Node* child, bool cleanup)
{
    if (!child || child->parent != this)
        return;
    // The hooks may drop the last other reference to the child.
    const Ref<Node> alive(child);
    child->leave();
    if (cleanup)
        child->cleanUp();
    // A hook may have removed the child already, or it may have a new parent by now.
    if (child->parent == this)
        detach(*child);
}

void Node::removeChildByTag(int tag, bool cleanup)
{
    removeChild(getChildByTag(tag), cleanup);
}

void Node::removeChildByName(const std::string& name, bool cleanup)
{
    removeChild(getChildByName(name), cleanup);
}

void Node::removeAllChildren()
{
    removeAllChildrenWithCleanup(true);
}

void Node::removeAllChildrenWithCleanup(bool cleanup)
{
    // A copy, not the list itself: the hooks may change `children` during the loop, and the copied
    // references keep the nodes alive.
    const auto leaving = getChildren();
    for (const auto& child : leaving) {
        if (child->parent != this)
            continue;
        child->leave();
        if (cleanup)
            child->cleanUp();
    }
    // Last first: nothing needs to move up.
    for (auto child = leaving.rbegin(); child != leaving.rend(); ++child)
        if ((*child)->parent == this)
            detach(**child);
}

// The reference goes to the pool: the child may be in the middle of its own visit or callback.
void Node::detach(Node& child)
{
    PELIO_ASSERT_GL_THREAD();
    // Searched from the back, which finds the child at once when the children go last first.
    const auto place = std::find(children.rbegin(), children.rend(), &child);
    child.autorelease();
    // Makes up for the count that the pool takes off later. A child held here alone goes from 1 to
    // 2, back to 1 when its entry is erased, and ends with the pool.
    child.retain();
    child.parent = nullptr;
    // `base()` points one behind the element of a reverse iterator, so a step further makes it
    // point at the child.
    children.erase(std::next(place).base());
}

const std::vector<Ref<Node>>& Node::getChildren()
{
    sortChildren();
    return children;
}

// Looks at direct children, not deeper; of several with the tag the first in drawing order wins.
Node* Node::getChildByTag(int tag)
{
    for (const auto& child : getChildren())
        if (child->tag == tag)
            return child;
    return nullptr;
}

Node* Node::getChildByName(const std::string& name)
{
    for (const auto& child : getChildren())
        if (child->name == name)
            return child;
    return nullptr;
}

void Node::setZ(int value)
{
    // The arrival stays as it is, so among equals the node takes its place by the time of adding.
    z = value;
    if (parent)
        parent->childrenUnsorted = true;
}

void Node::sortChildren()
{
    if (!std::exchange(childrenUnsorted, false))
        return;
    // `std::sort` may swap equals, so the arrival settles them and keeps the order of adding.
    std::sort(children.begin(), children.end(), [](const Ref<Node>& a, const Ref<Node>& b) {
        return a->z != b->z ? a->z < b->z : a->arrival < b->arrival;
    });
}

void Node::setPosition(const Vec2& point)
{
    position = point;
    localDirty = true;
}

void Node::setPosition(float x, float y)
{
    setPosition(Vec2(x, y));
}

void Node::setPositionX(float x)
{
    setPosition(Vec2(x, position.y));
}

void Node::setPositionY(float y)
{
    setPosition(Vec2(position.x, y));
}

void Node::setContentSize(const Size& size)
{
    contentSize = size;
    localDirty = true;
}

void Node::setAnchorPoint(const Vec2& fraction)
{
    anchor = fraction;
    localDirty = true;
}

Vec2 Node::getAnchorPointInPoints() const
{
    return {anchor.x * contentSize.width, anchor.y * contentSize.height};
}

void Node::setScale(float factor)
{
    setScale(factor, factor);
}

void Node::setScale(float x, float y)
{
    scale = {x, y};
    localDirty = true;
}

void Node::setScaleX(float factor)
{
    setScale(factor, scale.y);
}

void Node::setScaleY(float factor)
{
    setScale(scale.x, factor);
}

void Node::setRotation(float degrees)
{
    rotation = degrees;
    localDirty = true;
}

void Node::setIgnoresAnchor(bool on)
{
    anchorIgnored = on;
    localDirty = true;
}

const Node::Local& Node::toParent() const
{
    // Clears the mark while reading it, so the matrix is computed once after a change, however
    // many setters ran.
    if (!std::exchange(localDirty, false))
        return local;
    float c = 1, s = 0;
    if (rotation != 0) {
        const float angle = rotation * float(M_PI / 180);
        c = std::cos(angle);
        s = std::sin(angle);
    }
    // Clockwise: at 90 degrees the x axis points down, to (0, -1), and the y axis to the right, to
    // (1, 0), each times its scale.
    local.xAxis = Vec2(c, -s) * scale.x;
    local.yAxis = Vec2(s, c) * scale.y;
    const Vec2 pivot = anchorIgnored ? Vec2() : getAnchorPointInPoints();
    // Places the lower left corner so that the pivot lands on `position`. At (100, 50) with a size
    // of 40 by 20, the anchor in the middle and scale 2, the origin is (60, 30).
    local.origin = position - local.xAxis * pivot.x - local.yAxis * pivot.y;
    return local;
}

Mat4 Node::nodeToParent() const
{
    const auto& [x, y, origin] = toParent();
    // Column by column: x axis, y axis, an untouched z axis, then the origin.
    return {{x.x, x.y, 0, 0, y.x, y.y, 0, 0, 0, 0, 1, 0, origin.x, origin.y, 0, 1}};
}

Mat4 Node::nodeToWorld() const
{
    if (parent)
        return parent->nodeToWorld() * nodeToParent();
    // Read from the right: to where the node was drawn last, back into the host's space of that
    // moment, then out through the host as it lies now. The guest so follows a host that has moved
    // since.
    if (const Node* around = host())
        return around->nodeToWorld() * rarePart->hostTransform.inverse() * rarePart->surroundings * nodeToParent();
    return nodeToParent();
}

Rect Node::getBoundingBox() const
{
    return nodeToParent().transform(Rect({}, contentSize));
}

Vec2 Node::toWorld(const Vec2& point) const
{
    return nodeToWorld().transform(point);
}

Vec2 Node::toNode(const Vec2& worldPoint) const
{
    const Mat4 world = nodeToWorld();
    // A node that is scaled to nothing is nowhere near a finger.
    if (world.m[0] * world.m[5] == world.m[1] * world.m[4])
        return {HUGE_VALF, HUGE_VALF};
    return world.inverse().transform(worldPoint);
}

Vec2 Node::toNodeFromAnchor(const Vec2& worldPoint) const
{
    return toNode(worldPoint) - getAnchorPointInPoints();
}

void Node::setOpacity(uint8_t value)
{
    opacity = value;
    // A node without a parent takes 255, which leaves its own value as it is.
    updateDisplayedOpacity(parent ? parent->opacityForChildren() : 255);
}

void Node::setColor(const RgbColour& value)
{
    colour = value;
    updateDisplayedColor(parent ? parent->colourForChildren() : RgbColour(255, 255, 255));
}

void Node::setCascadesOpacity(bool on)
{
    opacityCascades = on;
    // With the cascade switched off the children are told 255 and show their own values again.
    for (const auto& child : children)
        child->updateDisplayedOpacity(opacityForChildren());
}

void Node::setCascadesColor(bool on)
{
    colourCascades = on;
    for (const auto& child : children)
        child->updateDisplayedColor(colourForChildren());
}

void Node::updateDisplayedOpacity(uint8_t parentOpacity)
{
    // Rounds down: 128 under 128 shows as 64. The result is handed on, so the product builds up
    // along the cascade.
    shownOpacity = opacity * parentOpacity / 255;
    if (opacityCascades)
        for (const auto& child : children)
            child->updateDisplayedOpacity(shownOpacity);
}

void Node::updateDisplayedColor(const RgbColour& parentColour)
{
    shownColour =
        RgbColour(colour.r * parentColour.r / 255, colour.g * parentColour.g / 255, colour.b * parentColour.b / 255);
    if (colourCascades)
        for (const auto& child : children)
            child->updateDisplayedColor(shownColour);
}

void Node::setProgramState(ProgramState* value)
{
    state = value;
}

ProgramState* Node::programState() const
{
    return state;
}

void Node::onEnter()
{
    // Set before anything else runs, so that a child added meanwhile enters through `addChild`;
    // the loop below then skips it as running.
    running = true;
    exitStarted = false;
    awake = true;
    guarded("resume", [&] { resume(); });
    const auto entering = getChildren();
    for (const auto& child : entering)
        if (child->parent == this && !child->running)
            enterChild(*child);
}

// A parent that has not heard the end of its own entrance tells its children with it.
void Node::enterChild(Node& child)
{
    const Ref<Node> alive(&child);
    child.startEntrance();
    if (entranceFinished && child.parent == this)
        child.finishEntrance();
}

void Node::enter()
{
    const Ref<Node> alive(this);
    startEntrance();
    finishEntrance();
}

void Node::startEntrance()
{
    if (!running)
        guarded("onEnter", [&] { onEnter(); });
}

void Node::finishEntrance()
{
    if (running && !entranceFinished)
        guarded("onEnterTransitionDidFinish", [&] { onEnterTransitionDidFinish(); });
}

void Node::onEnterTransitionDidFinish()
{
    // Set before the children are told: one added by their hooks gets its second hook from
    // `enterChild`, and `finishEntrance` keeps it from coming twice.
    entranceFinished = true;
    const auto entered = getChildren();
    for (const auto& child : entered)
        if (child->parent == this)
            child->finishEntrance();
}

void Node::onExitTransitionDidStart()
{
    // Set here as well, for callers that run the hook without `startExit`.
    exitStarted = true;
    const auto told = getChildren();
    for (const auto& child : told)
        if (child->parent == this)
            child->startExit();
}

void Node::onExit()
{
    // Cleared first, so that a child added by the hooks below doesn't enter a node that is on its
    // way out.
    running = false;
    entranceFinished = false;
    guarded("pause", [&] { pause(); });
    awake = false;
    const auto leaving = getChildren();
    for (const auto& child : leaving)
        if (child->parent == this)
            child->exitOnce();
}

void Node::leave()
{
    const Ref<Node> alive(this);
    startExit();
    exitOnce();
}

void Node::startExit()
{
    // The flag is up before the hook runs, so a hook that leads back here isn't called again.
    if (running && !std::exchange(exitStarted, true))
        guarded("onExitTransitionDidStart", [&] { onExitTransitionDidStart(); });
}

// A node may remove itself, or be removed by its parent, in its own `onExit`.
void Node::exitOnce()
{
    // `running` alone is not enough: an override may remove the node before it calls the base
    // class, which clears that flag.
    if (!running || exiting)
        return;
    const Ref<Node> alive(this);
    exiting = true;
    guarded("onExit", [&] { onExit(); });
    exiting = false;
}

void Node::cleanUp()
{
    stopActions();
    ownScheduler->removeAll(this);
    const auto cleaned = children;
    for (const auto& child : cleaned)
        child->cleanUp();
}

void Node::startUpdates()
{
    ownScheduler->addUpdate(this, [this](float seconds) { update(seconds); });
}

void Node::stopUpdates()
{
    ownScheduler->removeUpdate(this);
}

void Node::schedule(const std::string& name, float seconds, std::function<void(float)> function)
{
    ownScheduler->addTimer(this, name, seconds, std::move(function));
}

void Node::unschedule(const std::string& name)
{
    ownScheduler->removeTimer(this, name);
}

void Node::runAction(Action* action)
{
    PELIO_ASSERT_GL_THREAD();
    if (!PELIO_CHECK(action != nullptr))
        return;
    const Ref<Action> alive(action);
    // An action has one target at a time, so it is taken off the former one first; `alive` keeps
    // it through that.
    if (Node* before = action->target())
        before->stopAction(action);

    Rare& mine = rare();
    mine.actions.run(*action, *this);
    // The node registers with the scheduler once; further actions join the list that is stepped
    // already.
    if (!std::exchange(mine.acts, true))
        mine.actor = ownScheduler->addActor(*this);
}

void Node::stopAction(Action* action)
{
    if (rarePart && action)
        rarePart->actions.stop(*action);
}

void Node::stopActions()
{
    // The node stays registered even with nothing left to run; the next `stepActions` finds the
    // count at 0 and signs it off.
    if (rarePart)
        rarePart->actions.stopAll();
}

int Node::runningActionCount() const
{
    return rarePart ? rarePart->actions.count() : 0;
}

void Node::stepActions(float seconds)
{
    rarePart->actions.step(*this, seconds);
    // Counted after the step, which may have ended actions or started new ones.
    if (rarePart->actions.count() > 0)
        return;
    rarePart->acts = false;
    ownScheduler->removeActor(rarePart->actor);
}

// A document draws the nodes that it hosts without being their parent.
void Node::lieIn(Node& around, const Mat4& parentTransform)
{
    Rare& mine = rare();
    if (mine.host != &around) {
        // Two documents may show each other.
        if (around.isShownIn(*this))
            return;
        // One host at a time: the latest to draw the node takes it over. The refusal above keeps
        // the way up free of rings.
        leaveHost();
        mine.host = &around;
        around.rare().hosted.push_back(this);
    }
    // Renewed at each visit, as a pair: `nodeToWorld` needs both from the same moment.
    mine.hostTransform = around.transform;
    mine.surroundings = parentTransform;
}

void Node::leaveHost()
{
    if (!rarePart || !rarePart->host)
        return;
    // The host's rare part exists, since `lieIn` created it when it entered this guest.
    auto& guests = std::exchange(rarePart->host, nullptr)->rarePart->hosted;
    guests.erase(std::find(guests.begin(), guests.end(), this));
}

Node* Node::host() const
{
    return rarePart ? rarePart->host : nullptr;
}

bool Node::isShownIn(const Node& node) const
{
    const Node* at = this;
    while (at && at != &node)
        at = at->parent ? at->parent : at->host();
    return at;
}

uint32_t Node::transformFlags(const Mat4& parentTransform, uint32_t parentFlags)
{
    // Serves an overriding `visit` that does its own drawing; the plain `visit` stamps again after
    // the children behind.
    drawn = ++visits;
    if (!parent && drawing && !isWorldRoot)
        lieIn(*drawing, parentTransform);

    const auto& [x, y, origin] = toParent();
    const float* around = parentTransform.m;
    Mat4 fresh;
    // The product of the parent's matrix and the local one, with the local zeros left out. Under
    // an unscaled parent at (100, 0), an origin of (60, 30) comes to (160, 30).
    for (int row = 0; row < 4; ++row) {
        fresh.m[row] = around[row] * x.x + around[4 + row] * x.y;
        fresh.m[4 + row] = around[row] * y.x + around[4 + row] * y.y;
        fresh.m[8 + row] = around[8 + row];
        fresh.m[12 + row] = around[row] * origin.x + around[4 + row] * origin.y + around[12 + row];
    }
    // Flags gain bits on the way down and lose none, so below a moved node the mark arrives even
    // where the result is the same.
    if (fresh == transform)
        return parentFlags;
    transform = fresh;
    return parentFlags | transformChanged;
}

uint64_t Node::visitCount()
{
    return visits;
}

namespace {

/// The matrix of a node, and the node that hosts what its `draw` visits. Children are no guests.
class Surroundings {
public:
    // The host is set aside for the whole visit and put back at its end, since a visit may run
    // inside another node's `draw`.
    explicit Surroundings(const Mat4& transform) : outer(std::exchange(drawing, nullptr))
    {
        Director::shared().pushMatrix();
        Director::shared().loadMatrix(transform);
    }
    ~Surroundings()
    {
        Director::shared().popMatrix();
        drawing = outer;
    }

private:
    Node* outer;
};

} // namespace

void Node::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    if (!visible)
        return;
    // Comes first, because the matrix that is pushed next is computed here.
    const uint32_t flags = transformFlags(parentTransform, parentFlags);
    const Surroundings surroundings(transform);

    // By index: a child may leave in the middle.
    sortChildren();
    size_t next = 0;
    while (next < children.size() && children[next]->z < 0)
        children[next++]->visit(renderer, transform, flags);

    // The children behind have taken numbers meanwhile, so the node needs a higher one to count as
    // in front of them.
    drawn = ++visits;
    drawing = this;
    guarded("draw", [&] { draw(renderer, transform, flags); });
    drawing = nullptr;
    // Guests have counted on during `draw`. A node stamped 7 with two plain, childless guests ends
    // at 11, as each takes two numbers.
    drawnUntil = visits;

    // The size is read anew in each round, because `draw` and the children may change the list.
    while (next < children.size())
        children[next++]->visit(renderer, transform, flags);
}

} // namespace pelio2d
