/*
 * Holds a function with the frame or type that makes it due, and deletes itself when the last
 * count is given back.
 */
#include "animation/Callback.h"

namespace DUD {

const std::string Callback::CALLBACK_TYPE_NORMAL = "normal";
const std::string Callback::CALLBACK_TYPE_ENDFRAME = "endframe";
const std::string Callback::CALLBACK_TYPE_EVERYFRAME = "everyframe";

void Callback::reset(uint32_t frame, Function function)
{
    _frame = frame;
    _function = std::move(function);
}

void Callback::reset(const std::string& type, Function function)
{
    _type = type;
    _function = std::move(function);
}

void Callback::exec(Core* core)
{
    _parent = core;
    // The function may replace itself.
    if (Function function = _function)
        function(this);
}

void Callback::refDec()
{
    // The old value is compared, so 1 deletes, while an uncounted 0 does not.
    if (_count-- == 1)
        delete this;
}

} // namespace DUD
