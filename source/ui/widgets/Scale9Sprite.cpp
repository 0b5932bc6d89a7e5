/*
 * Draws a picture at any size by cutting it into three rows of three parts: corners keep their
 * size, edges stretch one way and the centre both ways. Each init that takes a picture leads to
 * `updateWithBatchNode`, which cuts the parts into a sprite batch and resets size, colour and
 * opacity. A change of size only marks the layout as outdated; `visit` brings it up to date before
 * drawing. Until there is a batch there are no parts, and the setters for colour and opacity do
 * nothing.
 */
#include "ui/widgets/Scale9Sprite.h"

#include "core/Report.h"
#include "platform/engine/scene/SpriteSheets.h"
#include "platform/package/Log.h"

namespace zu {

using namespace pelio2d;

namespace {

constexpr size_t partCount = 9;
// Indexed like `parts`, row by row from the top left, so index 4 is the centre.
constexpr int partTags[partCount] = {6, 1, 5, 2, 0, 3, 8, 4, 7};
/// Corners lie above edges, and edges above the centre.
constexpr int partZ[partCount] = {2, 1, 2, 1, 0, 1, 2, 1, 2};

/// Where one of the three columns or rows is drawn.
struct Band {
    // The start is a position in the node, the scale a factor on the part's size in the texture.
    float start, scale;
};

// The outer two keep their size and the middle takes the rest. With 10, 20, 10 and a length of
// 100, 80 remain: the starts are 0, 10 and 90, the scales 1, 4 and 1. An empty middle gets the
// scale 0 instead of a division by zero.
std::array<Band, 3> bands(float first, float middle, float last, float length)
{
    const float sizable = length - first - last;
    return {{{0, 1}, {first, middle != 0 ? sizable / middle : 0}, {first + sizable, 1}}};
}

} // namespace

// Runs the given init on a new pooled sprite and turns its failure into null, so that the
// factories differ only in the init they pass.
template <class Initialise>
CScale9Sprite* CScale9Sprite::make(Initialise initialise)
{
    auto* sprite = pooled(new CScale9Sprite);
    return initialise(*sprite) ? sprite : nullptr;
}

CScale9Sprite* CScale9Sprite::create()
{
    return make([](auto& sprite) { return sprite.init(); });
}

CScale9Sprite* CScale9Sprite::create(const char* file, const Rect& region, const Rect& capInsets)
{
    return make([&](auto& sprite) { return sprite.initWithFile(file, region, capInsets); });
}

CScale9Sprite* CScale9Sprite::create(const Rect& capInsets, const char* file)
{
    // An empty region stands for the whole texture.
    return create(file, {}, capInsets);
}

CScale9Sprite* CScale9Sprite::createWithSpriteFrame(SpriteFrame* frame, const Rect& capInsets)
{
    return make([&](auto& sprite) { return sprite.initWithSpriteFrame(frame, capInsets); });
}

CScale9Sprite* CScale9Sprite::createWithSpriteFrameName(const char* name)
{
    // Empty insets cut the picture into thirds.
    CScale9Sprite* sprite = createWithSpriteFrameName(name, {});
    if (!sprite)
        logError("Could not allocate CScale9Sprite()");
    return sprite;
}

CScale9Sprite* CScale9Sprite::createWithSpriteFrameName(const char* name, const Rect& capInsets)
{
    return make([&](auto& sprite) { return sprite.initWithSpriteFrameName(name, capInsets); });
}

CScale9Sprite* CScale9Sprite::createWithTexture(Texture* texture, const Rect& capInsets)
{
    return make([&](auto& sprite) { return sprite.initWithTexture(texture, capInsets); });
}

CScale9Sprite* CScale9Sprite::resizableSpriteWithCapInsets(const Rect& insets) const
{
    return make([&](auto& sprite) {
        // The new sprite shares the texture but gets a batch of its own, since the parts in a
        // batch belong to one sprite. Without a batch here the result is null.
        return batch && sprite.initWithBatchNode(SpriteBatch::create(batch->texture(), partCount), region, insets);
    });
}

// Returns true even for a null batch, which leaves the sprite without parts; callers that must
// fail in that case test the batch themselves.
bool CScale9Sprite::initWithBatchNode(SpriteBatch* newBatch, const Rect& newRegion, bool isRotated, const Rect& insets)
{
    if (updateWithBatchNode(newBatch, newRegion, isRotated, insets))
        setAnchorPoint({0.5f, 0.5f});
    positionsDirty = true;
    return true;
}

bool CScale9Sprite::initWithBatchNode(SpriteBatch* newBatch, const Rect& newRegion, const Rect& insets)
{
    return initWithBatchNode(newBatch, newRegion, false, insets);
}

bool CScale9Sprite::initWithFile(const char* file, const Rect& newRegion, const Rect& insets)
{
    if (!file) {
        ZU_REPORT("Invalid file for sprite");
        return false;
    }
    SpriteBatch* newBatch = SpriteBatch::create(file, partCount);
    return newBatch && initWithBatchNode(newBatch, newRegion, insets);
}

bool CScale9Sprite::initWithSpriteFrame(SpriteFrame* frame, const Rect& insets)
{
    if (!frame || !frame->texture()) {
        ZU_REPORT(frame ? "The texture must not be null" : "Invalid spriteFrame for sprite");
        return false;
    }
    return initWithBatchNode(SpriteBatch::create(frame->texture(), partCount), frame->rect(), frame->isRotated(),
                             insets);
}

bool CScale9Sprite::initWithSpriteFrameName(const char* name, const Rect& insets)
{
    SpriteFrame* frame = name ? SpriteSheets::frame(name) : nullptr;
    if (!frame) {
        ZU_REPORT(name ? "The sprite frame must be non-NULL" : "spriteFrameName must be non-NULL");
        return false;
    }
    return initWithSpriteFrame(frame, insets);
}

bool CScale9Sprite::initWithTexture(Texture* texture, const Rect& insets)
{
    return texture && initWithBatchNode(SpriteBatch::create(texture, partCount), {}, insets);
}

void CScale9Sprite::setSpriteFrame(SpriteFrame* frame)
{
    // The sprite takes the size of the new frame and loses its insets. `border` is cleared with
    // them, or the next change of a single inset would bring back the old other three.
    if (frame &&
        updateWithBatchNode(SpriteBatch::create(frame->texture(), partCount), frame->rect(), frame->isRotated(), {}))
        border = {};
}

bool CScale9Sprite::updateWithBatchNode(SpriteBatch* newBatch, const Rect& newRegion, bool isRotated,
                                        const Rect& insets)
{
    if (!newBatch)
        return false;
    batch = newBatch;
    // This removes all children, including those that the owner has added, so they must be added
    // again after a new frame or new insets.
    removeAllChildrenWithCleanup(true);
    // `setCapInsets` passes the batch already in use. Its old parts must go, or they would be
    // drawn along with the nine new ones.
    batch->removeAllChildrenWithCleanup(true);
    capInsets = insets;
    rotated = isRotated;
    region = newRegion.equals(Rect::ZERO) ? Rect({}, batch->texture()->contentSize()) : newRegion;
    cutParts();
    setPreferredSize(region.size);
    addChild(batch);
    // New parts know nothing of the values set before, so both are applied again from the stored
    // copies.
    setOpacity(partOpacity);
    setColor(partColour);
    return true;
}

// Cuts the region along two vertical and two horizontal lines. A region of 90 by 60 without insets
// has x = 0, 30, 60, 90 and y = 0, 20, 40, 60; part 5, in column 2 and row 1, then starts at (60,
// 20) and measures 30 by 20. If the region is rotated, that part starts at (60 - 40, 60) = (20,
// 60), while its size is still given unrotated.
void CScale9Sprite::cutParts()
{
    const auto [width, height] = region.size;
    const Rect centre = capInsets.equals(Rect::ZERO) ? Rect(width / 3, height / 3, width / 3, height / 3) : capInsets;
    const float x[] = {0, centre.getMinX(), centre.getMaxX(), width};
    const float y[] = {0, centre.getMinY(), centre.getMaxY(), height};
    for (size_t index = 0; index < partCount; ++index) {
        const size_t column = index % 3, row = index / 3;
        // A rotated region lies turned clockwise: its rows run from right to left, its columns downwards.
        const Vec2 corner = rotated ? Vec2(height - y[row + 1], x[column]) : Vec2(x[column], y[row]);
        const Size size(x[column + 1] - x[column], y[row + 1] - y[row]);
        parts[index] = Sprite::create(batch->texture(), {region.origin + corner, size}, rotated);
        // With the anchor in the lower left corner, a band's start is the part's position and
        // scaling leaves that corner in place.
        parts[index]->setAnchorPoint({0, 0});
        batch->addChild(parts[index], partZ[index], partTags[index]);
    }
}

void CScale9Sprite::updatePositions()
{
    if (!batch)
        return;
    // Two opposite corners and the centre give the sizes of all columns and rows.
    const Size &topLeft = parts[0]->getContentSize(), &centre = parts[4]->getContentSize(),
               &bottomRight = parts[8]->getContentSize();
    const auto columns = bands(topLeft.width, centre.width, bottomRight.width, getContentSize().width);
    // Texture rows count downwards but node positions upwards, so the bottom row comes first here
    // and the index is turned round below. With the 90 by 60 region shown at 300 by 100, part 1,
    // the top edge, lands at (30, 80) with the scales 8 and 1.
    const auto rowsUpwards = bands(bottomRight.height, centre.height, topLeft.height, getContentSize().height);
    for (size_t index = 0; index < partCount; ++index) {
        const Band column = columns[index % 3], row = rowsUpwards[2 - index / 3];
        parts[index]->setPosition(column.start, row.start);
        parts[index]->setScale(column.scale, row.scale);
    }
}

void CScale9Sprite::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    // Several changes of size between two frames cost only one layout.
    if (std::exchange(positionsDirty, false))
        updatePositions();
    Node::visit(renderer, parentTransform, parentFlags);
}

