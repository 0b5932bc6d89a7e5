#pragma once

#include "platform/engine/scene/MeshNode.h"

#include <string>

namespace pelio2d {

/// A picture that fills any content size: its corners keep their size, its edges and its centre stretch.
class NinePatch : public MeshNode {
public:
    /// A zero region is the whole picture. The insets are the stretched centre, from the top left of the region; zero
    /// insets are thirds. Null without the picture.
    static NinePatch* create(const std::string& file, const Rect& region = {}, const Rect& capInsets = {});

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

private:
    NinePatch(Texture& texture, const Rect& region, const Rect& capInsets);

    Ref<Texture> _texture;
    Rect _region, _centre;
    std::vector<Quad> _quads;
};

} // namespace pelio2d
