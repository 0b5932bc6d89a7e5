#pragma once

#include "desktop/HeadlessView.h"
#include "document/render/RenderInterface.h"

#include <memory>
#include <string>
#include <vector>

namespace Folio::Core {

/// Draws documents into a picture, with real OpenGL ES 2.0 and no window.
///
/// It mixes colours as the book does: vertex colours are multiplied by their alpha, textures hold colours that are
/// multiplied already, and what is behind shows by one minus alpha.
class GlesRenderer : public RenderInterface {
public:
    /// Textures are read from the folder, whatever folder a document names.
    GlesRenderer(int width, int height, std::string pictures = {});
    ~GlesRenderer() noexcept override = default;

    /// White everywhere.
    void Clear();
    /// Reads back what was drawn, for the two below.
    void TakePicture();
    Colourb GetColour(int x, int y) const;
    /// As PNG.
    void Save(const std::string& path) const;

    void RenderGeometry(Vertex* vertices, int num_vertices, unsigned short* indices, int num_indices,
                        TextureHandle texture, const Vector2f& translation) override;
    void EnableScissorRegion(bool enable) override;
    void SetScissorRegion(int x, int y, int width, int height) override;
    bool LoadTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions, const String& source) override;
    bool GenerateTexture(TextureHandle& texture_handle, const unsigned char* source,
                         const Vector2i& source_dimensions) override;
    void ReleaseTexture(TextureHandle texture_handle) override;
    void PushTransform(const Matrix4f& transform) override { transforms.push_back(transform); }
    void PopTransform(const Matrix4f&) override { transforms.pop_back(); }

private:
    int width, height;
    std::string pictures;
    std::unique_ptr<desktop::HeadlessView> view;
    GLuint program = 0;
    std::vector<Matrix4f> transforms;
    std::vector<unsigned char> pixels; // from the bottom row up
};

} // namespace Folio::Core
