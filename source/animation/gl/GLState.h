#pragma once

#include <array>
#include <cstdint>

namespace DUD {

/// What the animation player has changed in GL, and what was there before.
///
/// Animations draw with GL calls of their own in the middle of the engine's frames. Every setter asks GL once what it
/// finds, keeps that as the saved value, and calls GL only for a difference. `returnState` puts saved values back. A
/// host opens a stretch of such drawing with `setState`, which spares the questions whose answers it knows, and closes
/// it with `getState` and `returnState`; `HandOver` does both.
///
/// -1 stands for "not known", 0xFF in switches. Blending (one, zero) is off. For the four bindings 0 means "what was
/// bound before", not GL's own 0.
class GLState {
public:
    static constexpr int units = 16;
    static constexpr uint32_t unknown = 0xFFFFFFFF;
    static constexpr uint8_t unknownSwitch = 0xFF;
    /// Bits of the write mask.
    static constexpr uint32_t Colour = 1, Stencil = 2, Depth = 4;

    GLState() { forgot(); }

    void forgot();

    void useProgram(int program);
    void bindVAO(int name);
    void bindVBO(int name);
    void bindFBO(int name);
    void bindRenderBuffer(int name);
    /// Nothing at all, for attributes that point into plain memory: such pointers need both bindings at GL's own 0.
    void bindPlainMemory();
    /// GL's own value, GL_TEXTURE0 and up.
    void activeTexture(int unit);
    void bindTexture(int texture, int unit);
    void depthFunc(uint32_t function);
    void blendFunc(int source, int destination);
    /// Exactly the arrays of the mask.
    void enableVertexAttribs(uint32_t mask);
    void setAttachment(uint32_t mask);
    void setViewport(int x, int y, int width, int height);
    void enableDepthTest(uint8_t on);
    void enableStencilTest(uint8_t on);
    void setStencilFunc(uint32_t function, int reference, uint32_t mask);
    void setStencilOperation(uint32_t fail, uint32_t depthFail, uint32_t depthPass);

    /// A name that GL has taken off every unit.
    void textureDeleted(uint32_t name);

    /// Both the present and the saved values. No GL call. Pointers may be null for "not known".
    void setState(uint32_t fbo, uint32_t vao, uint32_t renderBuffer, uint32_t vbo, uint32_t program,
                  uint32_t vertexAttribs, uint32_t attachment, const uint32_t* textures, uint32_t activeTexture,
                  const uint32_t* blend, const uint32_t* viewport, uint8_t depthTest, uint32_t depthFunc,
                  uint8_t stencilTest, uint32_t stencilFunc, uint32_t stencilReference, uint32_t stencilMask,
                  uint32_t stencilFail, uint32_t stencilDepthFail, uint32_t stencilDepthPass);
    /// The present values. No GL call.
    void getState(uint32_t& fbo, uint32_t& vao, uint32_t& renderBuffer, uint32_t& vbo, uint32_t& program,
                  uint32_t& vertexAttribs, uint32_t& attachment, uint32_t* textures, uint32_t& activeTexture,
                  uint32_t* blend, uint32_t* viewport, uint8_t& depthTest, uint32_t& depthFunc, uint8_t& stencilTest,
                  uint32_t& stencilFunc, uint32_t& stencilReference, uint32_t& stencilMask, uint32_t& stencilFail,
                  uint32_t& stencilDepthFail, uint32_t& stencilDepthPass) const;
    /// Puts back what was chosen, known and changed. Writing into stencil and depth ends in any case. The present
    /// values stay as they were: the next stretch begins with `setState` or `forgot`.
    void returnState(bool fbo, bool vao, bool renderBuffer, bool vbo, bool program, bool vertexAttribs, bool attachment,
                     bool textures, bool activeTexture, bool blend, bool viewport, bool depthTest, bool depthFunc,
                     bool stencilTest, bool stencilFunc, bool stencilOperation);

private:
    template <class Value>
    struct Item {
        Value current, saved;

        void set(const Value& value) { current = saved = value; }
        bool changed() const { return current != saved; }
    };
    using Binding = Item<uint32_t>;
    using Triple = std::array<uint32_t, 3>;

    template <class Call>
    static void change(Binding& item, uint32_t query, uint32_t value, Call call);
    template <class Call>
    static void bind(Binding& item, uint32_t query, uint32_t name, Call call);
    static void enable(Item<uint8_t>& item, uint32_t capability, uint8_t on);
    void learnVertexAttribs();

    Binding _fbo, _vao, _renderBuffer, _vbo, _program, _vertexAttribs, _attachment;
    Item<std::array<uint32_t, units>> _textures;
    Binding _activeTexture;
    Item<std::array<uint32_t, 2>> _blend;
    Item<std::array<uint32_t, 4>> _viewport;
    bool _viewportKnown;
    Item<Triple> _stencilFunc, _stencilOperation;
    Item<uint8_t> _stencilTest, _depthTest;
    Binding _depthFunc;
};

/// The one cache of the process.
class GL {
public:
    static GLState* get() { return &state; }

private:
    static GLState state;
};

} // namespace DUD
