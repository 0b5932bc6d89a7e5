#pragma once

#include "document/values/String.h"
#include "document/values/Vector2.h"

/// Starts and stops the document engine, and holds the three services that it asks of its host.
///
/// The host installs the system, file and render interfaces, calls Initialise, creates contexts, and calls
/// Shutdown at the end. Everything here belongs to one thread, the one that draws.
namespace Folio::Core {

class Context;
class FileInterface;
class Plugin;
class RenderInterface;
class SystemInterface;

/// False without a system interface, or when a service of the engine could not be started; nothing stays half
/// started then. On a running engine it returns true and does nothing.
bool Initialise();
void Shutdown();

String GetVersion();

/// Each slot holds one reference to its interface; null clears the slot.
void SetSystemInterface(SystemInterface* system_interface);
SystemInterface* GetSystemInterface();
void SetRenderInterface(RenderInterface* render_interface);
RenderInterface* GetRenderInterface();
void SetFileInterface(FileInterface* file_interface);
FileInterface* GetFileInterface();

/// The caller receives the creation reference. Null when the name is taken, or no render interface is at hand.
Context* CreateContext(const String& name, const Vector2i& dimensions, RenderInterface* render_interface = nullptr);
/// Takes over the host's reference. The documents are unloaded and the name is free at once; the context itself dies
/// with the last script that keeps it, and not before a call that is still at work in it.
void ReleaseContext(Context* context);
Context* GetContext(const String& name);
/// In name order; an index outside the table gives its nearest end.
Context* GetContext(int index);
int GetNumContexts();

/// On a running engine the plug-in hears OnInitialise at once.
void RegisterPlugin(Plugin* plugin);

void ReleaseCompiledGeometries();
void ReleaseTextures();

} // namespace Folio::Core
