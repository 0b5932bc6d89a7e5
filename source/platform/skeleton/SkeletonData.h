#pragma once

#include "platform/engine/base/Geometry.h"

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

// What a skeleton's two files hold, with every name resolved to an index. SkeletonReader.h describes the files.
namespace skeleton {

/// A shape that a slot can show, in the space of the slot's bone.
struct Attachment {
    enum class Kind { Region, BoundingBox, Mesh, Other };

    std::string name;
    Kind kind = Kind::Other;
    std::vector<pelio2d::Vec2> points;
    /// How many of the first points are the outline. Only a mesh has others.
    size_t hull = 0;
    /// One for each point, in pixels of the atlas. A bounding box has neither these nor triangles.
    std::vector<pelio2d::Vec2> texels;
    std::vector<uint16_t> triangles;
};

/// An animated property: x and y, an angle, a colour from 0 to 1, or the index of an attachment (-1 for none).
using Value = std::array<float, 4>;

/// All animated properties of a skeleton. Bones and slots know the indexes of theirs.
using Pose = std::vector<Value>;

struct Bone {
    std::string name;
    /// -1 for the root.
    int parent = -1;
    size_t at = 0, turn = 0, scale = 0;
};

struct SlotData {
    std::string name;
    size_t bone = 0;
    std::vector<Attachment> attachments;
    size_t show = 0, colour = 0;
};

/// The keys of one property. Their values already include the rest pose.
struct Timeline {
    enum class Curve { Linear, Smooth, Step };
    struct Key {
        float time = 0;
        Value value{};
        /// Leads to the next key.
        Curve curve = Curve::Linear;
    };

    size_t property = 0;
    /// False for attachments, of which there is no mixture.
    bool blends = true;
    /// At least one, in order of time.
    std::vector<Key> keys;
};

struct Animation {
    float length = 0;
    std::vector<Timeline> timelines;
};

struct SkeletonData {
    /// The atlas's picture, as the atlas names it.
    std::string picture;
    /// Parents first.
    std::vector<Bone> bones;
    std::vector<SlotData> slots;
    Pose restPose;
    std::map<std::string, Animation, std::less<>> animations;
};

} // namespace skeleton
