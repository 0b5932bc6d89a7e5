#pragma once

#include "platform/engine/actions/Action.h"

#include <functional>

namespace zu {

/// Calls a function when its turn comes. It cannot be cloned or reversed.
class CallFunc : public pelio2d::InstantAction {
public:
    static CallFunc* create(std::function<void()> function)
    {
        return pelio2d::pooled(new CallFunc(std::move(function)));
    }
    void step(float) override { function(); }

private:
    explicit CallFunc(std::function<void()> function) : function(std::move(function)) {}

    std::function<void()> function;
};

/// Fades the system's splash picture on devices that show one. Ours show none.
struct SplashFade {
    static void show(float seconds) {}
    static void hide(float seconds) {}
};

} // namespace zu
