#pragma once

#include "platform/engine/render/RenderCommand.h"

#include <array>

namespace pelio2d {

class Renderer;

/// Cuts what is queued between `begin` and `end` to a rectangle, within any scissor clip that is in force already.
class ScissorClip {
public:
    ScissorClip();
    ScissorClip(const ScissorClip&) = delete;
    ScissorClip& operator=(const ScissorClip&) = delete;

    /// The area is in world space.
    void begin(Renderer& renderer, const Rect& area);
    void end(Renderer& renderer);

private:
    using Box = std::array<GLint, 4>;

    void apply();
    void restore();

    FunctionCommand _begin, _end;
    Rect _area;
    Box _outer{};
    bool _wasClipping = false;
};

} // namespace pelio2d
