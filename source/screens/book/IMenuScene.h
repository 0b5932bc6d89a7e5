#pragma once

#include "platform/engine/scene/Layer.h"

#include <functional>

namespace pelio2d {
class Scene;
}

/// The main menu, as pages and scripts know it. The menu itself says how a new one is made.
class IMenuScene : public pelio2d::Layer {
public:
    using Factory = std::function<pelio2d::Scene*()>;

    virtual void onPlayButton() = 0;
    virtual void onOpenBook() = 0;
    virtual void hideButtons() = 0;
    virtual void hideButtonsNow() = 0;
    virtual void showButtons() = 0;
    virtual void hideTitle() = 0;
    virtual void hideArrowNext() = 0;
    virtual void hideArrowPrev() = 0;
    virtual void showExitDialog() = 0;

    static void setFactory(Factory make) { factory = std::move(make); }
    /// Raises `std::bad_function_call` before there is a factory.
    static pelio2d::Scene* scene() { return factory(); }

private:
    inline static Factory factory;
};
