#pragma once

#include "animation/TextureCache.h"
#include "animation/blocks/BlockHeaderGroupIterator.h"
#include "animation/math/Vectors.h"

#include <memory>

namespace DUD {

class Core;
class Dao;
class Renderer;

/// Carries out the small program that a frame is stored as, straight from the file.
///
/// A frame is a group of blocks, told apart by their id:
///
///     1 layer          a group, drawn in order
///     2 named layer    a named group, drawn when the visibility set shows its name
///     3 masked layer   a group; the first child is the mask, the others are drawn inside it
///     5 render block   u16 base depth, then commands
///
/// A command is a byte and its operands:
///
///     0                                     the end
///     1 u16 matrix                          for what follows
///     2 u16 colour                          fill with a colour of the palette
///     3 u16 texture, 6 floats               fill with a picture and its placement
///     4 u16 polygon                         draw; each lies one below the last
///     5 u16 polygon, u16 offset             draw at the base depth less the offset
///     6                                     leave out one depth
///     8 u16 texture, u16 colour, 6 floats   fill with a tinted picture
///
/// Anything else throws, and the renderer leaves the frame as if it had ended.
class Processor {
public:
    Processor(Core* core, Dao* dao, Renderer* renderer);

    /// The reader stands at the frame's header, and behind the frame afterwards.
    void processFrame();

    void clearGLResources() { _textures = nullptr; }
    void initializeGLResources() { _textures = std::make_unique<TextureCache>(_dao); }

private:
    using Walk = KBF::BlockHeaderGroupIterator;

    void internalProcessLayer(const KBF::Header& header);
    void internalProcessNamedLayer(const KBF::Header& header);
    void internalProcessMaskedLayer(const KBF::Header& header);
    void internalProcessRenderBlock();
    void internalBlockSwitch(const KBF::Header& header);
    void processChildren(Walk& child);
    void fillWithTexture(uint16_t texture, const RGBA& colour);
    uint16_t readIndex();

    Core* _core;
    Dao* _dao;
    Renderer* _renderer;
    std::unique_ptr<TextureCache> _textures;
    /// Stays from one render block to the next, and from frame to frame.
    RGBA _colour;
};

} // namespace DUD
