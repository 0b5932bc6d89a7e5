#include "document/media/SpineTrackControl.h"

#include "document/media/MediaCommands.h"
#include "document/style/StyleNames.h"

namespace Folio::Core::SpineTrackControl {

namespace {

constexpr struct {
    const char *attribute, *on, *off;
} switches[] = {{"repeat", "repeat", "norepeat"}, {"reverse", "reverse", "noreverse"}, {"playing", "play", "stop"}};

void SendAttribute(Element& element, const SendCommand& send, int track, const String& name)
{
    for (const auto& [attribute, on, off] : switches) {
        if (name == attribute) {
            send(element.GetAttribute<int>(name, 0) ? on : off, &track);
            return;
        }
    }

    auto text = element.GetAttribute<String>(name, "");
    MediaCommands::SpineAnimation animation(text, track);
    if (name == "mix") {
        send("mix", &text);
    } else if (name == "animation") {
        send("animation", &animation);
    } else if (!text.Empty()) {
        send("interpose", &animation);
        element.SetAttribute(name, "");
    }
}

} // namespace

void SendAttributes(Element& element, const SendCommand& send, int track, const AttributeNameList& changed,
                    std::initializer_list<const char*> order)
{
    for (const char* name : order)
        if (changed.count(name))
            SendAttribute(element, send, track, name);
}

void Finish(Element& element)
{
    if (element.IsDetached() || !element.GetAttribute<int>("playing", 0))
        return;
    element.SetAttribute("playing", "0");
    element.DispatchEvent(END, Dictionary());
}

} // namespace Folio::Core::SpineTrackControl
