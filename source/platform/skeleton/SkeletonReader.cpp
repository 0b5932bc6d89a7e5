/*
 * Turns the parsed JSON of an atlas and a skeleton file into one `SkeletonData`, checking types,
 * counts, names and ranges on the way. `readSkeleton` runs a `Reader` over the atlas first, since
 * attachments look up their regions, and then over the data. There the order is bones, slots,
 * attachments, rest pose, animations, because each step resolves names against lists that earlier
 * steps have filled. Small helpers check a JSON value before they take it, and raise
 * `std::runtime_error` on a fault. `readFile` alone catches that, logs it and reports failure.
 */
#include "platform/skeleton/SkeletonReader.h"

#include "platform/engine/base/Mat4.h"
#include "platform/package/Files.h"
#include "platform/package/JsonFile.h"
#include "platform/package/Log.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace skeleton {

namespace {

using Json = rapidjson::Value;
using pelio2d::Rect;
using pelio2d::Vec2;
using Regions = std::map<std::string, Rect>;

// Holds for lists of bones and slots, and for objects read through `membersOf`.
constexpr size_t mostOfEach = 256;
/// Triangles have indexes of 16 bits.
constexpr size_t mostPoints = 0x10000;
// Far inside the range of a float, so that narrowing a number that passed the check cannot give
// infinity.
constexpr double largestNumber = 1e9;

// The error raised here ends the reading of the whole file, since nothing below `readFile` catches
// it. A name, if given, is added in quotes.
void require(bool condition, const char* fault, const std::string& name = {})
{
    if (!condition)
        throw std::runtime_error(name.empty() ? fault : std::string(fault) + " \"" + name + '"');
}

// RapidJSON only asserts that a value has the type asked for, so the type is checked before
// `GetObject`. The result is a view into the document, not a copy.
Json::ConstObject object(const Json& json)
{
    require(json.IsObject(), "an object is expected");
    return json.GetObject();
}

// Both bounds are inclusive: 4 and 4 ask for exactly four entries.
Json::ConstArray list(const Json& json, size_t least = 0, size_t most = SIZE_MAX)
{
    require(json.IsArray(), "a list is expected");
    require(json.Size() >= least && json.Size() <= most, "a list is too short or too long");
    return json.GetArray();
}

// Null when the key is absent, but a fault when `json` itself is no object. The pointer leads into
// the document and lasts only as long as that does.
const Json* find(const Json& json, const char* key)
{
    const auto members = object(json);
    const auto found = members.FindMember(key);
    return found == members.end() ? nullptr : &found->value;
}

const Json& get(const Json& json, const char* key)
{
    const Json* found = find(json, key);
    require(found, "missing key", key);
    return *found;
}

/// Of an object that may be left out.
Json::ConstObject membersOf(const Json& json, const char* key)
{
    // Static, because the returned view refers to this value after the function has ended.
    static const Json empty(rapidjson::kObjectType);
    const Json* found = find(json, key);
    const auto members = object(found ? *found : empty);
    require(members.MemberCount() <= mostOfEach, "too many entries in", key);
    return members;
}

std::string text(const Json& json)
{
    require(json.IsString(), "a text is expected");
    return json.GetString();
}

// The size is checked as a double, before the value is narrowed to a float.
float number(const Json& json)
{
    require(json.IsNumber() && std::abs(json.GetDouble()) <= largestNumber, "a number is expected");
    return json.GetFloat();
}

// Only a missing key gives 0. A key with a value of another type is still a fault.
float numberAt(const Json& json, const char* key)
{
    const Json* found = find(json, key);
    return found ? number(*found) : 0;
}

Vec2 pair(const Json& json)
{
    const auto both = list(json, 2, 2);
    return {number(both[0]), number(both[1])};
}

Vec2 pairAt(const Json& json, const char* key, Vec2 missing = {})
{
    const Json* found = find(json, key);
    return found ? pair(*found) : missing;
}

// The limit itself is excluded. `IsUint` also refuses negative numbers and fractions.
size_t indexBelow(const Json& json, size_t limit)
{
    require(json.IsUint() && json.GetUint() < limit, "a point is named that the mesh lacks");
    return json.GetUint();
}

// Eight hexadecimal digits, red first and alpha last: "ff800040" gives 1, 128/255 = 0.502, 0 and
// 64/255 = 0.251. The digits are checked beforehand because `stoul` would accept a sign, leading
// spaces or "0x", and would stop quietly at a wrong character.
Value colour(const Json& json)
{
    const std::string digits = text(json);
    require(digits.size() == 8 && digits.find_first_not_of("0123456789abcdefABCDEF") == digits.npos, "malformed colour",
            digits);
    const unsigned long bits = std::stoul(digits, nullptr, 16);
    const auto part = [bits](int shift) { return float(bits >> shift & 0xFF) / 255; };
    return {part(24), part(16), part(8), part(0)};
}

Timeline::Curve curve(const Json& json)
{
    const std::string name = text(json);
    require(name == "smooth" || name == "step", "unknown curve", name);
    return name == "smooth" ? Timeline::Curve::Smooth : Timeline::Curve::Step;
}

// A linear search, in which the first of several equal names wins. An unknown name is a fault, so
// the result is always a valid index.
template <class Named>
size_t indexOf(const std::vector<Named>& all, const Json& json, const char* fault)
{
    const std::string name = text(json);
    const auto found = std::find_if(all.begin(), all.end(), [&](const Named& one) { return one.name == name; });
    require(found != all.end(), fault, name);
    return size_t(found - all.begin());
}

// The empty name gives -1, for no attachment. Otherwise the index within this slot's own list
// travels as a float, so the slot's attachments must be complete before this is called.
Value shownAttachment(const SlotData& slot, const Json& name)
{
    return {text(name).empty() ? -1 : float(indexOf(slot.attachments, name, "unknown attachment"))};
}

/// Adds the timeline that the key names, if it is there. `valueOf` gets the first of a key's `width` values.
void readTimeline(const Json& json, const char* key, size_t property, rapidjson::SizeType width, Animation& animation,
                  const std::function<Value(const Json*)>& valueOf)
{
    // An empty list counts like a missing one. Thus a timeline that exists has at least one key.
    const Json* keys = find(json, key);
    if (!keys || list(*keys).Empty())
        return;
    Timeline& timeline = animation.timelines.emplace_back();
    timeline.property = property;
    timeline.blends = key != std::string_view("show");
    float earliest = 0;
    for (const Json& one : list(*keys)) {
        // The time, the values and perhaps a curve. With a width of 2, [0.5, 10, 20] and [0.5, 10,
        // 20, "smooth"] both pass, while [0.5, 10] is too short.
        const auto parts = list(one, 1 + width, 2 + width);
        Timeline::Key read{number(parts[0]), valueOf(&parts[1])};
        // Starting from 0, this refuses negative times too. Two keys may share a time.
        require(read.time >= earliest && read.time <= animation.length, "a time is out of order or too late in", key);
        if (parts.Size() > 1 + width)
            read.curve = curve(parts[1 + width]);
        // An index has nothing between two values, so a curve named in the file is checked but
        // then replaced.
        if (!timeline.blends)
            read.curve = Timeline::Curve::Step;
        earliest = read.time;
        timeline.keys.push_back(read);
    }
}

// Keeps what one step finds for the next: the regions of the atlas, and the half-built data whose
// names are being resolved. `readAtlas` must come before `readData`.
class Reader {
public:
    explicit Reader(float scale) : _scale(scale) {}

