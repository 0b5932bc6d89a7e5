#pragma once

namespace Folio::Core {

/// The reference count inside every long-lived object of the engine.
///
/// The creator chooses the first count: 1 when it holds the object itself, 0 for what the host makes and the engine
/// only starts to hold. What the last release means is the class's own affair (delete, back to a pool, back to the
/// host). Scripts override the counting to keep their own objects alive, so always count through these calls.
class ReferenceCountable {
public:
    explicit ReferenceCountable(int initial_count = 1);
    /// A copy has no holders but its creator.
    ReferenceCountable(const ReferenceCountable& other);
    ReferenceCountable& operator=(const ReferenceCountable& other);
    /// Throws when somebody still holds the object.
    virtual ~ReferenceCountable() noexcept(false);

    /// All holders together: the engine's, the host's and the scripts'.
    virtual int GetReferenceCount();
    /// Whether anybody but the caller, who has one reference, still holds the object.
    bool IsHeldByOthers() { return GetReferenceCount() > 1; }
    virtual void AddReference();
    virtual void RemoveReference();

    /// Logs how many counted objects are alive, if any.
    static void DumpLeakReport();

protected:
    /// The count went from 0 to 1.
    virtual void OnReferenceActivate();
    /// The count fell to 0.
    virtual void OnReferenceDeactivate();

private:
    int reference_count;
};

} // namespace Folio::Core
