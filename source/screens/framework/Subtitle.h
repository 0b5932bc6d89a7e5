#pragma once

#include "platform/engine/base/WeakRef.h"
#include "platform/engine/scene/ColourLayer.h"

namespace zu {

/// Shows the captions of an SRT file at the bottom of a target node, from the moment this layer enters the scene.
///
/// An entry is a line that is ignored, a line like "00:00:01,500 --> 00:00:04,250", one line of text, and an empty
/// line. The times give only a caption's length, in whole seconds: each follows a tenth of a second after the one
/// before. Leaving the scene removes the caption and stops all actions of the target.
class subtitle : public pelio2d::ColourLayer {
public:
    static subtitle* create(const std::string& file, pelio2d::Node* target);
    void onEnter() override;
    void onExit() override;

private:
    struct Entry {
        float start = 0, end = 0;
        std::string text;
    };

    /// Reads all captions, and shows the first.
    void FileReader();
    void getValueTime(const std::string& line, Entry& entry) const;
    /// Goes on to the next caption. It returns nothing.
    void returnNewValue();
    /// Shows a caption for its time.
    void timeVisit(const std::string& text, float start, float end);
    void visitLabel(const std::string& text);
    void remLabel();

    std::string file;
    pelio2d::WeakRef<pelio2d::Node> target;
    pelio2d::Ref<pelio2d::Node> label;
    std::vector<Entry> entries;
    size_t nextEntry = 0;
};

} // namespace zu
