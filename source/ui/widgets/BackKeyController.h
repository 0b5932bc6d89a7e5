#pragma once

#include "platform/engine/input/Event.h"
#include "platform/engine/input/Listener.h"

#include <vector>

namespace zu {

/// Someone whom the back key may reach, once added to the `BackKeyController`. Often a second base beside a node.
class BackKeyDelegate {
public:
    void setKeypadPriority(int value) { priority = value; }
    int getKeypadPriority() const { return priority; }
    void setBackKeyEnabled(bool on) { enabled = on; }
    bool getBackKeyEnabled() const { return enabled; }

    /// True: handled, nobody else is asked.
    virtual bool backPressed();

    static bool Compare(const BackKeyDelegate* one, const BackKeyDelegate* other)
    {
        return one->priority < other->priority;
    }

protected:
    /// Leaves the chain.
    ~BackKeyDelegate();

private:
    int priority = 0;
    bool enabled = true;
};

/// Offers the released back key to the delegates, the highest priority first, until one handles it.
///
/// The key is consumed either way, so it never reaches the `KeyController`. Delegates may leave while it is offered,
/// and are then skipped. GL thread.
class BackKeyController : public pelio2d::Object {
public:
    static BackKeyController& shared();

    /// Enables the delegate. Among equal priorities the first one added is asked first.
    void addDelegate(BackKeyDelegate* delegate, int priority);
    /// Every occurrence.
    void removeDelegate(BackKeyDelegate* delegate);
    /// Whether the delegate would be asked before all others, so that nothing covers it.
    bool isFirst(const BackKeyDelegate* delegate) const;

    void keyBackClicked(int code, pelio2d::Event& event);
    void gotoBack();

private:
    BackKeyController();

    /// The last one is asked first.
    std::vector<BackKeyDelegate*> delegates;
};

} // namespace zu
