#include "document/media/ElementPelio.h"

#include "document/media/MediaInterface.h"
#include "document/render/RenderInterface.h"

#include <utility>

namespace Folio::Core {

ElementPelio::~ElementPelio() noexcept(false)
{
    detached = false;
    SetNode(nullptr);
}

void ElementPelio::SetNode(pelio2d::Node* new_node)
{
    if (detached)
        return;
    LayoutMemory::NoteChange(this);
    MediaInterface& host = MediaInterface::Get();
    // The same node may be set again, so the new hold comes first.
    if (new_node)
        host.HoldNode(new_node);
    if (pelio2d::Node* const old_node = std::exchange(node, new_node)) {
        host.LeaveNode(old_node);
        host.DropNode(old_node);
    }
    // A node that leaves may run a script, which puts yet another one in.
    if (new_node && node == new_node)
        host.EnterNode(new_node);
}

bool ElementPelio::GetIntrinsicDimensions(Vector2f& dimensions)
{
    if (detached)
        return false;
    const Vector2f size = node ? MediaInterface::Get().GetNodeSize(node) : Vector2f(0, 0);
    dimensions = {GetAttribute<float>("width", size.x), GetAttribute<float>("height", size.y)};
    return true;
}

void ElementPelio::OnRender()
{
    if (node)
        GetRenderInterface()->RenderPelio(node, GetAbsoluteOffset(Box::CONTENT));
}

void ElementPelio::OnDetach()
{
    SetNode(nullptr);
}

} // namespace Folio::Core
