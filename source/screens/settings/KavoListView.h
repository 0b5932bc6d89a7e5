#pragma once

#include "platform/engine/widgets/ListView.h"

namespace zu {

/// A scroll bar drawn as one stretched ball.
class KavoScrollViewBar : public pelio2d::ScrollBar {
public:
    static KavoScrollViewBar* create(pelio2d::ListView* parent, pelio2d::ScrollDirection direction);
    KavoScrollViewBar(pelio2d::ListView* parent, pelio2d::ScrollDirection direction);
    bool init() override;
};

/// A list view whose vertical bar can be dragged like a thumb.
class KavoListView : public pelio2d::ListView {
public:
    static KavoListView* create();

protected:
    void initScrollBar() override;
    void handleMoveLogic(pelio2d::Touch& touch) override;

private:
    bool isNearBar(const pelio2d::Touch& touch) const;
};

} // namespace zu
