#pragma once

#include "platform/engine/actions/Actions.h"
#include "platform/engine/scene/MeshNode.h"
#include "platform/engine/scene/Sprite.h"

namespace pelio2d {

/// Shows a sector of a sprite's picture, clockwise from the top. As large as the sprite; children are shown whole.
class ProgressRing : public MeshNode, public HasPercentage {
public:
    /// Null for a null sprite.
    static ProgressRing* create(Sprite* sprite);

    /// 0 shows nothing, 100 all.
    void setPercentage(float percentage) override;
    float getPercentage() const override { return _percentage; }

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

private:
    explicit ProgressRing(Sprite& sprite);

    Ref<Sprite> _sprite;
    float _percentage = 0;
    std::vector<Quad> _quads;
};

} // namespace pelio2d
