#pragma once

#include "platform/engine/render/GlResource.h"

namespace DUD {

/// Remembers in which GL context names were made.
///
/// Names from a lost context mean something else in the next one, so they may not be deleted there. Animations are
/// dropped and rebuilt by their hosts; this only tells them what is gone already.
class ContextMark : private pelio2d::GlResource {
public:
    ContextMark() { set(); }
    void set() { joinContext(); }
    bool isCurrent() const { return isInContext(); }

private:
    void dropGl() override {}
    void makeGl() override {}
};

} // namespace DUD
