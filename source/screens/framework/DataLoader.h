#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Geometry.h"

#include <string>
#include <vector>

namespace json {
class Struct;
}

namespace ObjectsData {

struct StaticObject {
    std::string path;
    pelio2d::Vec2 position, anchorPoint;
    float rotation = 0;
    pelio2d::Vec2 scale;
    pelio2d::RgbColour colour;
    int userValue = 0;
    bool flipX = false;
};

struct AnimatedObject {
    static constexpr int noType = -1;

    std::string path;
    pelio2d::Vec2 position;
    float rotation = 0;
    pelio2d::Vec2 scale;
    float delay = 0, delayDelta = 0;
    /// See `DataLoader::getType`.
    int type = noType;
};

} // namespace ObjectsData

/// Each list is in the order of the file. This is not the store's `zu::DataResult`.
struct DataResult {
    std::vector<ObjectsData::AnimatedObject> idle, idleTouch, idleDelayTouch, delayTouch;
    std::vector<ObjectsData::StaticObject> staticObjects;
};

/// Reads a scene file (see SceneFile.h) into plain records, for a book that builds its own nodes.
///
/// Sprites become static objects. Empty nodes become animated ones, by their "UserData", a text like
/// "type: IDLE_TOUCH; path: fox/fox; delay: 2; delay_delta: 1". A damaged file, a missing required key or a value of
/// the wrong kind throws the JSON library's exception.
///
/// Offered to other books; the sample book doesn't use it.
struct DataLoader {
    static DataResult parseJsonFile(const std::string& path);
    static void parseData(const json::Struct& file, DataResult& result);
    static void parseAnimation(const json::Struct& node, DataResult& result);
    static void parseUserData(std::string text, ObjectsData::AnimatedObject& object);
    static void parseValue(const std::string& key, const std::string& value, ObjectsData::AnimatedObject& object);
    static pelio2d::RgbColour parseColor(const json::Struct& colour);
    /// "IDLE_TOUCH" is 1, "IDLE_DELAY_TOUCH" 2, "DELAY_TOUCH" 3, and anything else 0.
    static int getType(const std::string& text);
    /// Pairs of integers between commas. Half a pair is logged and left out.
    static std::vector<pelio2d::Vec2> parseIntervals(const std::string& text);
    static pelio2d::Vec2 parseInterval(const std::string& text);
};
