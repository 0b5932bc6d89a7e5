#include "desktop/BookSearch.h"

#include "core/Translator.h"
#include "desktop/SceneSearch.h"
#include "document/elements/ElementDocument.h"
#include "pages/FolioGlue.h"
#include "pages/RML.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/widgets/MenuItem.h"
#include "scripting/GILGuard.h"

namespace desktop {

using namespace pelio2d;
using Folio::Core::Box;
using Folio::Core::Element;

namespace {

std::optional<Vec2> locateInPage(RML& page, const std::string& id)
{
    if (!page.getTouchesEnabled())
        return {};
    const CurrentNode current(&page);
    const GILGuard guard;
    Element* element = page.getDocument() ? page.getDocument()->GetElementById(id.c_str()) : nullptr;
    for (Element* ancestor = element; ancestor; ancestor = ancestor->GetParentNode()) {
        if (!ancestor->IsVisible())
            break;
        if (ancestor == page.getDocument()) {
            const auto centre = element->GetAbsoluteOffset(Box::BORDER) + element->GetBox().GetSize(Box::BORDER) * 0.5f;
            return page.toWorld({centre.x, page.getContentSize().height - centre.y});
        }
    }
    return {};
}

} // namespace

std::optional<Vec2> locateInBook(const std::string& target)
{
    std::optional<Vec2> place;
    if (target.size() > 1 && target[0] == '#') {
        findNode([&](Node& node) {
            auto* page = dynamic_cast<RML*>(&node);
            return page && (place = locateInPage(*page, target.substr(1)));
        });
    } else if (const Node* node = findNode(target); node || (node = findNode(zu::tr[target].getText()))) {
        const auto* item = dynamic_cast<const MenuItem*>(node);
        if (!item || item->isEnabled())
            place = centreOf(*node);
    }
    // A finger's place is on the screen, and the camera moves while a text field is edited.
    if (const auto& director = Director::shared(); place)
        place = *place - director.runningScene()->cameras().front()->getPosition() + director.visibleArea().centre();
    return place && Director::shared().visibleArea().containsPoint(*place) ? place : std::nullopt;
}

} // namespace desktop
