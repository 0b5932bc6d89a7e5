/*
 * Loads a figure, moves it by the animations on its tracks and draws it with one texture. Each
 * step lets the running entries write into the shared pose, track by track, and then turns that
 * pose into a world placement for each bone. Outlines and drawing read these placements, so a
 * newly started animation shows only after the next step. Drawing gathers the triangles of all
 * visible attachments in two buffers and sends them in as few calls as 16-bit indexes allow.
 */
#include "platform/skeleton/Skeleton.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/TextureCache.h"
#include "platform/package/Files.h"
#include "platform/skeleton/SkeletonReader.h"

#include <algorithm>
#include <cmath>

namespace skeleton {

using pelio2d::Ref;
using pelio2d::Vec2;

namespace {

/// What indexes of 16 bits can reach.
constexpr size_t mostVertices = 0x10000;

pelio2d::ByteColour vertexColour(const Value& colour)
{
    // Clamped first, because a value outside 0 to 1 would not fit the byte. Adding a half rounds
    // to the nearest: 0.5 gives 128.
    const auto byte = [&](size_t part) { return uint8_t(std::clamp(colour[part], 0.f, 1.f) * 255 + 0.5f); };
    return pelio2d::premultiplied({byte(0), byte(1), byte(2), byte(3)});
}

} // namespace

Skeleton* Skeleton::create(const std::string& dataFile, const std::string& atlasFile, float scale)
{
    std::optional<SkeletonData> data = readSkeleton(dataFile, atlasFile, scale);
    if (!data)
        return nullptr;
    // The picture is looked up beside the atlas: "a/hero.atlas" leaves "a/". Without a slash
    // `rfind` gives `npos`, which wraps to 0 when 1 is added, and the folder is empty.
    const std::string picture = atlasFile.substr(0, atlasFile.rfind('/') + 1) + data->picture;
    if (!pelio2d::Files::exists(picture)) {
        pelio2d::logError("The picture %s of the atlas %s is missing", picture.c_str(), atlasFile.c_str());
        return nullptr;
    }
    pelio2d::Texture* texture = pelio2d::TextureCache::add(picture);
    return texture ? pelio2d::pooled(new Skeleton(std::move(*data), texture)) : nullptr;
}

// Pose and placements are built from `_data`, as the parameter has been moved from by then; this
// relies on `_data` being declared before them. The bones are placed at once, so outlines are
// right before the first step.
Skeleton::Skeleton(SkeletonData data, pelio2d::Texture* texture)
    : _data(std::move(data)), _texture(texture), _pose(_data.restPose), _placements(_data.bones.size())
{
    placeBones();
}

void Skeleton::advance(float seconds)
{
    // A negative, infinite or NaN step is dropped whole: nothing moves and no listener runs.
    if (!std::isfinite(seconds) || seconds < 0)
        return;
    // Completions are gathered first and reported once all tracks and bones are done. Listeners
    // thus see the finished pose and can change `_tracks` without disturbing the loop over it. A
    // loop that ended three rounds is listed three times, and the reference keeps an entry alive
    // after it is replaced.
    std::vector<std::pair<int, Ref<Entry>>> completions;
    for (const auto& [track, entry] : _tracks)
        if (!entry->isPaused())
            completions.insert(completions.end(), size_t(entry->advance(seconds, _pose)), {track, entry});
    placeBones();

    // A listener may release the last other reference to this skeleton while the loop still needs
    // it.
    const Ref<Skeleton> alive(this);
    for (const auto& completion : completions) {
        Entry& entry = *completion.second;
        // A copy, since it may replace itself.
        const Entry::Listener listener = entry._listener;
        // Checked anew for each completion, since a listener called before may have replaced or
        // cleared this entry.
        if (listener && current(completion.first).get() == &entry)
            pelio2d::guarded("A skeleton's listener", [&] { listener(entry); });
    }
}

// Parents must stand before their children in `bones`, because a child uses the placement computed
// earlier in the same pass. A negative parent marks a root, which starts from the unmoved axes.
void Skeleton::placeBones()
{
    for (size_t i = 0; i < _data.bones.size(); ++i) {
        const Bone& bone = _data.bones[i];
        const Placement parent = bone.parent < 0 ? Placement() : _placements[size_t(bone.parent)];
        const Value &at = _pose[bone.at], &scale = _pose[bone.scale];
        const float radians = _pose[bone.turn][0] * float(M_PI / 180);
        const float cosine = std::cos(radians), sine = std::sin(radians);
        // The bone's axes are turned and scaled, then expressed in world space through the parent,
        // so children inherit both. At 90 degrees and scale 1 under an unmoved parent, x points to
        // (0, 1) and y to (-1, 0).
        _placements[i] = {parent.point({at[0], at[1]}), parent.direction(Vec2(cosine, sine) * scale[0]),
                          parent.direction(Vec2(-sine, cosine) * scale[1])};
    }
}

Ref<Entry> Skeleton::current(int track) const
{
    const auto found = _tracks.find(track);
    return found == _tracks.end() ? nullptr : found->second;
}

const Animation* Skeleton::findAnimation(const std::string& name) const
{
    const auto found = _data.animations.find(name);
    return found == _data.animations.end() ? nullptr : &found->second;
}

// The pose is not touched here: a blend copies it as the last step left it, and the new animation
// first writes to it in `advance`. Without a positive mix for this pair the figure changes over in
// one step. Playing the same animation again also makes a new entry that starts from the
// beginning.
Ref<Entry> Skeleton::play(int track, const std::string& name, bool loop, bool reverse)
{
    const Animation* animation = findAnimation(name);
    if (!animation)
        return nullptr;
    const auto entry = Ref<Entry>::adopt(new Entry(*animation, loop, reverse));
    if (const Ref<Entry> earlier = current(track)) {
        const auto mix = _mixes.find({earlier->_playhead.animation, animation});
        if (mix != _mixes.end() && mix->second > 0)
            entry->blendFrom(*earlier, _pose, mix->second);
    }
    return _tracks[track] = entry;
}

// The pair has a direction: a mix from walk to run says nothing about run to walk. The keys are
// addresses inside `_data`, which is constant and so keeps them valid. Zero or less turns blending
// off for the pair.
void Skeleton::setMix(const std::string& from, const std::string& to, float seconds)
{
    const Animation *earlier = findAnimation(from), *later = findAnimation(to);
    if (earlier && later)
        _mixes[{earlier, later}] = seconds;
}

// The pose keeps the choice of attachment as a number, where a negative one means none. Any other
// must be below the slot's count of attachments, as it is not checked here.
const Attachment* Skeleton::shownBy(const SlotData& slot) const
{
    const float index = _pose[slot.show][0];
    return index < 0 ? nullptr : &slot.attachments[size_t(index)];
}

// An entry's position in the result is the index that `outline` takes.
std::vector<Skeleton::Slot> Skeleton::slots() const
{
    std::vector<Slot> all;
    for (const SlotData& slot : _data.slots)
        all.push_back({slot.name, _data.bones[slot.bone].name, shownBy(slot)});
    return all;
}

// An index out of range and a slot that shows nothing both give an empty list.
std::vector<Vec2> Skeleton::outline(size_t index) const
{
    const Attachment* attachment = index < _data.slots.size() ? shownBy(_data.slots[index]) : nullptr;
    if (!attachment)
        return {};
    std::vector<Vec2> points = attachment->points;
    for (Vec2& point : points)
        point = _placements[_data.slots[index].bone].point(point);
    return points;
}

void Skeleton::draw(const pelio2d::Mat4& transform, uint32_t)
{
    pelio2d::ProgramState::standard(pelio2d::ShaderProgram::Standard::Textured)->apply(transform);
    pelio2d::GlRecord& record = pelio2d::GlRecord::shared();
    record.bindTexture(_texture->glName());
    record.setBlend(_blend);
    // The vertices are read straight from the program's memory, which needs the default vertex
    // array. The three enabled attributes are those that `drawTriangles` points to: position,
    // colour and texture coordinate.
    record.bindVertexArray(0);
    record.enableAttributes(0b111);

    // Slots are drawn in their stored order, so later ones lie over earlier ones. Attachments
    // without triangles are skipped here, though `outline` still gives their points.
    for (const SlotData& slot : _data.slots)
        if (const Attachment* attachment = shownBy(slot); attachment && !attachment->triangles.empty())
            addTriangles(slot, *attachment);
    drawTriangles();
}

void Skeleton::addTriangles(const SlotData& slot, const Attachment& attachment)
{
    // Sends what is gathered before an index could pass 65535: with 65530 vertices waiting, 10
    // more would make 65540, so the new attachment starts again from vertex 0.
    if (_vertices.size() + attachment.points.size() > mostVertices)
        drawTriangles();
    // Must run before the points are added, while the buffer's size is still the number of this
    // attachment's first vertex. With 4 vertices present, index 2 becomes 6.
    for (const uint16_t index : attachment.triangles)
        _indices.push_back(uint16_t(_vertices.size() + index));

    const pelio2d::ByteColour colour = vertexColour(_pose[slot.colour]);
    const auto width = float(_texture->pixelWidth()), height = float(_texture->pixelHeight());
    for (size_t i = 0; i < attachment.points.size(); ++i) {
        const Vec2 point = _placements[slot.bone].point(attachment.points[i]), texel = attachment.texels[i];
        // Texels are counted in pixels and divided by the picture's size: 64 in a width of 256
        // gives 0.25.
        _vertices.push_back({{point.x, point.y, 0}, colour, {texel.x / width, texel.y / height}});
    }
}

void Skeleton::drawTriangles()
{
    // With nothing gathered there is no first vertex to point to.
    if (_indices.empty())
        return;
    const pelio2d::Vertex& first = _vertices.front();
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof first, &first.position);
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof first, &first.colour);
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof first, &first.texCoord);
    // OpenGL has taken the vertices and indexes from memory when this call returns, so both
    // buffers can be emptied right after it.
    glDrawElements(GL_TRIANGLES, GLsizei(_indices.size()), GL_UNSIGNED_SHORT, _indices.data());
    _vertices.clear();
    _indices.clear();
}

} // namespace skeleton
