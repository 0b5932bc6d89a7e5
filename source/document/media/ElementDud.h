#pragma once

#include "document/elements/Element.h"
#include "document/media/Mistakes.h"
#include "document/render/Geometry.h"
#include "document/render/PictureCoords.h"
#include "document/render/Texture.h"

#include <optional>

namespace Folio::Core {

/// The tag "dud": an animation, which scripts drive through attributes.
///
/// "src" names the file. "playing" starts and stops it, "start" and "end" are the first and the last frame to play. The
/// element tells the page of every frame ("everyframe") and of the end of each round ("end"). With "repeat" 1 it goes
/// on after that. Else "playing" becomes 0: with 0 at the last frame, and without the attribute back at the first one.
///
/// The host plays the animation, into a texture; this element turns attributes into commands. Whatever was set before
/// the file is there goes to it at once when it arrives.
class ElementDud : public Element {
public:
    explicit ElementDud(const String& tag);

    bool GetIntrinsicDimensions(Vector2f& dimensions) override;

protected:
    void OnRender() override;
    void OnAttributeChange(const AttributeNameList& changed_attributes) override;

private:
    void LoadTexture();
    void GenerateGeometry(TextureHandle animation);

    void Send(TextureHandle animation, const char* command, void* data = nullptr);
    void SendRepeat(TextureHandle animation);
    void SendRange(TextureHandle animation);
    void SendPlaying(TextureHandle animation);
    void EndCallback();

    Texture texture;
    bool texture_dirty = true;
    std::optional<PictureCoords> coords; // in texels
    Geometry geometry;
    Mistakes mistakes{*this};
};

} // namespace Folio::Core
