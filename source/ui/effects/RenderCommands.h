#pragma once

#include "platform/engine/render/RenderCommand.h"
#include "platform/engine/render/Renderer.h"

#include <functional>

/// Render commands for nodes that make GL calls of their own at the moment their content is drawn.
///
/// A command is a member of its owner, and the renderer keeps only a pointer to it: one that is queued twice in a frame
/// runs twice, with the values of its last `init`. It saves and restores no GL state.
namespace zu {

/// Calls a function with the command itself.
class CallbackRenderCommand : public pelio2d::FunctionCommand {
public:
    using Callback = std::function<void(CallbackRenderCommand*)>;

    CallbackRenderCommand() = default;
    CallbackRenderCommand(const CallbackRenderCommand&) = delete;
    CallbackRenderCommand& operator=(const CallbackRenderCommand&) = delete;

    void init(Callback value)
    {
        callback = std::move(value);
        function = [this] { execute(); };
    }
    void execute()
    {
        if (callback)
            callback(this);
    }
    void deinit()
    {
        callback = nullptr;
        function = nullptr;
    }

private:
    Callback callback;
};

/// Calls a function with the transform that was given to `init`.
class CustomRenderCommand : public pelio2d::FunctionCommand {
public:
    using DrawFunction = std::function<void(const pelio2d::Mat4&)>;

    CustomRenderCommand() = default;
    CustomRenderCommand(const CustomRenderCommand&) = delete;
    CustomRenderCommand& operator=(const CustomRenderCommand&) = delete;

    void init(DrawFunction value, const pelio2d::Mat4& transform, uint32_t flags)
    {
        drawFunction = std::move(value);
        FunctionCommand::init(0, transform, flags);
        function = [this] { execute(); };
    }
    void execute()
    {
        if (drawFunction)
            drawFunction(transform());
    }

private:
    DrawFunction drawFunction;
};

/// A second base for a node, which forwards its `draw` here and makes its GL calls in `customDraw`.
template <class Command>
class CustomDrawing {
public:
    virtual void draw(pelio2d::Renderer& renderer, const pelio2d::Mat4& transform, uint32_t flags)
    {
        command.init([this](const pelio2d::Mat4& matrix) { customDraw(matrix); }, transform, flags);
        renderer.add(&command);
    }
    virtual void customDraw(const pelio2d::Mat4& transform) {}

protected:
    ~CustomDrawing() = default;

    Command command;
};

class CustomDrawInterface : public CustomDrawing<CustomRenderCommand> {};

} // namespace zu

// The same for code outside the framework's namespace.
class CustomRenderCommand : public zu::CustomRenderCommand {};
class CustomDrawInterface : public zu::CustomDrawing<::CustomRenderCommand> {};
