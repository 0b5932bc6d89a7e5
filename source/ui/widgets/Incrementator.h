#pragma once

#include "ui/widgets/Label.h"
#include "ui/widgets/ScissorNode.h"

#include <vector>

namespace zu {

/// Shows a number as a row of digits that roll upwards while it counts. It only grows.
///
/// A digit is half as wide as the font size. The row lies a quarter of the font size to the right of the node's centre.
class Incrementator : public pelio2d::Node {
public:
    /// One digit, in a window that clips its roll.
    class Number : public ScissorNode {
    public:
        /// Index 0 is the units. Null without any font.
        static Number* create(Incrementator* owner, int value, int index, const pelio2d::RgbColour& colour,
                              float fontSize, const std::string& fontFile);
        using ScissorNode::init;
        bool init(Incrementator* owner, int value, int index, const pelio2d::RgbColour& colour, float fontSize,
                  const std::string& fontFile);

        /// Carries into the next digit.
        void increment(float seconds);
        void switchNumber(float seconds);

    private:
        Label* addLabel(int digit);

        Incrementator* owner = nullptr;
        int value = 0, index = 0;
        pelio2d::RgbColour fill;
        float fontSize = 0;
        std::string fontFile;
        Label* label = nullptr;
    };

    /// A negative value shows as 0.
    static Incrementator* create(int value, const pelio2d::RgbColour& colour, float fontSize,
                                 const std::string& fontFile);
    using Node::init;
    bool init(int value, const pelio2d::RgbColour& colour, float fontSize, const std::string& fontFile);

    /// One point each interval. A negative interval spreads the points over one second.
    void incrementValue(int points, float interval);
    /// Called for each digit that is added.
    void setSizeCHangedCallback(std::function<void()> callback) { sizeChanged = std::move(callback); }

    /// Of the row. The node's own content size, which the const form gives, stays empty.
    virtual pelio2d::Size getContentSize();
    using Node::getContentSize;

    /// Adds a leading 0 when there is no such digit.
    Number* getById(int index);
    Number* addNumber(int value);
    void reposition();

private:
    pelio2d::RgbColour fill;
    float fontSize = 0;
    std::string fontFile;
    std::function<void()> sizeChanged;
    /// The units first.
    std::vector<pelio2d::Ref<Number>> digits;
};

} // namespace zu
