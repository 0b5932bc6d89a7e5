#pragma once

#include <cstddef>

namespace pelio2d {

/// An owner of GL names that survives the loss of its context.
///
/// Whoever holds it keeps it: after a loss the same object gets new names. Names are deleted only while the context
/// that they belong to is there, so objects that outlive it, such as those that scripts still hold at the end of the
/// program, die without a GL call.
class GlResource {
public:
    /// Whoever makes a context says so, once it is current, and before it ends.
    static void contextMade();
    static void contextEnds();

    /// Gives every living resource new names, in the context that is current.
    static void recreateAll();

protected:
    GlResource();
    virtual ~GlResource();
    GlResource(const GlResource&) = delete;
    GlResource& operator=(const GlResource&) = delete;

    /// Whoever makes names says so.
    void joinContext();
    /// Whether the names still mean something.
    bool isInContext() const;

    /// Deletes the names, when they still mean something, and forgets them.
    virtual void dropGl() = 0;
    /// Makes what is missing. A resource may call it on another that it is built on.
    virtual void makeGl() = 0;

private:
    size_t _place;
    unsigned _context = 0;
};

} // namespace pelio2d
