/*
 * Loads the book list when constructed, and passes every address that is not empty to the native
 * manager, to test or to open it.
 */
#include "services/web/Catalogue.h"

#include "device/NativeManager.h"
#include "platform/package/Files.h"

namespace zu {

Catalogue::Catalogue(const std::string& file) : entries(pelio2d::Files::properties(file)) {}

bool Catalogue::canOpen(const std::string& address)
{
    return !address.empty() && NativeManager::shared()->canOpenUrl(address);
}

void openOutside(const std::string& address)
{
    if (!address.empty())
        NativeManager::shared()->openUrl(address);
}

} // namespace zu
