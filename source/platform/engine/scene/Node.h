#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Mat4.h"
#include "platform/engine/base/Ref.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace pelio2d {

class Action;
class ProgramState;
class Renderer;
class Scheduler;

/// A place in the scene, with children that follow it.
///
/// Positions are those of the anchor point in the parent's space, rotations clockwise in degrees. What a
/// node shows is said in `draw`, which only queues commands; the frame draws them afterwards.
///
/// Every hook may remove or destroy any node, this one included. An operation that overrides a hook calls
/// that of its base class. What scripts see is virtual throughout, and reaches the class that they hold.
class Node : public Object {
public:
    static Node* create();
    Node();
    ~Node() override;
    /// Some classes never run it: the constructor alone gives a usable node without a size.
    virtual bool init() { return true; }

    /// All forms end in the one with the z. In a running parent the child enters at once.
    virtual void addChild(Node* child);
    virtual void addChild(Node* child, int z);
    virtual void addChild(Node* child, int z, int tag);
    virtual void addChild(Node* child, int z, const std::string& name);
    /// Clean-up ends actions, updates and timers of the whole subtree; without it they sleep until the next entry.
    virtual void removeFromParent();
    virtual void removeFromParentAndCleanup(bool cleanup);
    virtual void removeChild(Node* child, bool cleanup = true);
    virtual void removeChildByTag(int tag, bool cleanup = true);
    virtual void removeChildByName(const std::string& name, bool cleanup = true);
    virtual void removeAllChildren();
    virtual void removeAllChildrenWithCleanup(bool cleanup);

    virtual Node* getParent() const { return parent; }
    /// In drawing order.
    virtual const std::vector<Ref<Node>>& getChildren();
    virtual Node* getChildByTag(int tag);
    virtual Node* getChildByName(const std::string& name);

    virtual void setPosition(const Vec2& point);
    virtual void setPosition(float x, float y);
    virtual void setPositionX(float x);
    virtual void setPositionY(float y);
    virtual const Vec2& getPosition() const { return position; }
    virtual float getPositionX() const { return position.x; }
    virtual float getPositionY() const { return position.y; }
    virtual void setContentSize(const Size& size);
    virtual const Size& getContentSize() const { return contentSize; }
    /// A fraction of the content size.
    virtual void setAnchorPoint(const Vec2& fraction);
    virtual const Vec2& getAnchorPoint() const { return anchor; }
    virtual Vec2 getAnchorPointInPoints() const;
    virtual void setScale(float factor);
    virtual void setScale(float x, float y);
    virtual void setScaleX(float factor);
    virtual void setScaleY(float factor);
    virtual float getScale() const { return scale.x; }
    virtual float getScaleX() const { return scale.x; }
    virtual float getScaleY() const { return scale.y; }
    virtual void setRotation(float degrees);
    virtual float getRotation() const { return rotation; }
    virtual void setVisible(bool on) { visible = on; }
    virtual bool isVisible() const { return visible; }
    /// The step of every frame, once `startUpdates` was called.
    virtual void update(float seconds) {}

    void startUpdates();
    void stopUpdates();
    /// Interval 0 is every frame. The same name replaces the timer.
    void schedule(const std::string& name, float seconds, std::function<void(float)> function);
    void unschedule(const std::string& name);
    /// In force when the node was made; what the node runs, runs there.
    Scheduler& scheduler() const { return *ownScheduler; }

    /// The action starts now and takes its first step in the next frame.
    void runAction(Action* action);
    void stopAction(Action* action);
    void stopActions();
    int runningActionCount() const;

    /// Children with a negative z are drawn before the node itself, the others after it, equal ones in the order of
    /// adding.
    void setZ(int z);
    int getZ() const { return z; }
    void setGlobalZ(float z) { globalZ = z; }
    float getGlobalZ() const { return globalZ; }
    void setTag(int value) { tag = value; }
    int getTag() const { return tag; }
    void setName(const std::string& value) { name = value; }
    const std::string& getName() const { return name; }
    void sortChildren();

    /// When set, position, scale and rotation act on the lower left corner.
    void setIgnoresAnchor(bool on);
    bool ignoresAnchor() const { return anchorIgnored; }

    virtual void setOpacity(uint8_t value);
    virtual uint8_t getOpacity() const { return opacity; }
    virtual void setColor(const RgbColour& value);
    virtual const RgbColour& getColor() const { return colour; }
    /// Whether the children fade and tint with this node. Off at first.
    void setCascadesOpacity(bool on);
    bool cascadesOpacity() const { return opacityCascades; }
    void setCascadesColor(bool on);
    bool cascadesColor() const { return colourCascades; }
    /// What is drawn: the own value under that of the parents. A class that keeps colours overrides these two.
    virtual void updateDisplayedOpacity(uint8_t parentOpacity);
    virtual void updateDisplayedColor(const RgbColour& parentColour);
    uint8_t displayedOpacity() const { return shownOpacity; }
    const RgbColour& displayedColor() const { return shownColour; }
    /// For premultiplied pictures, whose colours fade with the opacity. Plain nodes have no colours to change.
    virtual void setOpacityModifiesColor(bool on) {}

