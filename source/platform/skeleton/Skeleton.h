#pragma once

#include "platform/engine/base/Mat4.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/render/BlendFactors.h"
#include "platform/engine/render/Quad.h"
#include "platform/engine/render/Texture.h"
#include "platform/skeleton/Entry.h"
#include "platform/skeleton/SkeletonData.h"

#include <map>
#include <string>
#include <vector>

namespace skeleton {

/// A figure of bones with pictures on them, and the animations that move it.
///
/// Animations play on numbered tracks. Tracks are applied from the lowest up, each only to what its animation names;
/// whatever no track names keeps its last pose. A skeleton is no node: its owner advances and draws it. World space has
/// y up, and is the space in which the root bone is placed. GL thread.
class Skeleton : public pelio2d::Object {
public:
    /// Valid while the skeleton lives.
    struct Slot {
        const std::string& name;
        const std::string& bone;
        /// Null while the slot shows nothing.
        const Attachment* attachment;
    };

    /// In its rest pose. Null, after one log line, when a file is missing or damaged.
    static Skeleton* create(const std::string& dataFile, const std::string& atlasFile, float scale);

    /// Completion listeners run in here, and may set, clear or replace anything. Paused entries are skipped.
    void advance(float seconds);

    bool hasAnimation(const std::string& name) const { return findAnimation(name) != nullptr; }
    pelio2d::Ref<Entry> current(int track) const;
    /// Null for an unknown name, and nothing changes. Blends from the present entry when a mix is set; a reversed entry
    /// runs forwards until that is over.
    pelio2d::Ref<Entry> play(int track, const std::string& animation, bool loop, bool reverse);
    /// The last pose stays.
    void clear(int track) { _tracks.erase(track); }
    /// Unknown names are ignored.
    void setMix(const std::string& from, const std::string& to, float seconds);

    std::vector<Slot> slots() const;
    /// All points of the attachment that the slot with this index shows, in world space.
    std::vector<pelio2d::Vec2> outline(size_t slot) const;

    void setBlend(const pelio2d::BlendFactors& factors) { _blend = factors; }
    /// At once, so only inside a running render command. Stencil and scissor stay in force.
    void draw(const pelio2d::Mat4& transform, uint32_t flags);

private:
    /// From a bone's space to world space.
    struct Placement {
        pelio2d::Vec2 origin, xAxis{1, 0}, yAxis{0, 1};

        pelio2d::Vec2 direction(pelio2d::Vec2 local) const { return xAxis * local.x + yAxis * local.y; }
        pelio2d::Vec2 point(pelio2d::Vec2 local) const { return origin + direction(local); }
    };

    Skeleton(SkeletonData data, pelio2d::Texture* texture);

    const Animation* findAnimation(const std::string& name) const;
    const Attachment* shownBy(const SlotData& slot) const;
    void placeBones();
    void addTriangles(const SlotData& slot, const Attachment& attachment);
    void drawTriangles();

    const SkeletonData _data;
    const pelio2d::Ref<pelio2d::Texture> _texture;
    Pose _pose;
    std::vector<Placement> _placements;
    std::map<int, pelio2d::Ref<Entry>> _tracks;
    std::map<std::pair<const Animation*, const Animation*>, float> _mixes;
    pelio2d::BlendFactors _blend = pelio2d::BlendFactors::premultiplied;
    // Kept between frames for their capacity.
    std::vector<pelio2d::Vertex> _vertices;
    std::vector<uint16_t> _indices;
};

} // namespace skeleton