void CScale9Sprite::setPreferredSize(const Size& size)
{
    setContentSize(size);
    preferredSize = size;
}

void CScale9Sprite::setContentSize(const Size& size)
{
    Node::setContentSize(size);
    positionsDirty = true;
}

void CScale9Sprite::setCapInsets(const Rect& insets)
{
    // Cutting again resets the size to that of the region, so the current one is saved and
    // restored.
    const Size size = getContentSize();
    if (updateWithBatchNode(batch, region, rotated, insets))
        setContentSize(size);
}

void CScale9Sprite::setInset(float& side, float inset)
{
    side = inset;
    updateCapInset();
}

void CScale9Sprite::updateCapInset()
{
    const auto [left, top, right, bottom] = border;
    // Without any border the insets are left empty, which means thirds, not a centre that fills
    // the region.
    if (left == 0 && top == 0 && right == 0 && bottom == 0)
        return setCapInsets({});
    // For an unrotated region of 90 by 60 with left 10, top 5, right 20 and bottom 15, the centre
    // is 60 by 40 at (10, 5).
    const Size centre = region.size - Size(left + right, top + bottom);
    setCapInsets({rotated ? Vec2(bottom, left) : Vec2(left, top), centre});
}

void CScale9Sprite::setColor(const RgbColour& value)
{
    if (!batch)
        return;
    // Kept for the parts that a later `updateWithBatchNode` creates.
    partColour = value;
    for (const auto& part : parts)
        part->setColor(value);
}

void CScale9Sprite::setOpacity(uint8_t value)
{
    if (!batch)
        return;
    partOpacity = value;
    for (const auto& part : parts)
        part->setOpacity(value);
}

void CScale9Sprite::setOpacityModifiesColor(bool on)
{
    if (!batch)
        return;
    opacityModifiesColour = on;
    for (const auto& part : batch->getChildren())
        part->setOpacityModifiesColor(on);
}

// The engine also calls these two when a parent that doesn't cascade adopts the sprite; that must not reset it.
void CScale9Sprite::updateDisplayedColor(const RgbColour& parentColour)
{
    Node::updateDisplayedColor(parentColour);
    // Under a cascading parent its colour replaces the one set here before; the two are not
    // blended.
    if (getParent() && getParent()->cascadesColor())
        setColor(parentColour);
}

void CScale9Sprite::updateDisplayedOpacity(uint8_t parentOpacity)
{
    Node::updateDisplayedOpacity(parentOpacity);
    if (getParent() && getParent()->cascadesOpacity())
        setOpacity(parentOpacity);
}

} // namespace zu
