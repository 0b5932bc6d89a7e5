/*
 * Turns the document engine's drawing calls into operations of the node that is current, and its
 * handles into the records behind them. Geometry, scissor changes and skeletons all go through
 * `queue`, so they keep the order in which the document asked for them; only foreign nodes are
 * visited at once. Textures and compiled geometry are counted records whose addresses are the
 * handles, and each handle stands for one reference until its release call. Most calls need a
 * current node and raise an error without one, while an `AppContext` brings a node back as the
 * current one later.
 */
#include "pages/FolioPelioRenderInterface.h"

#include "device/CameraCapture.h"
#include "pages/FolioGlue.h"
#include "pages/RenderOperation.h"
#include "pages/SpineInstance.h"
#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/render/TextureCache.h"
#include "platform/package/Files.h"

#include <stdexcept>

using pelio2d::Mat4;
using pelio2d::Ref;
using Operation = RML::RenderOperation;

namespace {

// A null record gives the handle zero, and `textureOf` turns zero back into null, so geometry
// without a texture needs no special case.
template <class Record>
uintptr_t handleOf(Record* record)
{
    return reinterpret_cast<uintptr_t>(record);
}

RML::TextureRef* textureOf(uintptr_t handle)
{
    return reinterpret_cast<RML::TextureRef*>(handle);
}

RML::Geometry* geometryOf(uintptr_t handle)
{
    return reinterpret_cast<RML::Geometry*>(handle);
}

RML::SpineInstance* spineOf(void* renderer)
{
    return static_cast<RML::SpineInstance*>(renderer);
}

void queue(Operation operation)
{
    currentNode().addRenderOperation(std::move(operation));
}

void queueGeometry(Ref<RML::Geometry> geometry, const Folio::Core::Vector2f& translation)
{
    Operation operation;
    operation.geometry = std::move(geometry);
    operation.translation = {translation.x, translation.y};
    // Each operation carries the transform of this moment, so later pushes and pops leave it as it
    // is.
    operation.transform = currentNode().getCurrentTransform();
    queue(std::move(operation));
}

const pelio2d::WeakRef<RML>& nodeOf(const Folio::Core::RenderInterface::AppContext& context)
{
    return *static_cast<const pelio2d::WeakRef<RML>*>(context.get());
}

} // namespace

void FolioPelioRenderInterface::RenderGeometry(Vertex* vertices, int num_vertices, unsigned short* indices,
                                               int num_indices, TextureHandle texture, const Vector2f& translation)
{
    // `adopt` takes over the reference that `new` made. The operation is the geometry's only
    // owner, and the geometry goes with it.
    queueGeometry(
        Ref<RML::Geometry>::adopt(new RML::Geometry(vertices, num_vertices, indices, num_indices, textureOf(texture))),
        translation);
}

FolioPelioRenderInterface::CompiledGeometryHandle
FolioPelioRenderInterface::CompileGeometry(Vertex* vertices, int num_vertices, unsigned short* indices, int num_indices,
                                           TextureHandle texture)
{
    // The reference that `new` made belongs to the handle, until `ReleaseCompiledGeometry` gives
    // it back.
    return handleOf(new RML::Geometry(vertices, num_vertices, indices, num_indices, textureOf(texture)));
}

void FolioPelioRenderInterface::RenderCompiledGeometry(CompiledGeometryHandle geometry, const Vector2f& translation)
{
    // Here the plain pointer becomes a `Ref` with a reference of its own, without `adopt`. So the
    // document may release its handle while the operation still waits.
    queueGeometry(geometryOf(geometry), translation);
}

void FolioPelioRenderInterface::ReleaseCompiledGeometry(CompiledGeometryHandle geometry)
{
    geometryOf(geometry)->release();
}

void FolioPelioRenderInterface::EnableScissorRegion(bool enable)
{
    // Queued like geometry instead of being set in GL at once, so that it affects just what is
    // queued after it.
    Operation operation;
    operation.type = enable ? Operation::OP_SCISSOR_ON : Operation::OP_SCISSOR_OFF;
    queue(std::move(operation));
}

