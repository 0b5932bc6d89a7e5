/*
 * Reads sheets into one table of frames, shared by the whole program and looked up by name alone.
 * The table holds a reference to each frame, and the frame one to its texture.
 */
#include "platform/engine/scene/SpriteSheets.h"

#include "platform/engine/render/TextureCache.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <map>
#include <set>

namespace pelio2d {

namespace {

struct Sheets {
    std::set<std::string> files;
    std::map<std::string, Ref<SpriteFrame>> frames;
};

Sheets& sheets()
{
    // Never deleted, so no frame or texture is released during static destruction at exit.
    static auto& sheets = *new Sheets;
    return sheets;
}

} // namespace

void SpriteSheets::add(const std::string& propertyList)
{
    std::string path = Files::fullPath(propertyList);
    if (path.empty() || sheets().files.count(path))
        return;

    Value sheet = Files::properties(path);
    const Value& frames = sheet["frames"];
    if (sheet["picture"].asText().empty() || frames.kind() != Value::Kind::Map) {
        logError("%s is no sprite sheet", path.c_str());
        return;
    }
    // "gui/menu.plist" gives "gui/". Without a slash, `npos + 1` wraps to 0 and the folder is
    // empty.
    Texture* texture = TextureCache::add(path.substr(0, path.rfind('/') + 1) + sheet["picture"].asText());
    if (!texture)
        return;

    // Noted only once the picture is loaded, so a failed sheet can be added again later.
    sheets().files.insert(path);
    for (const std::string& name : frames.keys()) {
        const Value& frame = frames[name];
        Rect rect(frame["x"].asInt(), frame["y"].asInt(), frame["width"].asInt(), frame["height"].asInt());
        // A name that is already known now means the newer frame.
        sheets().frames[name] = SpriteFrame::create(texture, rect, frame["rotated"].asBool());
    }
}

SpriteFrame* SpriteSheets::frame(const std::string& name)
{
    auto found = sheets().frames.find(name);
    return found == sheets().frames.end() ? nullptr : found->second.get();
}

} // namespace pelio2d
