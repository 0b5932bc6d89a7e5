/*
 * Shows an animation that the host renders into a texture, and passes attribute values on to it as
 * commands. A new "src" only marks the texture as dirty; the next layout or rendering loads it,
 * whichever comes first, and LoadTexture then sends callbacks, repeat mode, frame range and play
 * state in one go. Later changes are sent from OnAttributeChange. In the other direction, the
 * host's callbacks become events of the page, and the end of a round may switch "playing" off.
 */
#include "document/media/ElementDud.h"

#include "document/elements/ElementDocument.h"
#include "document/media/MediaCommands.h"
#include "document/style/StyleNames.h"
#include "document/values/URL.h"

#include <stdexcept>

namespace Folio::Core {

ElementDud::ElementDud(const String& tag) : Element(tag), geometry(this) {}

bool ElementDud::GetIntrinsicDimensions(Vector2f& dimensions)
{
    if (detached)
        return false;
    if (texture_dirty)
        LoadTexture();
    const Vector2i stage = texture.GetDimensions(GetRenderInterface());
    const Vector2f size =
        coords ? coords->end - coords->begin : Vector2f(static_cast<float>(stage.x), static_cast<float>(stage.y));
    dimensions.x = GetAttribute<float>("width", size.x);
    dimensions.y = GetAttribute<float>("height", size.y);
    return true;
}

void ElementDud::OnRender()
{
    if (detached)
        return;
    // An animation whose surroundings ignore its size is shown without a new layout.
    if (texture_dirty)
        LoadTexture();
    if (const TextureHandle animation = texture.GetHandle(GetRenderInterface())) {
        GenerateGeometry(animation);
        geometry.Render(GetAbsoluteOffset(Box::CONTENT));
    }
}

void ElementDud::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    if (detached)
        return;
    Element::OnAttributeChange(changed_attributes);
    const auto changed = [&](const char* name) { return changed_attributes.count(name) > 0; };
    if (changed("src"))
        texture_dirty = true;
    if (changed("coords"))
        coords = PictureCoords::Read(*this, PictureCoords::Texels);

    // Before the texture is there, nothing is sent and nothing is lost, as LoadTexture reads these
    // attributes itself. After a change of "src" the commands here still reach the old animation,
    // and LoadTexture sends the values to the new one once it is loaded.
    if (const TextureHandle animation = texture.GetHandle(GetRenderInterface())) {
        if (changed("repeat"))
            SendRepeat(animation);
        if (changed("start") || changed("end"))
            SendRange(animation);
        if (changed("playing"))
            SendPlaying(animation);
    }
    if (changed("src") || changed("coords") || changed("width") || changed("height"))
        DirtyLayout();
}

void ElementDud::LoadTexture()
{
    // Cleared before the attempt, so a file that fails to load is not tried again in every frame,
    // but only after "src" changes.
    texture_dirty = false;
    const auto source = GetAttribute<String>("src", "");
    if (source.Empty())
        return;

    const ElementDocument* document = GetOwnerDocument();
    const bool loaded = texture.Load("?dud::" + source, document ? URL(document->GetSourceURL()).GetPath() : String());
    geometry.SetTexture(loaded ? &texture : nullptr);
    const TextureHandle animation = texture.GetHandle(GetRenderInterface());
    if (!animation)
        return;

    MediaCommands::DudCallback on_frame = [this] { DispatchEvent(EVERYFRAME, Dictionary()); };
    MediaCommands::DudCallback on_end = [this] { EndCallback(); };
    Send(animation, "everyFrameCallback", &on_frame);
    Send(animation, "endCallback", &on_end);
    SendRepeat(animation);
    SendRange(animation);
    SendPlaying(animation);
}

// The animation draws only a part of its stage, and another one in every frame.
void ElementDud::GenerateGeometry(TextureHandle animation)
{
    Vector2f offset(0, 0), size(0, 0);
    GetRenderInterface()->GetDudBoundingBox(animation, offset, size);
    MediaCommands::DudElementSize content = GetBox().GetSize(Box::CONTENT);
    Send(animation, "elementSize", &content);

    const Vector2i stage = texture.GetDimensions(GetRenderInterface());
    // Scales stage texels to the content box: a stage of 200 x 100 in a box of 400 x 100 gives 2
    // and 1, so a part at (10, 20) is drawn at (20, 20). A stage without size gives 0 instead of a
    // division by zero.
    const Vector2f scale(stage.x ? content.x / static_cast<float>(stage.x) : 0,
                         stage.y ? content.y / static_cast<float>(stage.y) : 0);
    const PictureCoords part = coords ? coords->PartOf(stage) : PictureCoords{{0, 0}, {1, 1}};

    geometry.Release(true);
    geometry.AddQuad({offset.x * scale.x, offset.y * scale.y}, {size.x * scale.x, size.y * scale.y},
                     Colourb(255, 255, 255, 255), part.begin, part.end);
}

void ElementDud::Send(TextureHandle animation, const char* command, void* data)
{
    try {
        GetRenderInterface()->DudCommand(animation, command, data);
    } catch (const std::invalid_argument& refusal) {
        mistakes.Add(refusal.what());
    }
}

void ElementDud::SendRepeat(TextureHandle animation)
{
    // A missing attribute counts as 1 here but as 0 in EndCallback: the host is told to repeat,
    // and "playing" is set to 0 when the first round ends.
    Send(animation, GetAttribute<int>("repeat", 1) ? "repeat" : "norepeat");
}

void ElementDud::SendRange(TextureHandle animation)
{
    MediaCommands::DudRange range;
    range.first = GetAttribute("start", range.first);
    range.last = GetAttribute("end", range.last);
    Send(animation, "ab", &range);
}

void ElementDud::SendPlaying(TextureHandle animation)
{
    Send(animation, GetAttribute<int>("playing", 0) ? "play" : "stop");
}

void ElementDud::EndCallback()
{
    if (detached)
        return;
    // Without the attribute one round is played too, although the animation goes back to its first frame.
    if (!GetAttribute<int>("repeat", 0))
        SetAttribute("playing", "0");
    // Sent after "playing" has changed, so a listener may set it to 1 again without having that
    // overwritten.
    DispatchEvent(END, Dictionary());
}

} // namespace Folio::Core
