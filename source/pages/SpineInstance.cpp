/*
 * Keeps, by track number, what should play on a skeleton and carries out named commands on it. A
 * change of animation or flag goes through `applyChange`, which restarts a playing track at once
 * and leaves a mark on a stopped one for `play` to act on. `start` hands the settings to the
 * skeleton and hooks up the completion. That hook only sets `completed`; the callback waits for
 * `runCallbacks`. Taps and rectangle queries read slot outlines and leave the tracks alone.
 */
#include "pages/SpineInstance.h"

#include "document/elements/Element.h"
#include "document/media/MediaCommands.h"
#include "pages/ScriptGuard.h"

#include <boost/lexical_cast/try_lexical_convert.hpp>

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

namespace Commands = Folio::Core::MediaCommands;
using Folio::Core::String;
using pelio2d::Rect;
using pelio2d::Ref;
using pelio2d::Vec2;
using skeleton::Attachment;
using skeleton::Entry;

namespace {

bool isBetween(float value, float a, float b)
{
    return value >= std::min(a, b) && value <= std::max(a, b);
}

/// Even-odd rule. Points on the outline are inside.
bool pointInPolygon(const std::vector<Vec2>& corners, size_t count, Vec2 point)
{
    if (count < 3)
        return false;
    bool inside = false;
    for (size_t i = 0; i < count; ++i) {
        const Vec2 from = corners[i], to = corners[(i + 1) % count];
        // Its size is twice the area of the triangle that the edge forms with the point, so the
        // tolerance below is an area, not a distance. From (0,0) to (10,10), the point (5,5.05)
        // gives 0.5 and counts as on the outline. From (4,0) to (4,10), the point (1,5) gives 30
        // on a rising edge, which is a crossing: the ray runs towards greater x.
        const float side = (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x);
        if (std::abs(side) < 1 && isBetween(point.x, from.x, to.x) && isBetween(point.y, from.y, to.y))
            return true;
        // An edge includes only its lower end, so a ray through a corner crosses once.
        if ((from.y > point.y) != (to.y > point.y) && (side > 0) == (to.y > from.y))
            inside = !inside;
    }
    return inside;
}

} // namespace

void* RML::SpineInstance::command(std::string_view name, void* data)
{
    static constexpr struct {
        std::string_view name;
        bool Track::*flag;
        bool value;
        Transition transition;
    } switches[] = {{"repeat", &Track::loop, true, Transition::Cut},
                    {"norepeat", &Track::loop, false, Transition::Cut},
                    {"reverse", &Track::reverse, true, Transition::Mix},
                    {"noreverse", &Track::reverse, false, Transition::Mix}};
    // Called only in branches whose data is a track number; for other commands `data` points to
    // something else.
    const auto number = [data] { return *static_cast<const int*>(data); };
    for (const auto& row : switches) {
        if (name == row.name) {
            tracks[number()].*row.flag = row.value;
            applyChange(number(), row.transition);
            return nullptr;
        }
    }

    if (name == "play") {
        play(number());
    } else if (name == "stop") {
        stop(number());
    } else if (name == "animation") {
        const auto& [animation, track] = *static_cast<const Commands::SpineAnimation*>(data);
        tracks[track].animation = animation.CString();
        applyChange(track, Transition::Cut);
        expectAnimation(animation);
    } else if (name == "interpose") {
        const auto& [animation, track] = *static_cast<const Commands::SpineAnimation*>(data);
        interposeTrack(track, animation.CString());
        expectAnimation(animation);
    } else if (name == "mix") {
        setMixes(static_cast<const String*>(data)->CString());
    } else if (name == "callback") {
        const auto& [callback, track] = *static_cast<const Commands::SpineCallback*>(data);
        tracks[track].callback = callback;
    } else if (name == "element") {
        // Held as a plain pointer, so `disconnect` has to come before the element is gone.
        element = static_cast<Folio::Core::Element*>(data);
    } else if (name == "click") {
        const auto& point = *static_cast<const Commands::SpinePoint*>(data);
        spineClick({point.x, point.y});
    } else if (name == "rect") {
        // All instances share this reply, so a query on another skeleton overwrites it too.
        static Commands::SpineRectangle reply;
        if (const std::optional<Rect> found = getSpineRect(static_cast<const char*>(data)))
            return &(reply = {found->origin.x, found->origin.y, found->size.width, found->size.height});
    } else {
        throw std::invalid_argument("unknown command " + std::string(name));
    }
    return nullptr;
}

void RML::SpineInstance::expectAnimation(const String& name) const
{
    if (!name.Empty() && !skeleton->hasAnimation(name.CString()))
        throw std::invalid_argument("unknown animation " + std::string(name.CString()));
}

// Resumes the paused entry if there is one and nothing changed meanwhile. After "stop", "repeat",
// "play" the `restart` mark is set, so the track begins anew and a completion of the earlier run
// is dropped.
void RML::SpineInstance::play(int number)
{
    Track& track = tracks[number];
    track.playing = true;
    if (const Ref<Entry> entry = skeleton->current(number); entry && !track.restart)
        return entry->setPaused(false);
    if (std::exchange(track.restart, false))
        track.completed = false;
    start(number);
}