    /// In the parent's space.
    Rect getBoundingBox() const;
    Vec2 toWorld(const Vec2& point) const;
    /// Infinitely far away under a scale of 0.
    Vec2 toNode(const Vec2& worldPoint) const;
    Vec2 toNodeFromAnchor(const Vec2& worldPoint) const;
    /// Through the chain of parents, up to the scene. A node without a parent that another node's `draw` visits lies
    /// in that node, where it was drawn last.
    Mat4 nodeToWorld() const;
    /// To the parent's space.
    Mat4 nodeToParent() const;

    void setProgramState(ProgramState* state);
    ProgramState* programState() const;

    /// Of the visit under way, or of the last one.
    const Mat4& modelView() const { return transform; }
    /// Whether the node has entered.
    bool isRunning() const { return running; }
    /// Whether its actions, updates, timers and listeners run.
    bool isAwake() const { return awake; }

    /// The four hooks of the way through a scene. The document engine and the page turn call them themselves
    /// on nodes without a parent.
    virtual void onEnter();
    virtual void onEnterTransitionDidFinish();
    virtual void onExitTransitionDidStart();
    virtual void onExit();
    /// Actions, updates, timers and listeners of this node alone. Entry and exit wake it and put it to sleep whatever
    /// an overriding class does here.
    virtual void pause() { awake = false; }
    virtual void resume() { awake = true; }
    /// Ends actions, updates and timers of the whole subtree.
    virtual void cleanUp();
    /// The hooks of the way in and of the way out, each only when it has not run yet. What they throw ends there.
    void enter();
    void startEntrance();
    void finishEntrance();
    void leave();
    void startExit();

    /// Draws the children below, the node itself and the others. Hidden: nothing.
    virtual void visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags);
    virtual void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) {}
    /// Every overriding `visit` calls it first. Computes `modelView` afresh.
    uint32_t transformFlags(const Mat4& parentTransform, uint32_t parentFlags);
    static constexpr uint32_t transformChanged = 1;

    /// Counts all visits since the start. Listeners find the place of their node by it.
    static uint64_t visitCount();
    /// The node that drew this one without being its parent. The way up through parents and hosts always ends.
    Node* host() const;
    /// Whether that way leads from here to the node.
    bool isShownIn(const Node& node) const;

protected:
    /// For scenes: world space is the coordinate system of the scene that the node lies in, also while another node's
    /// `draw` visits that scene.
    void becomeWorldRoot() { isWorldRoot = true; }

private:
    friend class Scheduler;
    friend class EventDispatcher;

    struct Rare;
    /// The matrix to the parent: where the axes and the origin come to lie.
    struct Local {
        Vec2 xAxis{1, 0}, yAxis{0, 1}, origin;
    };

    Rare& rare();
    const Local& toParent() const;
    void lieIn(Node& around, const Mat4& parentTransform);
    void leaveHost();
    bool isWithin(const Node& node) const;
    Node& top();
    void enterChild(Node& child);
    void exitOnce();
    void detach(Node& child);
    void stepActions(float seconds);
    uint8_t opacityForChildren() const { return opacityCascades ? shownOpacity : 255; }
    RgbColour colourForChildren() const { return colourCascades ? shownColour : RgbColour(255, 255, 255); }

    // What a visit reads comes first, so that a node that did not change costs few cache lines.
    Mat4 transform;
    mutable Local local;
    mutable bool localDirty = false;
    bool visible = true;
    bool childrenUnsorted = false;
    bool isWorldRoot = false;
    // Counts of visits: at its own drawing, and when that was over, guests included.
    uint64_t drawn = 0, drawnUntil = 0;
    std::vector<Ref<Node>> children;
    Node* parent = nullptr;
    std::unique_ptr<Rare> rarePart;

    bool running = false;
    bool entranceFinished = false;
    bool exitStarted = false;
    bool exiting = false;
    bool awake = false;
    bool listening = false;
    bool anchorIgnored = false;
    bool opacityCascades = false, colourCascades = false;
    uint8_t opacity = 255, shownOpacity = 255;
    RgbColour colour{255, 255, 255}, shownColour{255, 255, 255};

    Vec2 position, anchor, scale{1, 1};
    Size contentSize;
    float rotation = 0;
    float globalZ = 0;
    int z = 0;
    int tag = -1;
    uint32_t arrival = 0;
    std::string name;
    Ref<Scheduler> ownScheduler;
    Ref<ProgramState> state;
};

} // namespace pelio2d