void FolioPelioRenderInterface::SetScissorRegion(int x, int y, int width, int height)
{
    Operation operation;
    operation.type = Operation::OP_SCISSOR_REGION;
    operation.scissorX = x;
    operation.scissorY = y;
    operation.scissorWidth = width;
    operation.scissorHeight = height;
    queue(std::move(operation));
}

bool FolioPelioRenderInterface::LoadTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions,
                                            const String& source)
{
    std::string name = source.CString();
    // A name that ends in "!" asks for a fresh load: "map.png!" drops "map.png" from the cache and
    // then adds it again. The mark itself never reaches the file search.
    if (!name.empty() && name.back() == '!') {
        name.pop_back();
        pelio2d::TextureCache::remove(pelio2d::Files::fullPath(name));
    }
    pelio2d::Texture* const texture = pelio2d::TextureCache::add(name);
    // The handle and the dimensions stay untouched when there is no texture.
    if (!texture)
        return false;
    // The document counts in pixels: a content size of 100 by 50 at a content scale of 2 is
    // reported as 200 by 100.
    const pelio2d::Size size = texture->contentSize() * pelio2d::Director::shared().contentScale();
    texture_handle = handleOf(RML::TextureRef::fromPelio(texture));
    texture_dimensions = {int(size.width), int(size.height)};
    return true;
}

bool FolioPelioRenderInterface::GenerateTexture(TextureHandle& texture_handle, const unsigned char* source,
                                                const Vector2i& dimensions)
{
    // Four bytes a pixel. The sides are widened before they are multiplied, so a large picture
    // doesn't overflow an int.
    std::vector<unsigned char> premultiplied(size_t(dimensions.x) * size_t(dimensions.y) * 4);
    for (size_t pixel = 0; pixel < premultiplied.size(); pixel += 4) {
        const float alpha = float(source[pixel + 3]) / 255;
        // Colours are multiplied by their alpha and cut to whole numbers: 200 with an alpha of 128
        // gives 200 * 128 / 255 = 100. Alpha itself is copied unchanged.
        for (size_t channel = pixel; channel < pixel + 3; ++channel)
            premultiplied[channel] = static_cast<unsigned char>(float(source[channel]) * alpha);
        premultiplied[pixel + 3] = source[pixel + 3];
    }
    // The local `Ref` gives up its reference on both ways out. After a failure that frees the
    // texture; otherwise the texture record keeps it.
    const auto texture = Ref<pelio2d::Texture>::adopt(new pelio2d::Texture);
    const pelio2d::Size size(float(dimensions.x), float(dimensions.y));
    if (!texture->initWithData(premultiplied.data(), pelio2d::PixelFormat::Rgba8888, dimensions.x, dimensions.y, size))
        return false;
    texture_handle = handleOf(RML::TextureRef::fromPelio(texture));
    return true;
}

bool FolioPelioRenderInterface::DudTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions,
                                           const String& source)
{
    const std::string path = pelio2d::Files::readerPath(source.CString());
    pelio2d::Size size;
    // The node fills in `size` during this call, so the dimensions can only be set after it. They
    // are written for a failure too, which shows as a handle of zero.
    texture_handle = handleOf(currentNode().dudTexture(path, size));
    texture_dimensions = {int(size.width), int(size.height)};
    return texture_handle != 0;
}

bool FolioPelioRenderInterface::CameraTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions)
{
    // Called only for its exception: a camera picture is not given out when no node is current.
    currentNode();
    const int name = CameraCapture::getTextureName();
    // A name of -1 means that the camera has no texture to show.
    if (name == -1)
        return false;
    texture_handle = handleOf(RML::TextureRef::fromRaw(GLuint(name), GLenum(CameraCapture::getTextureTarget())));
    texture_dimensions = {CameraCapture::getWidth(), CameraCapture::getHeight()};
    return true;
}

void FolioPelioRenderInterface::ReleaseTexture(TextureHandle texture_handle)
{
    RML::TextureRef* const texture = textureOf(texture_handle);
    // Whoever releases a page's texture may be another page, or the scripts' own tidying between two frames.
    RML::releaseTexture(texture);
    // The handle's own reference goes last, because the call above still works with the record.
    texture->release();
}

void FolioPelioRenderInterface::GetDudBoundingBox(TextureHandle& texture_handle, Vector2f& offset, Vector2f& size)
{
    const auto box = currentNode().getDudBoundingBox(textureOf(texture_handle));
    offset = {box.first.x, box.first.y};
    size = {box.second.x, box.second.y};
}

