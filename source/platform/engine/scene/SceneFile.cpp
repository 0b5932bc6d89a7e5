/*
 * Builds a node tree from a scene editor's JSON. `SceneFile::read` walks the list of children,
 * makes a sprite or an empty node for each supported type, and lets `arrange` set what both kinds
 * share. Values are fetched through small helpers that put a default in place of a missing or
 * wrongly typed value, so one incomplete child doesn't stop the rest.
 */
#include "platform/engine/scene/SceneFile.h"

#include "platform/engine/scene/Sprite.h"
#include "platform/package/Files.h"
#include "platform/package/JsonFile.h"
#include "platform/package/Log.h"

#include <rapidjson/pointer.h>

namespace pelio2d {

namespace {

using Json = rapidjson::Value;

/// By JSON pointer; a null value when it is missing.
const Json& at(const Json& json, const char* pointer)
{
    // Static, so that the returned reference stays valid. Callers can test its type straight away
    // without a null check.
    static const Json missing;
    const Json* found = rapidjson::Pointer(pointer).Get(json);
    return found ? *found : missing;
}

float number(const Json& json, const char* pointer, float missing)
{
    const Json& value = at(json, pointer);
    return value.IsNumber() ? value.GetFloat() : missing;
}

std::string text(const Json& json, const char* pointer)
{
    const Json& value = at(json, pointer);
    return value.IsString() ? value.GetString() : "";
}

// Null when the entry names no picture or the sprite can't be made; `read` then logs the child and
// leaves it out.
Node* spriteOf(const Json& entry)
{
    const std::string picture = text(entry, "/FileData/Path");
    Sprite* sprite = picture.empty() ? nullptr : Sprite::create(picture);
    if (!sprite)
        return nullptr;
    // Clamped before the conversion to a byte: 300 becomes 255. A missing part counts as 255, so
    // an entry without CColor leaves the picture's colours unchanged.
    const auto part = [&](const char* pointer) { return uint8_t(std::clamp(number(entry, pointer, 255), 0.f, 255.f)); };
    sprite->setColor({part("/CColor/R"), part("/CColor/G"), part("/CColor/B")});
    sprite->setAnchorPoint({number(entry, "/AnchorPoint/ScaleX", 0), number(entry, "/AnchorPoint/ScaleY", 0)});
    sprite->setFlippedX(at(entry, "/FlipX").IsTrue());
    return sprite;
}

void arrange(Node& node, const Json& entry)
{
    node.setName(text(entry, "/Name"));
    node.setPosition(number(entry, "/Position/X", 0), number(entry, "/Position/Y", 0));
    node.setScale(number(entry, "/Scale/ScaleX", 1), number(entry, "/Scale/ScaleY", 1));
    node.setRotation(number(entry, "/RotationSkewX", 0));
    // Only an explicit false hides the node, so a missing value means visible. FlipX is tested the
    // other way round, with `IsTrue`, because its default is false.
    node.setVisible(!at(entry, "/VisibleForFrame").IsFalse());
}

} // namespace

Node* SceneFile::read(const std::string& path)
{
    const rapidjson::Document file = parseJson(Files::text(path));
    // A document that failed to parse into this structure ends here as a null value, so one test
    // covers a missing and a damaged file.
    const Json& entries = at(file, "/Content/Content/ObjectData/Children");
    if (!entries.IsArray()) {
        logError("The scene file %s is missing or damaged", path.c_str());
        return nullptr;
    }

    Node* root = Node::create();
    for (rapidjson::SizeType index = 0; index < entries.Size(); index++) {
        const Json& entry = entries[index];
        const std::string type = text(entry, "/ctype");
        const bool isSprite = type == "SpriteObjectData";
        if (!isSprite && type != "SingleNodeObjectData")
            continue;
        Node* child = isSprite ? spriteOf(entry) : Node::create();
        // The index in the log counts the skipped types too, so it is the place in the file's
        // array.
        if (!child || !at(entry, "/Position").IsObject()) {
            logWarning("Child %u of the scene file %s lacks its position or picture", index, path.c_str());
            continue;
        }
        arrange(*child, entry);
        root->addChild(child);
    }
    return root;
}

} // namespace pelio2d
