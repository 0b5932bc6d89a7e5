#include "animation/CallbackPool.h"

#include "animation/Callback.h"

namespace DUD {

CallbackPool CallbackPool::m_instance;

void CallbackPool::_push(Callback* callback)
{
    callback->refInc();
    _queue.push_back(callback);
}

void CallbackPool::_execute(Core* core)
{
    // A callback may step another animation, which then finds a queue of its own. What throws releases the rest.
    CallbackPool running;
    running._queue.swap(_queue);
    for (Callback* callback : running._queue)
        callback->exec(core);
}

void CallbackPool::clear()
{
    for (Callback* callback : _queue)
        callback->refDec();
    _queue.clear();
}

} // namespace DUD