    void readAtlas(const Json& json)
    {
        data.picture = text(get(json, "picture"));
        get(json, "regions");
        // `membersOf` would take missing regions for an empty object, so the call of `get` before
        // it makes the key compulsory.
        for (const auto& region : membersOf(json, "regions")) {
            const auto sides = list(region.value, 4, 4);
            // When a name occurs twice, the last rectangle stays.
            _regions[text(region.name)] = {number(sides[0]), number(sides[1]), number(sides[2]), number(sides[3])};
        }
    }

    void readData(const Json& json)
    {
        for (const Json& bone : list(get(json, "bones"), 1, mostOfEach))
            readBone(bone);
        // Kept for the second pass over the slots below.
        const auto slots = list(get(json, "slots"), 0, mostOfEach);
        for (const Json& slot : slots)
            readSlot(slot);
        // The slots exist by now, and a name without a slot is a fault. The order in the file
        // decides the index of an attachment.
        for (const auto& slot : membersOf(json, "attachments"))
            for (const auto& attachment : object(slot.value))
                slotNamed(slot.name).attachments.push_back(readAttachment(text(attachment.name), attachment.value));
        // "show" names an attachment, which was still unknown when `readSlot` ran. `readSlot` adds
        // one slot per entry, so `i` means the same slot in both lists. A slot without the key
        // keeps the -1 it began with.
        for (rapidjson::SizeType i = 0; i < slots.Size(); ++i)
            if (const Json* shown = find(slots[i], "show"))
                data.restPose[data.slots[i].show] = shownAttachment(data.slots[i], *shown);
        for (const auto& animation : membersOf(json, "animations"))
            data.animations[text(animation.name)] = readAnimation(animation.value);
    }

