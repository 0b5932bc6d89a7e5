/*
 * Resets the search paths and texts for the current language, empties the caches of sounds,
 * textures, style sheets and templates, and then reads the product's properties and regenerates
 * the achievements, if there are any, from the current files.
 */
#include "services/updater/LoadedFiles.h"

#include "core/Achievements.h"
#include "core/Product.h"
#include "core/Services.h"
#include "core/Shared.h"
#include "core/Translator.h"
#include "document/elements/Factory.h"
#include "platform/engine/render/TextureCache.h"

namespace zu {

void forgetLoadedFiles()
{
    const std::string language = Shared::getLang();
    Shared::initSearchPaths(language);
    tr.setLanguage(language.c_str());
    SoundServices::current().dropCachedSounds();
    pelio2d::TextureCache::removeAll();
    Folio::Core::Factory::ClearStyleSheetCache();
    Folio::Core::Factory::ClearTemplateCache();
    Product::readProperties();
    if (Achievements* achievements = Shared::getAchievements())
        achievements->generate();
}

} // namespace zu
