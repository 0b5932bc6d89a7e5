/*
 * Turns the JSON of a scene file into plain records without creating any nodes. parseJsonFile
 * parses the text, and parseData walks the root's children in file order, so that a child becomes
 * a static object, goes to parseAnimation or is passed over. An animated object is filled in two
 * steps: from the node's own fields, then from its user data through parseUserData, parseValue and
 * getType. The methods share no state; the records gather in the DataResult handed along. The
 * interval parsers stand apart and read number pairs from text.
 */
#include "screens/framework/DataLoader.h"

#include "network/json/Unmarshaller.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <sstream>

using namespace pelio2d;
using ObjectsData::AnimatedObject;
namespace cast = json::cast;

namespace {

/// Without the empty pieces.
std::vector<std::string> split(const std::string& text, char separator)
{
    std::vector<std::string> pieces;
    std::istringstream stream(text);
    // Dropping empty pieces moves later ones forward: "1,,2" gives "1" and "2", so an empty piece
    // can't hold a position.
    for (std::string piece; std::getline(stream, piece, separator);)
        if (!piece.empty())
            pieces.push_back(piece);
    return pieces;
}

float numberOrZero(const json::Struct& owner, const char* key)
{
    return owner.hasKey(key) ? cast::Double(owner[key]) : 0;
}

Vec2 pairOf(const json::Value& value, const char* x, const char* y)
{
    return Vec2(cast::Double(cast::Struct(value)[x]), cast::Double(cast::Struct(value)[y]));
}

ObjectsData::StaticObject staticObjectOf(const json::Struct& node)
{
    constexpr int defaultUserValue = 5;
    // The anchor itself is required, but a missing coordinate in it counts as 0.
    const json::Struct& anchor = cast::Struct(node["AnchorPoint"]);
    // The values follow the order of StaticObject's fields, so a change there must be matched
    // here. A sprite's "UserData" has to be an integer, while parseAnimation expects text under
    // the same key.
    return {cast::String(cast::Struct(node["FileData"])["Path"]),
            pairOf(node["Position"], "X", "Y"),
            {numberOrZero(anchor, "ScaleX"), numberOrZero(anchor, "ScaleY")},
            numberOrZero(node, "RotationSkewX"),
            pairOf(node["Scale"], "ScaleX", "ScaleY"),
            DataLoader::parseColor(cast::Struct(node["CColor"])),
            node.hasKey("UserData") ? int(cast::Int(node["UserData"])) : defaultUserValue,
            node.hasKey("FlipX") && cast::Bool(node["FlipX"])};
}

} // namespace

DataResult DataLoader::parseJsonFile(const std::string& path)
{
    std::istringstream text(Files::text(path));
    json::Pool pool;
    DataResult result;
    parseData(cast::Struct(json::Unmarshaller(text).unmarshall(pool)), result);
    return result;
}

void DataLoader::parseData(const json::Struct& file, DataResult& result)
{
    // A pointer, because each step down the nested objects has to reseat it.
    const json::Struct* root = &file;
    for (const char* key : {"Content", "Content", "ObjectData"})
        root = &cast::Struct((*root)[key]);
    for (const json::Value* child : cast::Array((*root)["Children"])) {
        const json::Struct& node = cast::Struct(*child);
        const std::string& type = cast::String(node["ctype"]);
        // A sprite without "VisibleForFrame" counts as visible. Hidden sprites and other types add
        // no record.
        if (type == "SingleNodeObjectData")
            parseAnimation(node, result);
        else if (type == "SpriteObjectData" && (!node.hasKey("VisibleForFrame") || cast::Bool(node["VisibleForFrame"])))
            result.staticObjects.push_back(staticObjectOf(node));
        else if (type == "ButtonObjectData")
            logLine("BUTTON LOADED");
    }
}

void DataLoader::parseAnimation(const json::Struct& node, DataResult& result)
{
    // The node's name serves as the path until a "path" in the user data replaces it.
    AnimatedObject object{cast::String(node["Name"]), pairOf(node["Position"], "X", "Y"),
                          numberOrZero(node, "RotationSkewX"), pairOf(node["Scale"], "ScaleX", "ScaleY")};
    parseUserData(cast::String(node["UserData"]), object);
    if (object.type == AnimatedObject::noType)
        return logWarning("WARNING: Animation Object %s without type", object.path.c_str());
    // Indexed by the numbers of getType, so both must keep the same order: 2 selects
    // idleDelayTouch. The return above keeps noType, which is -1, from being used as an index.
    std::vector<AnimatedObject>* byType[] = {&result.idle, &result.idleTouch, &result.idleDelayTouch,
                                             &result.delayTouch};
    byType[object.type]->push_back(object);
}

void DataLoader::parseUserData(std::string text, AnimatedObject& object)
{
    // All white space goes, even inside values, so "type: IDLE_TOUCH; delay: 2" is split as
    // "type:IDLE_TOUCH;delay:2". The byte is unsigned because isspace is undefined for negative
    // values.
    text.erase(std::remove_if(text.begin(), text.end(), [](unsigned char byte) { return std::isspace(byte); }),
               text.end());
    for (const std::string& piece : split(text, ';')) {
        logLine("SPLITED TOKENS: %s", piece.c_str());
        if (const std::vector<std::string> parts = split(piece, ':'); parts.size() >= 2)
            parseValue(parts[0], parts[1], object);
        else
            logWarning("The user data \"%s\" of %s has no value", piece.c_str(), object.path.c_str());
    }
}

void DataLoader::parseValue(const std::string& key, const std::string& value, AnimatedObject& object)
{
    // Unknown keys are ignored, a repeated key overwrites the earlier value, and a delay that
    // isn't a number becomes 0.
    if (key == "path")
        object.path = value;
    else if (key == "type")
        object.type = getType(value);
    else if (key == "delay")
        object.delay = std::atof(value.c_str());
    else if (key == "delay_delta")
        object.delayDelta = std::atof(value.c_str());
}

RgbColour DataLoader::parseColor(const json::Struct& colour)
{
    const auto part = [&](const char* key) { return uint8_t(colour.hasKey("R") ? cast::Int(colour[key]) : 255); };
    return {part("R"), part("G"), part("B")};
}

int DataLoader::getType(const std::string& text)
{
    return text == "IDLE_TOUCH" ? 1 : text == "IDLE_DELAY_TOUCH" ? 2 : text == "DELAY_TOUCH" ? 3 : 0;
}

std::vector<Vec2> DataLoader::parseIntervals(const std::string& text)
{
    const std::vector<std::string> parts = split(text, ',');
    if (parts.size() % 2 != 0)
        logWarning("The intervals \"%s\" end with half a pair", text.c_str());
    std::vector<Vec2> intervals;
    // "1,2,3" gives only (1, 2). Writing i + 1 < size rather than i < size - 1 avoids unsigned
    // wraparound for an empty list.
    for (size_t i = 0; i + 1 < parts.size(); i += 2)
        intervals.emplace_back(std::atoi(parts[i].c_str()), std::atoi(parts[i + 1].c_str()));
    return intervals;
}

Vec2 DataLoader::parseInterval(const std::string& text)
{
    const std::vector<Vec2> intervals = parseIntervals(text);
    // Text without a full pair gives a default Vec2, not an error.
    return intervals.empty() ? Vec2() : intervals.front();
}
