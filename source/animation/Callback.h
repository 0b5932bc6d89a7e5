#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace DUD {

class Core;

/// What an animation calls as it plays: at one frame of its timeline, at the end of its range, or at every step.
///
/// Made with a reference count of 0, deleted by the `refDec` that brings it back there. The animation that it is added
/// to counts itself in. One that nobody ever counted belongs to its maker.
class Callback {
public:
    using Function = std::function<void(Callback*)>;

    static const std::string CALLBACK_TYPE_NORMAL, CALLBACK_TYPE_ENDFRAME, CALLBACK_TYPE_EVERYFRAME;

    Callback(std::string type, Function function) : _function(std::move(function)), _type(std::move(type)) {}

    void reset(uint32_t frame, Function function);
    void reset(const std::string& type, Function function);
    void exec(Core* core);

    uint32_t getFrame() const { return _frame; }
    /// The animation that called last.
    Core* getParent() const { return _parent; }
    const std::string& getType() const { return _type; }

    void refInc() { ++_count; }
    void refDec();

private:
    int32_t _count = 0;
    uint32_t _frame = 0;
    Function _function;
    Core* _parent = nullptr;
    std::string _type;
};

} // namespace DUD
