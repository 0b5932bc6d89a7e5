#include "services/updater/LoadedFiles.h"

#include "core/Shared.h"
#include "document/elements/Factory.h"
#include "platform/engine/render/TextureCache.h"

namespace zu {

void forgetLoadedFiles()
{
    Shared::initSearchPaths(Shared::getLang());
    pelio2d::TextureCache::removeAll();
    Folio::Core::Factory::ClearStyleSheetCache();
    Folio::Core::Factory::ClearTemplateCache();
}

} // namespace zu
