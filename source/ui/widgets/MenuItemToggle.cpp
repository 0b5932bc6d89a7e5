/*
 * Creates toggles from a vector or from a null-terminated argument list, and runs their callback.
 * The variadic overloads collect their arguments into `MenuItems` and go on to the vector
 * overload, which calls `make`.
 */
#include "ui/widgets/MenuItemToggle.h"

namespace zu {

using namespace pelio2d;

MenuItemToggle* MenuItemToggle::createWithTarget(SenderCallback callback, MenuItems items)
{
    return make<MenuItemToggle>(std::move(callback), std::move(items));
}

MenuItemToggle* MenuItemToggle::createWithTarget(Object*, SenderCallback callback, MenuItems items)
{
    return createWithTarget(std::move(callback), std::move(items));
}

MenuItemToggle* MenuItemToggle::createWithTarget(SenderCallback callback, MenuItem* first, ...)
{
    va_list others;
    va_start(others, first);
    // The list is read to its end before `va_end`, after which `others` must not be used.
    MenuItems items = itemsOf(first, others);
    va_end(others);
    return createWithTarget(std::move(callback), std::move(items));
}

MenuItemToggle* MenuItemToggle::create(MenuItem* item)
{
    // The `nullptr` ends the argument list; without it the reading would run past the arguments.
    return createWithTarget({}, item, nullptr);
}

void MenuItemToggle::call(Object* sender)
{
    // A copy, so that the callback may replace itself while it runs.
    if (const SenderCallback called = callback)
        called(sender);
}

MenuItemToggleInOut* MenuItemToggleInOut::createWithTarget(SenderCallback callback, MenuItems items)
{
    // Names its own type, since the inherited factory would build a plain `MenuItemToggle`.
    return make<MenuItemToggleInOut>(std::move(callback), std::move(items));
}

MenuItemToggleInOut* MenuItemToggleInOut::createWithTarget(SenderCallback callback, MenuItem* first, ...)
{
    va_list others;
    va_start(others, first);
    MenuItems items = itemsOf(first, others);
    va_end(others);
    return createWithTarget(std::move(callback), std::move(items));
}

MenuItemToggleInOut* MenuItemToggleInOut::create(MenuItem* item)
{
    return createWithTarget({}, item, nullptr);
}

} // namespace zu
