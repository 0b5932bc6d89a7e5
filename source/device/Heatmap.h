#pragma once

#include "platform/engine/base/Geometry.h"

#include <map>
#include <string>
#include <vector>

namespace zu {

/// A named rectangle. Its lower left corner counts from the centre of the visible area.
struct HeatObject {
    std::string name;
    int x = 0, y = 0, width = 0, height = 0;
};

/// Tells which named areas of a scene a touch has hit. It records nothing. GL thread.
///
/// The areas come from "heatmap.plist": "scenes", the scene's name, any key, then the fields of a `HeatObject`.
///
/// Offered to other books; the sample book doesn't use it.
class Heatmap {
public:
    using Scenes = std::map<std::string, std::vector<HeatObject>>;

    static Heatmap* shared();
    static Scenes loadData();

    /// The names of the objects under the point, edges included, but for those whose touch is disabled.
    std::vector<std::string> log(const std::string& scene, const pelio2d::Vec2& point);
    void setDisableTouch(const std::string& object, bool disabled) { touchDisabled[object] = disabled; }

private:
    Scenes scenes = loadData();
    std::map<std::string, bool> touchDisabled;
};

} // namespace zu
