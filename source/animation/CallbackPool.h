#pragma once

#include <vector>

namespace DUD {

class Callback;
class Core;

/// The callbacks that one step of an animation has made due.
///
/// They run after the frame has been drawn and the end of the range has taken effect, so that they see both. What a
/// callback queues itself waits for the next run.
class CallbackPool {
public:
    CallbackPool() = default;
    CallbackPool(const CallbackPool&) = delete;
    CallbackPool& operator=(const CallbackPool&) = delete;
    ~CallbackPool() { clear(); }

    static void push(Callback* callback) { m_instance._push(callback); }
    static void execute(Core* core) { m_instance._execute(core); }
    void clear();

private:
    void _push(Callback* callback);
    void _execute(Core* core);

    static CallbackPool m_instance;
    std::vector<Callback*> _queue;
};

} // namespace DUD
