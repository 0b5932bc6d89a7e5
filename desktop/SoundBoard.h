#pragma once

#include "platform/engine/scene/Node.h"

namespace desktop {

/// A row of words that make sound, at a touch or at the key in front of them.
class SoundBoard : public pelio2d::Node {
public:
    SoundBoard();

private:
    struct Word;
    static const Word words[];

    void playMusic();
    void muffleWind();

    const char* _music = nullptr;
    int _wind = -1;
    bool _isMuffled = false;
};

} // namespace desktop