    SkeletonData data;

private:
    // Appends a rest value and returns its index, which the bone or slot keeps. Braced lists are
    // evaluated from left to right, so with two bones these have the properties 0 to 2 and 3 to 5,
    // and the first slot has 6 and 7.
    size_t addProperty(const Value& rest)
    {
        data.restPose.push_back(rest);
        return data.restPose.size() - 1;
    }

    size_t boneIndex(const Json& name) const { return indexOf(data.bones, name, "unknown bone"); }
    SlotData& slotNamed(const Json& name) { return data.slots[indexOf(data.slots, name, "unknown slot")]; }

    void readBone(const Json& json)
    {
        // The first bone is the root, whatever parent it may name. A later one is looked up among
        // the bones already added, so it cannot name itself or a bone further down, and parents
        // end up first.
        const int parent = data.bones.empty() ? -1 : int(boneIndex(get(json, "parent")));
        // `_scale` applies to lengths only. The bone's own scale is a factor and stays as it is.
        const Vec2 at = pairAt(json, "at") * _scale, scale = pairAt(json, "scale", {1, 1});
        data.bones.push_back({text(get(json, "name")), parent, addProperty({at.x, at.y}),
                              addProperty({numberAt(json, "turn")}), addProperty({scale.x, scale.y})});
    }

    // At rest a slot shows nothing at first and is opaque white. `readData` fills in the
    // attachment later.
    void readSlot(const Json& json)
    {
        data.slots.push_back(
            {text(get(json, "name")), boneIndex(get(json, "bone")), {}, addProperty({-1}), addProperty({1, 1, 1, 1})});
    }

    Attachment readAttachment(const std::string& name, const Json& json) const
    {
        const std::string kind = text(get(json, "kind"));
        require(kind == "region" || kind == "box" || kind == "mesh", "unknown kind", kind);
        Attachment attachment = kind == "region" ? readRegion(json) : kind == "box" ? readBox(json) : readMesh(json);
        attachment.name = name;
        // The one place where points are scaled, for all three kinds. The texels stay in pixels of
        // the atlas.
        for (Vec2& point : attachment.points)
            point = point * _scale;
        return attachment;
    }

    Attachment readRegion(const Json& json) const
    {
        Attachment region;
        region.kind = Attachment::Kind::Region;
        const Vec2 at = pairAt(json, "at"), size = pairAt(json, "size");
        const pelio2d::Mat4 turn = pelio2d::Mat4::rotation(-numberAt(json, "turn"));
        // From the lower left corner counter-clockwise. V points down and y up, so the y term is
        // reversed: with a size of 100 by 40 and no turn, (0, 1) becomes (-50, -20) and (1, 0)
        // becomes (50, 20), both relative to `at`.
        for (const Vec2 uv : {Vec2(0, 1), Vec2(1, 1), Vec2(1, 0), Vec2(0, 0)}) {
            region.points.push_back(at + turn.transform(Vec2((uv.x - 0.5f) * size.x, (0.5f - uv.y) * size.y)));
            region.texels.push_back(texel(json, uv));
        }
        region.hull = 4;
        // Two triangles that share the diagonal from corner 0 to corner 2.
        region.triangles = {0, 1, 2, 2, 3, 0};
        return region;
    }

    static Attachment readBox(const Json& json)
    {
        Attachment box;
        box.kind = Attachment::Kind::BoundingBox;
        for (const Json& point : list(get(json, "points"), 3, mostPoints))
            box.points.push_back(pair(point));
        box.hull = box.points.size();
        return box;
    }

