/*
 * Holds a skeleton and its atlas as JSON text, which write() puts into a folder together with a
 * picture of two pixels. The exact spelling matters, since SkeletonTest damages these strings by
 * searching for pieces of them.
 */
#pragma once

#include "platform/engine/render/Image.h"
#include "support/TempPackage.h"

#include <string>

/// A small skeleton: a red square of 20 on the bone "Arm", a green mesh to the right of the root, a diamond above it.
namespace puppet {

inline const std::string atlas =
    R"({"picture": "puppet.png", "regions": {"red": [0, 0, 1, 1], "green": [1, 0, 1, 1]}})";

// In "curves" the first key holds 10 until second 1, then x eases from 20 to 84 by second 2. A
// quarter of the way smoothstep gives 0.15625, and 20 + 0.15625 * 64 = 30.
inline const std::string data = R"({
"bones": [{"name": "root"}, {"name": "Arm", "parent": "root"}],
"slots": [{"name": "Hand", "bone": "Arm", "show": "Square"}, {"name": "flag", "bone": "root", "show": "flag"},
          {"name": "zone", "bone": "root", "show": "diamond"}],
"attachments": {
 "Hand": {"Square": {"kind": "region", "region": "red", "size": [20, 20]}},
 "flag": {"flag": {"kind": "mesh", "region": "green", "hull": 3, "points": [[40, 0], [200, 0], [40, 40], [40, -40]],
                   "uv": [[0.5, 0.5], [0.5, 0.5], [0.5, 0.5], [0.5, 0.5]], "triangles": [0, 1, 2, 0, 3, 1]}},
 "zone": {"diamond": {"kind": "box", "points": [[0, 5], [20, 25], [0, 45], [-20, 25]]}}},
"animations": {
 "right": {"length": 1, "bones": {"Arm": {"at": [[0, 0, 0], [1, 100, 0]]}}},
 "up": {"length": 1, "bones": {"Arm": {"at": [[0, 0, 40]]}}},
 "curves": {"length": 3, "bones": {"Arm": {"at": [[0.5, 10, 0, "step"], [1, 20, 0, "smooth"], [2, 84, 0]]}}},
 "turn": {"length": 1, "bones": {"root": {"turn": [[0, 90]], "scale": [[0, 2, 1]]}}},
 "fade": {"length": 1, "slots": {"flag": {"colour": [[0, "ffffff00"]]}, "Hand": {"show": [[0, "Square"], [0.5, ""]]}}}}
})";

/// Writes the three files, and returns the skeleton's source.
inline std::string write(const std::string& folder)
{
    // One red and one green RGBA pixel, side by side, matching the atlas regions at x 0 and x 1.
    const unsigned char pixels[] = {255, 0, 0, 255, 0, 255, 0, 255};
    support::writeFile(folder + "/puppet.json", data);
    support::writeFile(folder + "/puppet_full.atlas", atlas);
    pelio2d::Image picture;
    picture.setPixels(pixels, 2, 1, false);
    picture.save(folder + "/puppet.png");
    return folder + "/puppet";
}

} // namespace puppet
