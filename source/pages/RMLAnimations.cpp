/*
 * Creates, steps and frees the animations that draw into a node's textures. The node owns the
 * instances in dudInstances, while a texture only points back to its instance. A release can come
 * in the middle of updateAnimations, so the destruction of that instance is then put off until the
 * pass is over.
 */
#include "pages/DudInstance.h"
#include "platform/engine/base/Callback.h"

#include <algorithm>
#include <stdexcept>

using pelio2d::Vec2;

RML::TextureRef* RML::dudTexture(const std::string& path, pelio2d::Size& size)
{
    try {
        dudInstances.push_back(std::make_unique<DudInstance>(*this, path));
    } catch (const std::exception& error) {
        pelio2d::logError("Can't create DUD texture: %s", error.what());
        return nullptr;
    }
    size = dudInstances.back()->stageSize();
    return dudInstances.back()->makeTexture();
}

std::pair<Vec2, Vec2> RML::getDudBoundingBox(TextureRef* texture) const
{
    return texture && texture->animation ? texture->animation->boundingBox() : std::pair<Vec2, Vec2>();
}

int RML::dudCommand(TextureRef* texture, const char* command, void* data)
{
    // Stays true for a texture without an animation, so that a command to it does nothing and
    // returns 0.
    bool isKnown = true;
    // A command may draw a frame, which throws when the frame is damaged. The page goes on without it.
    if (texture && texture->animation)
        pelio2d::guarded("An animation", [&] { isKnown = texture->animation->command(command, data); });
    if (!isKnown)
        throw std::invalid_argument("unknown command " + std::string(command));
    return 0;
}

void RML::releaseTexture(TextureRef* texture)
{
    if (!texture->animation)
        return;
    // Fetched first, since the texture's animation pointer is null after the release.
    RML& node = texture->animation->getNode();
    texture->animation->release();
    const auto found = std::find_if(node.dudInstances.begin(), node.dudInstances.end(),
                                    [](auto& instance) { return instance->isReleased(); });
    // updateAnimations still has a plain pointer to this instance in its list and asks it
    // isReleased, so it must live until that loop ends. The erase then removes only an emptied
    // slot.
    if (node.advancesAnimations)
        node.releasedInstances.push_back(std::move(*found));
    node.dudInstances.erase(found);
}

void RML::updateAnimations(float seconds)
{
    // Those that start meanwhile have their first turn in the next frame.
    std::vector<DudInstance*> advancing;
    for (const auto& instance : dudInstances)
        advancing.push_back(instance.get());

    advancesAnimations = true;
    for (DudInstance* instance : advancing)
        if (!instance->isReleased())
            pelio2d::guarded("An animation", [&] { instance->update(seconds); });
    advancesAnimations = false;
    releasedInstances.clear();
}

void RML::releaseAnimations()
{
    dudInstances.clear();
}
