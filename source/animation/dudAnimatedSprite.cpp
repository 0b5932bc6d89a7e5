/*
 * Translates ranges with an open end into the closed ranges of `Player`, and loads the file in the
 * constructor. Playing goes through the private `play`, which sets the repeat flag before it
 * starts.
 */
#include "animation/dudAnimatedSprite.h"

#include "animation/math/Log.h"

#include <cmath>

using DUD::Core;

dudAnimatedSprite::dudAnimatedSprite(const std::string& fileName, double, float scale, int)
{
    load(fileName, scale);
}

dudAnimatedSprite* dudAnimatedSprite::create(const std::string& fileName, double time, float scale, int flags)
{
    return pelio2d::pooled(new dudAnimatedSprite(fileName, time, scale, flags));
}

void dudAnimatedSprite::play(int a, uint32_t last, bool repeat)
{
    setRepeat(repeat);
    Player::play(uint32_t(a), last);
}

uint32_t dudAnimatedSprite::lastBefore(int end) const
{
    // In a file of 10 frames, an end of 5 gives 4 as the last frame, and 11 gives the seek-to-end
    // mark.
    return uint32_t(end) == getFramesCount() + 1 ? Core::ANIM_SEEK_END : uint32_t(end) - 1;
}

void dudAnimatedSprite::play()
{
    play(0, Core::ANIM_SEEK_END, true);
}

void dudAnimatedSprite::play(int a)
{
    play(a, Core::ANIM_SEEK_END, true);
}

void dudAnimatedSprite::play(int a, int b)
{
    // Equal frames would otherwise give a last frame before the first.
    if (a == b)
        stop(a);
    else
        play(a, lastBefore(b), false);
}

void dudAnimatedSprite::playLoop(int a, int b)
{
    play(a, lastBefore(b), true);
}

void dudAnimatedSprite::playOnce()
{
    play(0, Core::ANIM_SEEK_END, false);
}

void dudAnimatedSprite::setFrequency(float frequency)
{
    // Infinity and NaN leave the rate as it was.
    if (std::isfinite(frequency))
        setFps(frequency);
    else
        DUD::Log(2, "invalid frequency");
}