    // Takes its points, with their limits, from `readBox`, and then replaces the kind and the hull
    // that a box has.
    Attachment readMesh(const Json& json) const
    {
        Attachment mesh = readBox(json);
        mesh.kind = Attachment::Kind::Mesh;
        const size_t count = mesh.points.size();
        for (const Json& uv : list(get(json, "uv"), count, count))
            mesh.texels.push_back(texel(json, pair(uv)));
        // The indexes are below `count`, which is at most 0x10000, so the cast to 16 bits loses
        // nothing.
        for (const Json& index : list(get(json, "triangles")))
            mesh.triangles.push_back(uint16_t(indexBelow(index, count)));
        require(mesh.triangles.size() % 3 == 0, "a triangle is incomplete");
        const Json* hull = find(json, "hull");
        // The hull is a count, not an index, and may equal the number of points, hence the limit
        // of `count + 1`. Without the key no outline is marked.
        mesh.hull = hull ? indexBelow(*hull, count + 1) : 0;
        return mesh;
    }

    // In a region [100, 200, 64, 32] the uv (0.5, 1) gives the texel (132, 232).
    Vec2 texel(const Json& attachment, Vec2 uv) const
    {
        const std::string name = text(get(attachment, "region"));
        const auto found = _regions.find(name);
        require(found != _regions.end(), "unknown region", name);
        const Rect& region = found->second;
        return region.origin + Vec2(uv.x * region.size.width, uv.y * region.size.height);
    }

    Animation readAnimation(const Json& json)
    {
        Animation animation;
        // Read before the keys, whose times are checked against it. With the length left out, only
        // keys at time 0 pass.
        animation.length = numberAt(json, "length");
        require(animation.length >= 0, "a length is negative");
        for (const auto& bone : membersOf(json, "bones"))
            readBoneKeys(bone.value, data.bones[boneIndex(bone.name)], animation);
        for (const auto& keys : membersOf(json, "slots")) {
            const SlotData& slot = slotNamed(keys.name);
            readTimeline(keys.value, "show", slot.show, 1, animation,
                         [&](const Json* name) { return shownAttachment(slot, *name); });
            // Unlike the keys of bones, a colour replaces the one at rest.
            readTimeline(keys.value, "colour", slot.colour, 1, animation, [](const Json* hex) { return colour(*hex); });
        }
        return animation;
    }

    void readBoneKeys(const Json& json, const Bone& bone, Animation& animation) const
    {
        // The references stay valid because no property is added while animations are read.
        const Value &at = data.restPose[bone.at], &turn = data.restPose[bone.turn], &scale = data.restPose[bone.scale];
        readTimeline(json, "at", bone.at, 2, animation, [&](const Json* values) {
            // The rest position is already scaled, so only the key's part is multiplied here. With
            // a scale of 2, a rest of 10 is stored as 20, and a key of 5 gives 20 + 10 = 30.
            return Value{at[0] + number(values[0]) * _scale, at[1] + number(values[1]) * _scale};
        });
        readTimeline(json, "turn", bone.turn, 1, animation,
                     [&](const Json* values) { return Value{turn[0] + number(values[0])}; });
        readTimeline(json, "scale", bone.scale, 2, animation, [&](const Json* values) {
            // Factors multiply: a rest scale of 2 and a key of 1.5 give 3.
            return Value{scale[0] * number(values[0]), scale[1] * number(values[1])};
        });
    }

    const float _scale;
    Regions _regions;
};

// The document lives only during the call of `read`, which must copy what it wants to keep. Errors
// other than `std::runtime_error` pass through to the caller.
bool readFile(const std::string& file, const std::function<void(const Json&)>& read)
{
    try {
        require(pelio2d::Files::exists(file), "it is missing");
        const rapidjson::Document json = pelio2d::parseJson(pelio2d::Files::text(file));
        require(json.IsObject(), "it is no JSON object");
        read(json);
        return true;
    } catch (const std::runtime_error& fault) {
        pelio2d::logError("Can't read the skeleton file %s: %s", file.c_str(), fault.what());
        return false;
    }
}

} // namespace

std::optional<SkeletonData> readSkeleton(const std::string& dataFile, const std::string& atlasFile, float scale)
{
    Reader reader(scale);
    // If the atlas fails, the data file is not tried, so there is one log line at most. Whatever
    // was read before a fault is dropped with the reader.
    if (!readFile(atlasFile, [&](const Json& json) { reader.readAtlas(json); }) ||
        !readFile(dataFile, [&](const Json& json) { reader.readData(json); }))
        return std::nullopt;
    // A member is not moved by itself on return, so without `std::move` all the lists would be
    // copied.
    return std::move(reader.data);
}

} // namespace skeleton
