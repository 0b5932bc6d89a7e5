#pragma once

#include "platform/engine/Scene.h"

namespace zu {

/// The book's name over the village, where the lanterns go on one after the other, in the direction of reading.
class TitleScene : public pelio2d::Scene {
public:
    static TitleScene* create();

private:
    bool init() override;
    /// Places from the side where lines begin. What the package lacks is left out.
    void place(pelio2d::Node* node, float fromStart, float y);
    void hang(float fromStart, float y, float scale, float seconds);
};

} // namespace zu
