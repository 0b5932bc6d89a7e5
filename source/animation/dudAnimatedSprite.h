#pragma once

#include "animation/Player.h"

/// A player whose ranges end one frame before the end that is named, as in "frames 0 to 5, five of them".
///
/// Offered to other books; the sample book doesn't use it.
class dudAnimatedSprite : public DUD::Player {
public:
    /// The double and the integer mean nothing here. What is wrong with the file is thrown.
    dudAnimatedSprite(const std::string& fileName, double, float scale, int);
    /// The caller gets what the pool holds.
    static dudAnimatedSprite* create(const std::string& fileName, double, float scale, int);

    /// Everything, or all from one frame on, again and again.
    void play();
    void play(int a);
    /// Once. Two equal frames show that one.
    void play(int a, int b);
    void playLoop(int a, int b);
    void playOnce();
    void stop(int frame) { Player::stop(uint32_t(frame)); }
    void setAB(int a, int b) { getCore()->setAB(uint32_t(a), uint32_t(b)); }
    bool isPaused() const { return !isPlaying(); }
    /// Frames a second.
    void setFrequency(float frequency);
    float getFrequency() const { return getFps(); }

protected:
    ~dudAnimatedSprite() override = default;

private:
    void play(int a, uint32_t last, bool repeat);
    uint32_t lastBefore(int end) const;
};
