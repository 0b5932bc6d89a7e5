#include "device/KeyText.h"

#include "platform/engine/input/KeyCode.h"

#include <map>

namespace keycodes {

std::vector<unsigned short> getText(const int& code)
{
    using namespace pelio2d::KeyCode;
    constexpr int returnKey = 10, play = 165, exclamationMark = 60;
    static const std::map<int, char32_t> otherKeys{
        {Backspace, '\b'}, {Tab, '\t'},     {returnKey, '\n'},  {PadEnter, '\n'}, {Enter, '\n'},       {play, '\n'},
        {PadPlus, '+'},    {PadMinus, '-'}, {PadMultiply, '*'}, {PadDivide, '/'}, {exclamationMark, 0}};

    const auto other = otherKeys.find(code);
    const char32_t character = other == otherKeys.end() ? pelio2d::characterOf(code) : other->second;
    return std::vector<unsigned short>(character ? 1 : 0, static_cast<unsigned short>(character));
}

} // namespace keycodes
