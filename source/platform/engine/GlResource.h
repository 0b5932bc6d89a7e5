#pragma once

namespace pelio2d {

/// An owner of GL names that survives the loss of its context.
///
/// Whoever holds it keeps it: after a loss the same object gets new names. Objects that outlive the context, such
/// as those that scripts still hold at the end of the program, die without a GL call.
class GlResource {
public:
    /// Gives every living resource new names. The new context is current.
    static void recreateAll();

    /// Called by the view when its context comes and goes.
    static void setContextAlive(bool alive);
    static bool isContextAlive();

protected:
    GlResource();
    virtual ~GlResource();
    GlResource(const GlResource&) = delete;
    GlResource& operator=(const GlResource&) = delete;

    /// Forgets the names, and deletes them first when their context still lives.
    virtual void dropGl(bool contextLives) = 0;
    /// Makes what is missing. A resource may call it on another that it is built on.
    virtual void makeGl() = 0;
};

} // namespace pelio2d
