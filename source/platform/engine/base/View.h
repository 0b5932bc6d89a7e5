#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Host.h"

#include <memory>
#include <string>

namespace pelio2d {

/// The surface that frames are drawn on. Hosts derive it and bring the context.
///
/// One uniform scale makes the design area cover the frame; what overflows is cut on both sides. So the visible
/// area can begin at x > 0 or at y > 0.
class View {
public:
    /// Through the host. Null without a context.
    static std::unique_ptr<View> create(const std::string& title);
    /// Of the context that `create` asks for.
    static void setAttributes(const GlAttributes& attributes);

    virtual ~View() = default;

    /// Pixels.
    virtual Size frameSize() const = 0;
    virtual void swapBuffers() = 0;

    void setDesignSize(const Size& size) { design = size; }
    const Size& designSize() const { return design; }
    /// Pixels per design unit.
    float scaleX() const;
    float scaleY() const { return scaleX(); }
    Rect visibleArea() const;
    /// The whole design area in pixels of the frame, so its origin may be negative.
    Rect viewport() const;

    /// Design units to pixels, by the scale and viewport of the frame, also while a render texture is being drawn.
    /// Does not switch the test on.
    void setScissor(const Rect& area) const;
    /// A view location has y down from the top left of the design area.
    Vec2 toWorld(const Vec2& viewLocation) const;
    /// From pixels of the frame, y down.
    Vec2 toViewLocation(const Vec2& framePixel) const;

    /// What the driver offers. The context must be current.
    bool hasAnyTextureSize() const;

    /// Holds also before there is a view.
    static constexpr Size standardDesign{1366, 768};

private:
    Size design = standardDesign;
};

} // namespace pelio2d
