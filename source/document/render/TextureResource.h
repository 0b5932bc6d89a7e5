#pragma once

#include "document/render/RenderInterface.h"
#include "document/values/ReferenceCountable.h"
#include "document/values/String.h"
#include "document/values/Vector2.h"

#include <map>

namespace Folio::Core {

/// One texture source, with what each render interface made of it.
///
/// Sources that begin with "?" are made inside the process: "?font::" by a font layer, "?dud::" by
/// an animation, "?camera::" by the camera. A failed load is remembered until it is released, so
/// that a missing picture costs one warning and not one a frame.
class TextureResource : public ReferenceCountable {
public:
    TextureResource();
    ~TextureResource() noexcept(false) override;

    bool Load(const String& source);

    TextureHandle GetHandle(RenderInterface* render_interface) const;
    const Vector2i& GetDimensions(RenderInterface* render_interface) const;
    const String& GetSource() const { return source; }

    /// Null releases what every interface holds.
    void Release(RenderInterface* render_interface = nullptr);

protected:
    void OnReferenceDeactivate() override;

private:
    struct Image {
        TextureHandle handle = 0;
        Vector2i dimensions = Vector2i(0, 0);
    };

    const Image& ImageFor(RenderInterface* render_interface) const;
    bool LoadImage(RenderInterface& render_interface, Image& image) const;

    String source;
    mutable std::map<RenderInterface*, Image> images;
};

} // namespace Folio::Core
