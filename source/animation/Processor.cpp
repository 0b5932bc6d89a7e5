/*
 * Runs a frame's stored commands by walking its nested blocks and passing matrices, fills and
 * polygons to the renderer and its draw buffer. processFrame starts with the outermost block;
 * internalBlockSwitch then sends each child to the method for its id, and layers come back to it
 * for their own children. Operands are read straight from the Dao, so they must be taken in
 * exactly the order of the file. Between clearGLResources and initializeGLResources there is no
 * texture cache, so no frame may be processed then.
 */
#include "animation/Processor.h"

#include "animation/Core.h"
#include "animation/Dao.h"
#include "animation/Renderer.h"

namespace DUD {

namespace {

enum class Block { Layer = 1, NamedLayer = 2, MaskedLayer = 3, Render = 5 };

enum class Command : uint8_t {
    End = 0,
    SetMatrix = 1,
    SetColour = 2,
    SetTexture = 3,
    DrawPolygon = 4,
    DrawPolygonAtOffset = 5,
    SkipDepth = 6,
    SetTintedTexture = 8,
};

/// Whatever happens in a frame, the renderer comes out of it.
class OpenFrame {
public:
    // If begin throws, the destructor doesn't run, so abandon is called only for a frame that was
    // really begun.
    explicit OpenFrame(Renderer& renderer) : _renderer(renderer) { renderer.begin(); }
    ~OpenFrame()
    {
        if (!_finished)
            _renderer.abandon();
    }
    void finish()
    {
        _renderer.end();
        // Set after end has returned, so a throw inside end still leads to abandon.
        _finished = true;
    }

private:
    Renderer& _renderer;
    bool _finished = false;
};

} // namespace

Processor::Processor(Core* core, Dao* dao, Renderer* renderer) : _core(core), _dao(dao), _renderer(renderer)
{
    if (!dao || !renderer)
        throw Exception(Exception::Incomplete);
    initializeGLResources();
}

void Processor::processFrame()
{
    OpenFrame frame(*_renderer);
    try {
        KBF::Header header;
        header.read(_dao->getIStream());
        // The outermost block is walked as a layer whatever its id.
        internalProcessLayer(header);
    } catch (const KBF::Exception&) {
        throw Exception(Exception::BadFrame);
    }
    frame.finish();
}

void Processor::internalBlockSwitch(const KBF::Header& header)
{
    switch (Block(header.id)) {
    case Block::Layer:
        return internalProcessLayer(header);
    case Block::NamedLayer:
        return internalProcessNamedLayer(header);
    case Block::MaskedLayer:
        return internalProcessMaskedLayer(header);
    case Block::Render:
        return internalProcessRenderBlock();
    }
    throw Exception(Exception::BadFrame);
}

// Goes on from where the walk stands, which lets a masked layer hand over the children behind its
// mask.
void Processor::processChildren(Walk& child)
{
    for (; !child.eob(); ++child)
        internalBlockSwitch(*child);
}

void Processor::internalProcessLayer(const KBF::Header& header)
{
    Walk child(_dao->getIStream(), header);
    processChildren(child);
}

void Processor::internalProcessNamedLayer(const KBF::Header& header)
{
    Walk child(_dao->getIStream(), header);
    // A hidden layer runs none of its commands, so a colour or texture set in it doesn't reach
    // later blocks.
    if (_core->getVisibilitySet()->getVisibility(child.getName()))
        processChildren(child);
    else
        child.skip();
}

void Processor::internalProcessMaskedLayer(const KBF::Header& header)
{
    Walk child(_dao->getIStream(), header);
    if (child.eob())
        return;
    _renderer->maskBegin();
    _renderer->setAttachment(Renderer::maskMode);
    internalBlockSwitch(*child);
    ++child;
    // Draws the mask's waiting shapes into the stencil before the first content is pushed.
    _renderer->setAttachment(Renderer::contentMode);
    processChildren(child);
    _renderer->maskEnd();
}

void Processor::internalProcessRenderBlock()
{
    DrawBuffer& buffer = *_renderer->getBuffer();
    uint16_t baseDepth = readIndex();
    buffer.setDepth(baseDepth);

    auto pushPolygon = [&](uint16_t index, uint16_t depth) {
        const std::vector<sVec2>& points = _dao->getPolygonByIndex(index).points;
        buffer.pushVertexData(points.data(), _colour, uint32_t(points.size()), depth);
    };

    for (;;) {
        uint8_t command;
        _dao->read(command);
        switch (Command(command)) {
        case Command::End:
            return;
        case Command::SetMatrix:
            buffer.pushMatrix(_dao->getMatrixByIndex(readIndex()));
            break;
        case Command::SetColour:
            _colour = _core->getColorByIndex(readIndex());
            _renderer->setColor();
            break;
        case Command::SetTexture:
            fillWithTexture(readIndex(), {255, 255, 255, 255});
            break;
        case Command::DrawPolygon:
            pushPolygon(readIndex(), DrawBuffer::nextDepth);
            break;
        case Command::DrawPolygonAtOffset: {
            // Read in a statement of its own, since C++ doesn't fix the order in which arguments
            // are evaluated. With base depth 100 and offset 3 the polygon is drawn at 97.
            uint16_t polygon = readIndex();
            pushPolygon(polygon, uint16_t(baseDepth - readIndex()));
            break;
        }
        case Command::SkipDepth:
            buffer.incrementDepth();
            break;
        case Command::SetTintedTexture: {
            uint16_t texture = readIndex();
            fillWithTexture(texture, _core->getColorByIndex(readIndex()));
            break;
        }
        default:
            throw Exception(Exception::BadFrame);
        }
    }
}

void Processor::fillWithTexture(uint16_t texture, const RGBA& colour)
{
    _colour = colour;
    // The cache keeps ownership; the renderer holds only the pointer.
    _renderer->setTexture(_textures->getTextureFromDao(texture));
    Renderer::TexturePart part;
    _dao->read(part.data(), uint32_t(part.size()));
    _renderer->setTexturePartMatrix(part);
}

uint16_t Processor::readIndex()
{
    uint16_t index;
    _dao->read(index);
    return index;
}

} // namespace DUD
