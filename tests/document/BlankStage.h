#pragma once

#include "document/render/RenderInterface.h"
#include "document/values/SystemInterface.h"

namespace Folio::Core {

// What the document engine needs to run where neither time nor pictures matter.

class StillHost : public SystemInterface {
public:
    Time GetElapsedTime() override { return 0; }
};

class BlankScreen : public RenderInterface {
public:
    void RenderGeometry(Vertex*, int, unsigned short*, int, TextureHandle, const Vector2f&) override {}
    void EnableScissorRegion(bool) override {}
    void SetScissorRegion(int, int, int, int) override {}
    bool GenerateTexture(TextureHandle& handle, const unsigned char*, const Vector2i&) override
    {
        handle = 1;
        return true;
    }
};

} // namespace Folio::Core
