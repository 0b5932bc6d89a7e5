#pragma once

#include "platform/engine/scene/Node.h"

#include <string>

namespace pelio2d {

/// Reads a layout of sprites and empty named nodes, as a scene editor exports it.
///
///     {"Content": {"Content": {"ObjectData": {"Children": [
///         {"ctype": "SpriteObjectData", "FileData": {"Path": "map/cloud.png"}, "Position": {"X": 300, "Y": 620},
///          "AnchorPoint": {"ScaleX": 0.5, "ScaleY": 0.5}, "Scale": {"ScaleX": 1, "ScaleY": 1},
///          "RotationSkewX": 15, "FlipX": false, "VisibleForFrame": true, "CColor": {"R": 255, "G": 240, "B": 200}},
///         {"ctype": "SingleNodeObjectData", "Name": "fox", "Position": {"X": 900, "Y": 120}}]}}}}
///
/// Children are drawn in order, and those of other types are skipped. The editor leaves out an anchor's parts that are
/// 0. The rotation is clockwise.
struct SceneFile {
    /// Null, with a log line, for a missing or damaged file. A child without its position or picture is logged and left
    /// out.
    static Node* read(const std::string& path);
};

} // namespace pelio2d
