/*
 * Installs one static manager in the shared settings and forwards its switch to the script object
 * `musicManager`, looked up anew at each call.
 */
#include "screens/book/scripts/MuteManager.h"

#include "pages/ScriptGuard.h"
#include "scripting/GILGuard.h"

#include <boost/python/import.hpp>

namespace pykavo {

void MuteManager::install()
{
    static MuteManager manager;
    // A manager set earlier stays.
    if (!zu::Shared::getMuteManager())
        zu::Shared::setMuteManager(&manager);
}

void MuteManager::call(const char* method)
{
    const GILGuard guard;
    guardScripts("The music manager raised an exception:\n",
                 [&] { boost::python::import("musicmanager").attr("musicManager").attr(method)(); });
}

} // namespace pykavo
