#pragma once

#include "platform/engine/text/TextLabel.h"

/// Text with a chosen gap between its lines: one label for each line, hanging down from the node's origin.
///
/// Empty lines are dropped. The node itself has no size.
class KavoLabelTTF : public pelio2d::Node {
public:
    /// Lines wrap at the width of the dimensions; their height is not used. Null without a usable font.
    static KavoLabelTTF* create(const std::string& text, const std::string& fontFile, float fontSize,
                                const pelio2d::Size& dimensions, pelio2d::HorizontalAlignment alignment,
                                const pelio2d::RgbColour& colour, float lineSpacing);
    bool init(const std::string& text, const std::string& fontFile, float fontSize, const pelio2d::Size& dimensions,
              pelio2d::HorizontalAlignment alignment, const pelio2d::RgbColour& colour, float lineSpacing);
    using Node::init;
};

/// The pieces of the text between any of the separator characters, without the empty ones.
std::vector<std::string> split(const std::string& text, const std::string& separators);
