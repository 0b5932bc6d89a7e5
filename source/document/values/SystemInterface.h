#pragma once

#include "document/values/Log.h"
#include "document/values/ReferenceCountable.h"

namespace Folio::Core {

/// What the engine asks of its host besides files and drawing. The host owns the object; the engine holds a reference
/// from its installation to the shutdown.
class SystemInterface : public ReferenceCountable {
public:
    SystemInterface() : ReferenceCountable(0) {}

    /// Seconds since the start.
    virtual Time GetElapsedTime() = 0;
    /// Answers how many translations were made.
    virtual int TranslateString(String& translated, const String& input);
    /// Finds a path as seen from a document. One that starts with "/" is as seen from the package's root.
    virtual void JoinPath(String& translated_path, const String& document_path, const String& path);
    /// For a failed check (`Log::Assert`), false stops the program.
    virtual bool LogMessage(Log::Type type, const String& message);
    virtual void ActivateKeyboard() {}
    virtual void DeactivateKeyboard() {}
    /// The engine let go of the object.
    virtual void Release() {}

protected:
    void OnReferenceDeactivate() override { Release(); }
};

/// The installed one, or null.
SystemInterface* GetSystemInterface();

} // namespace Folio::Core
