/*
 * Builds a number from separate digit nodes and counts it up by rolling them. incrementValue
 * repeats a step that increments the units digit; a digit that wraps to 0 carries into the next
 * one through its owner, which appends a digit when the row is too short. Each added digit shifts
 * the whole row and then runs the size callback. All of this relies on a digit's index being both
 * its decimal place and its position in the vector.
 */
#include "ui/widgets/Incrementator.h"

#include "platform/engine/actions/Actions.h"
#include "platform/package/Log.h"
#include "ui/widgets/CallFunc.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

Incrementator* Incrementator::create(int value, const RgbColour& colour, float fontSize, const std::string& fontFile)
{
    auto* counter = pooled(new Incrementator);
    counter->init(value, colour, fontSize, fontFile);
    return counter;
}

bool Incrementator::init(int value, const RgbColour& colour, float size, const std::string& font)
{
    fill = colour;
    fontSize = size;
    fontFile = font;
    const std::string text = std::to_string(std::max(value, 0));
    logLine("size: %lu", static_cast<unsigned long>(text.size()));
    // Read from the end, so 120 is added as 0, 2, 1 and the units get index 0.
    for (auto digit = text.rbegin(); digit != text.rend(); ++digit) {
        logLine("%c", *digit);
        addNumber(*digit - '0');
    }
    return true;
}

void Incrementator::incrementValue(int points, float interval)
{
    if (points < 1 || digits.empty())
        return;
    // There is at least one point here, so the division is defined: 20 points get 0.05 seconds
    // each, which is also how long each digit rolls.
    if (interval < 0)
        interval = 1.f / points;
    // A repeated action takes several steps in one frame, so many points do not take longer.
    Action* step = CallFunc::create([this, interval] { digits.front()->increment(interval); });
    runAction(Repeat::create(Sequence::create({step, Delay::create(interval)}), points));
}

Size Incrementator::getContentSize()
{
    return {digits.size() * fontSize / 2, fontSize};
}

Incrementator::Number* Incrementator::getById(int index)
{
    // A carry asks at most for the index just past the last digit, which is exactly where
    // addNumber appends. The cast makes a negative index huge, so that appends a 0 too.
    return size_t(index) < digits.size() ? digits[index].get() : addNumber(0);
}

Incrementator::Number* Incrementator::addNumber(int value)
{
    Number* digit = Number::create(this, value, int(digits.size()), fill, fontSize, fontFile);
    if (!digit)
        return nullptr;
    digits.emplace_back(digit);
    addChild(digit);
    reposition();
    return digit;
}

void Incrementator::reposition()
{
    // Three digits at font size 40 put the units at 30, the tens at 10 and the hundreds at -10.
    for (size_t index = 0; index < digits.size(); ++index)
        digits[index]->setPosition(digits.size() * fontSize / 4 - index * fontSize / 2, 0);
    // The copy keeps the running function alive if it sets another callback.
    if (const auto callback = sizeChanged)
        callback();
}

Incrementator::Number* Incrementator::Number::create(Incrementator* owner, int value, int index,
                                                     const RgbColour& colour, float fontSize,
                                                     const std::string& fontFile)
{
    auto* digit = pooled(new Number);
    return digit->init(owner, value, index, colour, fontSize, fontFile) ? digit : nullptr;
}

bool Incrementator::Number::init(Incrementator* counter, int firstValue, int place, const RgbColour& colour, float size,
                                 const std::string& font)
{
    if (!ScissorNode::init())
        return false;
    owner = counter;
    value = firstValue;
    index = place;
    fill = colour;
    fontSize = size;
    fontFile = font;
    setContentSize({size / 2, size});
    setScissorStartPoint({-size / 4, -size / 2});
    label = addLabel(value);
    return label;
}

Label* Incrementator::Number::addLabel(int digit)
{
    Label* made = makeLabel(std::to_string(digit), fontFile, fontSize, fill);
    if (!made)
        return nullptr;
    // The window would cut the digits of a wide font.
    made->setScaleX(std::min(1.f, fontSize / 2 / made->getContentSize().width));
    addChild(made);
    return made;
}

void Incrementator::Number::increment(float seconds)
{
    // From 99, the units become 0 and call the tens, which become 0 and call index 2; that digit
    // is appended as 0 and at once becomes 1.
    value = (value + 1) % 10;
    if (value == 0)
        owner->getById(index + 1)->increment(seconds);
    switchNumber(seconds);
}

void Incrementator::Number::switchNumber(float seconds)
{
    constexpr int leavingTag = 1;
    // Of several steps in one frame only the last is shown, or their digits would lie on top of each other.
    if (const Ref<Node> earlier = getChildByTag(leavingTag))
        earlier->removeFromParent();
    const int before = (value + 9) % 10;
    Label* leaving = addLabel(before);
    leaving->setTag(leavingTag);
    // A 0 is seen leaving only at the units place, so when 9 turns into 10 the new 1 rolls in
    // without a 0 above it.
    leaving->setVisible(before != 0 || index == 0);
    leaving->runAction(Sequence::create(
        {MoveTo::create(seconds, {0, fontSize}), CallFunc::create([leaving] { leaving->removeFromParent(); })}));

    label->setPosition(0, -fontSize);
    label->setString(std::to_string(value));
    // An unfinished roll has to stop before the new one starts, or both would move the label.
    label->stopActions();
    label->runAction(MoveTo::create(seconds, {0, 0}));
}

} // namespace zu
