/*
 * Turns the targets of recorded or random input into places on the screen, and tells whether typed
 * text would go to a field that the user can't reach. Both walk the scene with findNode(), whose
 * callback ends the walk by returning true. For a page the walk goes on into its document, where
 * elements are tested one by one and their centres collected in world space.
 */
#include "desktop/BookSearch.h"

#include "core/Translator.h"
#include "desktop/SceneSearch.h"
#include "document/elements/ElementDocument.h"
#include "pages/FolioGlue.h"
#include "pages/RML.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/widgets/MenuItem.h"
#include "scripting/GILGuard.h"
#include "ui/dialogs/Abstract_Dialog.h"

#include <cstdio>

namespace desktop {

using namespace pelio2d;
using Folio::Core::Box;
using Folio::Core::Element;

namespace {

using ElementTest = std::function<bool(Element&)>;

void addElements(RML& page, Element& element, const ElementTest& isWanted, std::vector<Vec2>& places)
{
    // Returns before the children, so a hidden element hides all that is in it.
    if (!element.IsVisible())
        return;
    if (isWanted(element)) {
        const auto centre = element.GetAbsoluteOffset(Box::BORDER) + element.GetBox().GetSize(Box::BORDER) * 0.5f;
        // Documents count y downwards and nodes upwards: in a page 768 high, a centre at 100
        // becomes 668.
        places.push_back(page.toWorld({centre.x, page.getContentSize().height - centre.y}));
    }
    for (int i = 0; i < element.GetNumChildren(); ++i)
        addElements(page, *element.GetChild(i), isWanted, places);
}

/// Adds nothing unless the node is a page that takes touches.
void addElements(Node& node, const ElementTest& isWanted, std::vector<Vec2>& places)
{
    auto* page = dynamic_cast<RML*>(&node);
    if (!page || !page->getTouchesEnabled() || !page->getDocument())
        return;
    // Both guards last until the end of the function and so cover the whole recursion through the
    // document.
    const CurrentNode current(page);
    const GILGuard guard;
    addElements(*page, *page->getDocument(), isWanted, places);
}

std::optional<Vec2> locateElement(const std::string& id)
{
    const auto hasId = [&](Element& element) { return element.GetId() == id.c_str(); };
    std::vector<Vec2> places;
    findNode([&](Node& node) {
        addElements(node, hasId, places);
        return !places.empty();
    });
    // The walk stopped at the first page with a match; if the id occurs twice there, the first in
    // document order wins.
    return places.empty() ? std::nullopt : std::optional(places.front());
}

enum class Among { Elements, NodesAndElements };

std::optional<Vec2> locateAny(size_t number, Among among)
{
    const auto isNamed = [](Element& element) { return !element.GetId().Empty() || element.HasAttribute("onclick"); };
    std::vector<Vec2> places;
    findNode([&](Node& node) {
        addElements(node, isNamed, places);
        if (among == Among::NodesAndElements && (dynamic_cast<MenuItem*>(&node) || !node.getName().empty()))
            places.push_back(centreOf(node));
        // Never ends the walk, because the number can only be wrapped once all places are known.
        return false;
    });
    // Number 7 of five places is the one at index 2. The test for none comes first, as a remainder
    // by zero is undefined.
    return places.empty() ? std::nullopt : std::optional(places[number % places.size()]);
}

} // namespace

std::optional<Vec2> locateInBook(const std::string& target)
{
    std::optional<Vec2> place;
    // The order of the tests matters: "#*7" would also pass as an element's id. A star without a
    // number matches neither pattern and is searched for as a name, or after "#" as an id.
    if (size_t number = 0; std::sscanf(target.c_str(), "*%zu", &number) == 1) {
        place = locateAny(number, Among::NodesAndElements);
    } else if (std::sscanf(target.c_str(), "#*%zu", &number) == 1) {
        place = locateAny(number, Among::Elements);
    } else if (target.size() > 1 && target[0] == '#') {
        place = locateElement(target.substr(1));
    } else if (const Node* node = findNode(target); node || (node = findNode(zu::tr[target].getText()))) {
        const auto* item = dynamic_cast<const MenuItem*>(node);
        // A disabled button leaves the place empty, while a node that is no button needs no such
        // test.
        if (!item || item->isEnabled())
            place = centreOf(*node);
    }
    // A finger's place is on the screen, and the camera moves while a text field is edited.
    if (const auto& director = Director::shared(); place)
        place = *place - director.runningScene()->cameras().front()->getPosition() + director.visibleArea().centre();
    // Tested after the camera's shift, so the answer depends on what the screen shows at this
    // moment.
    return place && Director::shared().visibleArea().containsPoint(*place) ? place : std::nullopt;
}

bool isTypingHidden()
{
    TextReceiver* const receiver = Keyboard::receiver();
    if (!receiver)
        return false;
    // Null if the receiver is no node. Then nothing matches in the search below, and the typing
    // counts as hidden.
    auto* field = dynamic_cast<Node*>(receiver);
    // The box that collects a page's text lies outside the screen.
    if (auto* page = field ? dynamic_cast<RML*>(field->getParent()) : nullptr)
        field = page;
    if (const auto* page = dynamic_cast<RML*>(field); page && !page->getTouchesEnabled())
        return true;

    const Node* dialog = findNode([](Node& node) { return dynamic_cast<zu::Abstract_Dialog*>(&node) != nullptr; });
    // Searched for instead of used directly, so that a field which the walk doesn't reach is null
    // here.
    const Node* above = findNode([&](Node& node) { return &node == field; });
    while (above && above != dialog && above->getParent())
        above = above->getParent();
    // The climb ends at the dialog or at the root. Ending at the root is fine without a dialog,
    // but with one it means that the field lies outside it.
    return !above || (dialog && above != dialog);
}

} // namespace desktop