void RML::SpineInstance::stop(int number)
{
    tracks[number].playing = false;
    if (const Ref<Entry> entry = skeleton->current(number))
        entry->setPaused(true);
}

// A completion not yet reported belongs to the old settings and is dropped. `Cut` clears the track
// first, so the new entry has nothing to mix from; `Mix` leaves the old entry in place for that.
void RML::SpineInstance::applyChange(int number, Transition transition)
{
    Track& track = tracks[number];
    track.completed = false;
    if (!track.playing) {
        track.restart = true;
        return;
    }
    if (transition == Transition::Cut)
        skeleton->clear(number);
    start(number);
}

void RML::SpineInstance::start(int number)
{
    Track& track = tracks[number];
    // An interposed animation that is cut short never completes, and would block the next one.
    track.interposed.clear();
    // Without this, the replaced entry could still report its end as that of the new one.
    if (const Ref<Entry> earlier = skeleton->current(number))
        earlier->onComplete(nullptr);
    const Ref<Entry> entry = skeleton->play(number, track.animation, track.loop, track.reverse);
    if (entry && !track.loop)
        entry->onComplete(pelio2d::whileAlive(this, [this, number](Entry&) { spineCallback(number); }));
}

// Plays an animation once in place of the track's own, which `start` then begins again from the
// track's settings. Ignored while the track is stopped or another interposed animation is still
// running.
void RML::SpineInstance::interposeTrack(int number, const std::string& animation)
{
    Track& track = tracks[number];
    if (!track.playing || !track.interposed.empty())
        return;
    const Ref<Entry> entry = skeleton->play(number, animation, false, false);
    if (!entry)
        return;
    track.completed = false;
    track.interposed = animation;
    entry->onComplete(pelio2d::whileAlive(this, [this, number](Entry&) { start(number); }));
}

void RML::SpineInstance::spineCallback(int number)
{
    // Looked up with `find`, because `tracks[number]` would bring back a track that `disconnect`
    // removed.
    const auto found = tracks.find(number);
    const Ref<Entry> entry = skeleton->current(number);
    if (found == tracks.end() || found->second.loop || !entry || entry->isMixing())
        return;
    // An emptied track makes the next `play` start afresh rather than resume an entry that has
    // ended.
    skeleton->clear(number);
    found->second.completed = true;
}

void RML::SpineInstance::runCallbacks()
{
    // A callback may add tracks or remove all, so no iterator outlives it.
    for (auto next = tracks.begin(); next != tracks.end();) {
        const int number = next->first;
        // The mark is taken before the call, so each completion is reported once and one noted
        // during the callback survives. The function is copied because the callback may replace or
        // remove the one in the track.
        if (std::exchange(next->second.completed, false) && next->second.callback)
            guardScripts("Python error:\n", std::function(next->second.callback));
        next = tracks.upper_bound(number);
    }
}

void RML::SpineInstance::disconnect()
{
    tracks.clear();
    element = nullptr;
}

// Reads "from:to:seconds" entries parted by commas. "walk:run:0.2,run:walk:x" sets the first mix
// and skips the second, whose duration is no number. Negative durations and empty names are
// skipped too. Spaces are not trimmed.
void RML::SpineInstance::setMixes(const std::string& list)
{
    std::istringstream entries(list);
    std::string from, to, duration;
    while (getline(entries, from, ':') && getline(entries, to, ':') && getline(entries, duration, ',')) {
        float seconds = 0;
        if (boost::conversion::try_lexical_convert(duration, seconds) && seconds >= 0 && !from.empty() && !to.empty())
            skeleton->setMix(from, to, seconds);
    }
}

void RML::SpineInstance::spineClick(Vec2 point)
{
    std::vector<String> events;
    const auto slots = skeleton->slots();
    for (size_t i = 0; i < slots.size(); ++i) {
        const auto& [slot, bone, attachment] = slots[i];
        if (!attachment || !pointInPolygon(skeleton->outline(i), attachment->hull, point))
            continue;
        for (const std::string& name : {attachment->name, "slot_" + slot, "bone_" + bone})
            events.push_back(String(("click_" + name).c_str()).ToLower());
    }

    // Listeners may drop the last outside reference or call `disconnect`. The reference keeps this
    // instance alive through the loop, and `element` is checked before each event. The names were
    // gathered beforehand, so changes to the skeleton cannot disturb them.
    const Ref<SpineInstance> alive(this);
    for (const String& event : events)
        if (element)
            element->DispatchEvent(event, Folio::Core::Dictionary(), false);
}

std::optional<Rect> RML::SpineInstance::getSpineRect(const std::string& name) const
{
    const auto slots = skeleton->slots();
    for (size_t i = 0; i < slots.size(); ++i) {
        const Attachment* attachment = slots[i].attachment;
        if (!attachment || attachment->name != name ||
            (attachment->kind != Attachment::Kind::Region && attachment->kind != Attachment::Kind::BoundingBox))
            continue;
        const std::vector<Vec2> points = skeleton->outline(i);
        // Begins at the first point, since an empty rectangle at the origin would pull (0,0) into
        // the bounds. The outline must have at least one point.
        Rect bounds(points.front(), {});
        for (const Vec2 point : points)
            bounds.merge({point, {}});
        return bounds;
    }
    return std::nullopt;
}
