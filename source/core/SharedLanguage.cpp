/*
 * Chooses the language at start and points the translator, file lookup and sound cache at it.
 * initLang builds a list of candidate codes and tries them in order through setLang_, which
 * switches langString and the search paths before it asks the translator to load the texts. The
 * first code that loads ends the search. The search paths are rebuilt from customPaths at each
 * switch, so folders added by hand must be kept there too.
 */
#include "core/DataStorage.h"
#include "core/Debugger.h"
#include "core/Product.h"
#include "core/Report.h"
#include "core/Services.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "core/Translator.h"
#include "platform/package/FileVersions.h"
#include "platform/package/Files.h"
#include "platform/package/UserDefaults.h"

#include <algorithm>

namespace zu {
namespace {

constexpr auto fallback = "en", offeredEnglish = "en_GB";

/// One after the other at each start, while the device tests by itself.
constexpr const char* testLanguages[] = {"en", "es_MX", "es", "ru", "zh", "fr", "de", "cs"};

// Stores the following index before returning, so each start takes the next code: index 7 gives
// "cs" and stores (7 + 1) % 8 = 0.
const char* nextTestLanguage()
{
    constexpr int count = std::size(testLanguages);
    int index = storedOr(keys::testLanguageIndex, 0);
    // A stored index can lie outside the list, for instance after the list has been shortened.
    if (index < 0 || index >= count)
        index = 0;
    PersistentData[keys::testLanguageIndex] = (index + 1) % count;
    return testLanguages[index];
}

} // namespace

void Shared::setLangString(const std::string& code)
{
    rtlActive = isRtl(code);
    langString = code;
    initSearchPaths(code);
    // Sounds cached for the previous language would otherwise go on playing after the search paths
    // have changed.
    SoundServices::current().dropCachedSounds();
}

bool Shared::setLang_(const std::string& code)
{
    // This happens even if the texts then fail to load, so after a failure langString holds the
    // code that was tried until another call replaces it.
    setLangString(code);
    if (!tr.setLanguage(code.c_str()))
        return false;
    constexpr int languageDimension = 7;
    AnalyticsServices::current().setDimension(code, languageDimension);
    return true;
}

void Shared::addLangPath(const std::string& folder)
{
    tr.addSearchPath(folder);
}

// Replaces "en_GB" by "en" when "en" is downloaded and "en_GB" is not. If both or neither are
// downloaded, the choice stands.
std::string Shared::codeToRead(const std::string& chosen)
{
    return chosen == offeredEnglish && isDownloaded(fallback) && !isDownloaded(chosen) ? fallback : chosen;
}

void Shared::initLang()
{
    if (!Debugger::isInitialized())
        ZU_REPORT("Debugger not initialized");
    addLangPath("zulang");
    addLangPath("lang");

    std::vector<std::string> choices;
    if (Debugger::testsAllLanguages()) {
        choices = {nextTestLanguage()};
    } else {
        // A start outside the test mode rewinds the list, so the next test run begins with "en"
        // again.
        PersistentData[keys::testLanguageIndex] = 0;
        const auto codes = DeviceServices::current().languageCodes();
        const std::string device = codes.empty() ? "" : codes.front();
        const std::string chosen = codeToRead(pelio2d::UserDefaults::getText(keys::chosenLanguage));
        if (Debugger::languageOnOff)
            choices = {Debugger::languageText};
        else if (prefersDeviceLanguage)
            choices = {device, device.substr(0, 2), chosen};
        else
            choices = {chosen, device, device.substr(0, 2)};
    }
    // Comes last, as the language to use when no candidate before it loads. With "fr" chosen and
    // the device at "es_MX", the order is fr, es_MX, es, en.
    choices.push_back(fallback);
    // none_of stops at the first code for which setLang_ returns true, so later candidates do not
    // overwrite the loaded language.
    if (std::none_of(choices.begin(), choices.end(), setLang_))
        ZU_REPORT("Failed to load fallback language");
    initSearchPaths(langString);
}

std::vector<std::string> Shared::getAllLanguages()
{
    const pelio2d::Value list = Product::properties()["languages"];
    std::vector<std::string> codes;
    for (size_t i = 0; i < list.size(); i++)
        codes.push_back(list[i].asText());
    return codes;
}

void Shared::initSearchPaths(const std::string& code)
{
    // What all languages share comes before the language's own.
    const std::string trees[] = {getWritablePath(), getWritablePathLibrary()};
    const auto addDownloaded = [&](const std::string& folder) {
        for (const std::string& tree : trees)
            paths.push_back(tree + "/assets/" + folder);
    };
    const auto addResolution = [&](const std::string& images, const std::string& frameworkImages) {
        for (const std::string& folder : {images, frameworkImages})
            for (const std::string& owner : {std::string("all"), code})
                addDownloaded(owner + "/" + folder);
        paths.push_back(images);
        paths.push_back(frameworkImages);
    };

    pelio2d::FileVersions::setFolders({trees[0] + "/assets", trees[1] + "/assets"});
    // Starting from customPaths discards the previous language's folders and puts the custom ones
    // ahead of the rest.
    paths = customPaths;
    addDownloaded("all");
    addDownloaded(code);
    if (isRetina())
        addResolution("HD", "zuHD");
    // Also added in retina mode, behind the HD folders, so that a picture without an HD version is
    // still found.
    addResolution("SD", "zuSD");
    pelio2d::Files::setSearchPaths(paths);
}

void Shared::pushCustomDir(const std::string& folder)
{
    paths.push_back(folder);
    // initSearchPaths rebuilds paths from this list, so without this line the folder would be lost
    // at the next language switch.
    customPaths.push_back(folder);
    pelio2d::Files::setSearchPaths(paths);
}

} // namespace zu
