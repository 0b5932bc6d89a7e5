/*
 * Loads named rectangles, grouped by scene, from a property list when the instance is made, and
 * tests touch points against them.
 */
#include "device/Heatmap.h"

#include "platform/engine/base/Director.h"
#include "platform/package/Files.h"

namespace zu {

using namespace pelio2d;

Heatmap* Heatmap::shared()
{
    static auto* instance = new Heatmap;
    return instance;
}

Heatmap::Scenes Heatmap::loadData()
{
    const Value listed = Files::properties("heatmap.plist")["scenes"];
    Scenes scenes;
    for (const std::string& scene : listed.keys()) {
        std::vector<HeatObject>& objects = scenes[scene];
        for (const std::string& key : listed[scene].keys()) {
            const Value& entry = listed[scene][key];
            const auto number = [&](const char* field) { return int(entry[field].asInt()); };
            objects.push_back({entry["name"].asText(), number("x"), number("y"), number("width"), number("height")});
        }
    }
    return scenes;
}

std::vector<std::string> Heatmap::log(const std::string& scene, const Vec2& point)
{
    // Looked up with `find`, so that an unknown scene isn't added to the map.
    const auto found = scenes.find(scene);
    if (found == scenes.end())
        return {};
    const Vec2 centre = Director::shared().visibleArea().centre();
    std::vector<std::string> hits;
    for (const HeatObject& object : found->second) {
        // With the centre at (512, 384), an object at (-100, 50) of 200 x 100 covers x from 412 to
        // 612 and y from 434 to 534.
        const Rect area(centre + Vec2(object.x, object.y), Size(object.width, object.height));
        // A name that was never set gets an entry of false here, so it counts as enabled.
        if (area.containsPoint(point) && !touchDisabled[object.name])
            hits.push_back(object.name);
    }
    return hits;
}

} // namespace zu
