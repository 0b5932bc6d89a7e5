/*
 * Loads the decorators of an element's definition, picks the active ones and draws them.
 * ReloadDecorators sorts them by name into lists of rivals. A change of pseudo-classes only sets a
 * flag, and the next RenderDecorators picks at most one rival for each name and orders the picks
 * by z-index. The lists hold indices into the one vector that owns the decorators and their
 * element data.
 */
#include "document/render/ElementDecoration.h"

#include "document/elements/Element.h"
#include "document/render/Decorator.h"
#include "document/style/ElementDefinition.h"

#include <algorithm>

namespace Folio::Core {

bool ElementDecoration::ReloadDecorators()
{
    // This must come first, because data made for the element has to go back to the decorator that
    // made it.
    ReleaseDecorators();
    const ElementDefinition* definition = element->GetDefinition();
    if (!definition || (definition->GetPseudoClassDecorators().empty() && definition->GetDecorators().empty()))
        return true;
    if (!loaded)
        loaded = std::make_unique<Loaded>();

    for (const auto& [pseudo_classes, named_decorators] : definition->GetPseudoClassDecorators()) {
        for (const auto& [name, decorator] : named_decorators) {
            std::vector<Choice>& rivals = loaded->choices[name];
            // A rival goes before the first one of lower specificity: 20 added to 30 and 10 gives
            // 30, 20, 10. An equal goes behind those already there.
            const auto place =
                std::find_if(rivals.begin(), rivals.end(), [&, decorator = decorator](const Choice& rival) {
                    return loaded->decorators[rival.index].decorator->GetSpecificity() < decorator->GetSpecificity();
                });
            rivals.insert(
                place, {PseudoClassList(pseudo_classes.begin(), pseudo_classes.end()), LoadDecorator(decorator.Get())});
        }
    }
    // Plain decorators are added after the others, whatever their specificity, because the search
    // takes the first match and they would hide any rival behind them.
    for (const auto& [name, decorator] : definition->GetDecorators())
        loaded->choices[name].push_back({{}, LoadDecorator(decorator.Get())});
    DirtyDecorators();
    return true;
}

void ElementDecoration::DirtyDecorators()
{
    if (!HasDecorators())
        return;
    decorators_dirty = true;
    element->DirtyBox();
}

size_t ElementDecoration::LoadDecorator(Decorator* decorator)
{
    loaded->decorators.push_back({Share(decorator), std::nullopt});
    // An index stays valid when the vector grows, which a pointer to the handle would not.
    return loaded->decorators.size() - 1;
}

uintptr_t ElementDecoration::GetData(DecoratorHandle& handle)
{
    // An empty optional means not asked yet. A decorator that answered 0 is not asked again.
    if (!handle.decorator_data)
        handle.decorator_data = handle.decorator->GenerateElementData(element);
    return *handle.decorator_data;
}

void ElementDecoration::ReleaseDecorators()
{
    if (!loaded)
        return;
    for (const DecoratorHandle& handle : loaded->decorators) {
        // Neither data that was never made nor a 0 is given back.
        if (handle.decorator_data.value_or(0))
            handle.decorator->ReleaseElementData(*handle.decorator_data);
    }
    loaded->decorators.clear();
    loaded->active_decorators.clear();
    loaded->choices.clear();
    decorators_dirty = false;
}

// From the back to the front. Of equals, the later name is drawn first.
void ElementDecoration::UpdateActiveDecorators()
{
    // The flag is set only while decorators are loaded, so loaded is not null beyond this point.
    if (!decorators_dirty)
        return;
    loaded->active_decorators.clear();
    for (const auto& [name, rivals] : loaded->choices) {
        const auto chosen = std::find_if(rivals.begin(), rivals.end(), [this](const Choice& choice) {
            return element->ArePseudoClassesSet(choice.pseudo_classes);
        });
        if (chosen == rivals.end())
            continue;
        const float z_index = loaded->decorators[chosen->index].decorator->GetZIndex();
        // Going before the first entry with an equal or higher z-index gives ascending order.
        // Names a and b at 0 and c at -1 end up as c, b, a.
        const auto place =
            std::find_if(loaded->active_decorators.begin(), loaded->active_decorators.end(),
                         [&](size_t other) { return loaded->decorators[other].decorator->GetZIndex() >= z_index; });
        loaded->active_decorators.insert(place, chosen->index);
    }
    decorators_dirty = false;
}

void ElementDecoration::RenderDecorators()
{
    // A late definition or layout brings new decorators, and must not do so below.
    element->GetDefinition();
    element->UpdateLayout();

    // Checked only now, since the calls above may have loaded the first decorators.
    if (!loaded)
        return;
    UpdateActiveDecorators();
    for (size_t index : loaded->active_decorators)
        loaded->decorators[index].decorator->RenderElement(element, GetData(loaded->decorators[index]));
}

bool ElementDecoration::IterateDecorators(int& index, PseudoClassList& pseudo_classes, String& name,
                                          Decorator*& decorator, uintptr_t& decorator_data)
{
    if (index < 0 || !loaded)
        return false;
    // The index counts through the lists as if they were one. With lists of 2 and 3, index 3 skips
    // the first and lands on place 1 of the second.
    size_t place = index;
    for (const auto& [choice_name, rivals] : loaded->choices) {
        if (place >= rivals.size()) {
            place -= rivals.size();
            continue;
        }
        DecoratorHandle& handle = loaded->decorators[rivals[place].index];
        pseudo_classes = rivals[place].pseudo_classes;
        name = choice_name;
        decorator = handle.decorator;
        // The walk makes missing data, even for decorators that are not active.
        decorator_data = GetData(handle);
        ++index;
        return true;
    }
    return false;
}

} // namespace Folio::Core