int FolioPelioRenderInterface::DudCommand(TextureHandle& texture_handle, const char* command, void* data)
{
    return currentNode().dudCommand(textureOf(texture_handle), command, data);
}

void FolioPelioRenderInterface::RenderSpine(void* renderer, const Vector2f& size, const Vector2f& centre)
{
    Operation operation;
    operation.type = Operation::OP_SPINE;
    // The operation takes the skeleton out of the instance, so drawing it doesn't go through the
    // document's handle.
    operation.spineRenderer = spineOf(renderer)->skeleton;
    operation.spineSize = {size.x, size.y};
    operation.translation = {centre.x, centre.y};
    operation.transform = currentNode().getCurrentTransform();
    queue(std::move(operation));
}

void* FolioPelioRenderInterface::CreateSpineRenderer(const String& source)
{
    return currentNode().createSpine(source.CString());
}

void FolioPelioRenderInterface::DestroySpineRenderer(void* renderer)
{
    RML::destroySpine(spineOf(renderer));
}

void* FolioPelioRenderInterface::SpineCommand(void* renderer, const char* command, void* data)
{
    return RML::spineCommand(spineOf(renderer), command, data);
}

Folio::Core::RenderInterface::AppContext FolioPelioRenderInterface::GetAppContext()
{
    RML* node = FolioGlue::instance()->getCurrentNode();
    // The context holds the node weakly. A callback or a sound that keeps the context doesn't keep
    // the page alive.
    return node ? std::make_shared<pelio2d::WeakRef<RML>>(node) : nullptr;
}

void FolioPelioRenderInterface::SetAppContext(const AppContext& app_context)
{
    // Calls come in pairs: one with a context pushes, and the following one without a context
    // pops. A node that has died in between is pushed as null, so the pop still finds its own
    // entry.
    if (app_context)
        FolioGlue::instance()->pushCurrentNode(nodeOf(app_context).lock());
    else
        FolioGlue::instance()->popCurrentNode();
}

void FolioPelioRenderInterface::ScheduleCallback(const AppContext& app_context, Callback callback)
{
    if (!app_context)
        throw std::runtime_error("ScheduleCallback called with appContext=0");
    // A script may keep a sound whose page has gone.
    RML::scheduleCallback(nodeOf(app_context), std::move(callback));
}

void FolioPelioRenderInterface::RenderPelio(void* node, const Vector2f& position)
{
    // Documents count y downwards and nodes count it upwards. A flip on both sides of the
    // document's transform turns it into the nodes' direction: a shift of 10 down becomes one of
    // -10. The position needs just its y negated, so (30, 20) becomes (30, -20).
    static const Mat4 flip = Mat4::scaling(1, -1);
    RML& document = currentNode();
    // Scripts can have a document drawn at any time.
    if (!PELIO_CHECK(document.getCurrentRenderer()))
        return;
    const Mat4 place = document.getCurrentPelioTransform() * flip * *document.getCurrentTransform() * flip *
                       Mat4::translation(position.x, -position.y);
    // The place is worked out anew here, so the flag tells the node to take it over even when the
    // document's own flags report no change.
    static_cast<pelio2d::Node*>(node)->visit(*document.getCurrentRenderer(), place,
                                             document.getCurrentPelioFlags() | pelio2d::Node::transformChanged);
    // Marks where the document's own drawing goes on after the node, so it has to follow the
    // visit.
    Operation back;
    back.type = Operation::OP_NODE_RETURN;
    queue(std::move(back));
}

void FolioPelioRenderInterface::AttachCamera()
{
    // The camera is counted, so each attach needs one detach.
    CameraCapture::retain();
}

void FolioPelioRenderInterface::DetachCamera()
{
    CameraCapture::release();
}

void FolioPelioRenderInterface::PushTransform(const Matrix4f& transform)
{
    currentNode().pushTransform(transform);
}

void FolioPelioRenderInterface::PopTransform(const Matrix4f&)
{
    // The matrix is not looked at. The transform pushed last is the one that goes, so pushes and
    // pops must nest.
    currentNode().popTransform();
}
