/*
 * Hands out parsed sheets and structural selectors from one shared instance. A request for a list
 * of sheets goes through the combined cache, then asks for each sheet by name, which goes through
 * the cache of single sheets and only then to the file. Initialise must run before a sheet or a
 * selector is asked for, as those methods read the instance directly.
 */
#include "document/style/StyleSheetFactory.h"

#include "document/style/StyleSheet.h"
#include "document/style/StyleSheetNodeSelectors.h"
#include "document/values/Assert.h"
#include "document/values/Log.h"
#include "document/values/StreamFile.h"

namespace Folio::Core {
namespace {

/// The sheet with one more reference, for the caller.
StyleSheet* ForCaller(SharedReference<StyleSheet> sheet)
{
    return sheet.Release();
}

} // namespace

StyleSheetFactory* StyleSheetFactory::instance = nullptr;

StyleSheetFactory::StyleSheetFactory()
{
    FOLIO_ASSERT(instance == NULL);
    instance = this;

    selectors["nth-child"] = std::make_unique<StyleSheetNodeSelectorNthChild>();
    selectors["nth-last-child"] = std::make_unique<StyleSheetNodeSelectorNthLastChild>();
    selectors["nth-of-type"] = std::make_unique<StyleSheetNodeSelectorNthOfType>();
    selectors["nth-last-of-type"] = std::make_unique<StyleSheetNodeSelectorNthLastOfType>();
    selectors["first-child"] = std::make_unique<StyleSheetNodeSelectorFirstChild>();
    selectors["last-child"] = std::make_unique<StyleSheetNodeSelectorLastChild>();
    selectors["first-of-type"] = std::make_unique<StyleSheetNodeSelectorFirstOfType>();
    selectors["last-of-type"] = std::make_unique<StyleSheetNodeSelectorLastOfType>();
    selectors["only-child"] = std::make_unique<StyleSheetNodeSelectorOnlyChild>();
    selectors["only-of-type"] = std::make_unique<StyleSheetNodeSelectorOnlyOfType>();
    selectors["empty"] = std::make_unique<StyleSheetNodeSelectorEmpty>();
}

StyleSheetFactory::~StyleSheetFactory()
{
    instance = nullptr;
}

bool StyleSheetFactory::Initialise()
{
    // The constructor stores the new object in instance, where Shutdown finds it.
    if (!instance)
        new StyleSheetFactory;
    return true;
}

void StyleSheetFactory::Shutdown()
{
    delete instance;
}

StyleSheet* StyleSheetFactory::GetStyleSheet(const String& sheet_name)
{
    const auto place = instance->stylesheets.find(sheet_name);
    if (place != instance->stylesheets.end())
        return ForCaller(place->second);

    // A sheet that fails to load isn't stored, so the next request tries the file again.
    auto sheet = Adopt(LoadStyleSheet(sheet_name));
    return sheet ? ForCaller(instance->stylesheets[sheet_name] = sheet) : nullptr;
}

StyleSheet* StyleSheetFactory::GetStyleSheet(const StringList& sheets)
{
    // The order of names is part of the key: the same sheets in another order rank differently and
    // are combined anew.
    const auto place = instance->stylesheet_cache.find(sheets);
    if (place != instance->stylesheet_cache.end())
        return ForCaller(place->second);

    // The first sheet found is taken as it is, and each later one makes a new combination: a, b
    // and c give a+b, then (a+b)+c. With a single sheet, both caches share one object.
    SharedReference<StyleSheet> combined;
    for (const String& sheet_name : sheets) {
        auto sheet = Adopt(GetStyleSheet(sheet_name));
        if (!sheet)
            Log::Message(Log::Error, "Failed to load style sheet %s.", sheet_name.CString());
        else
            combined = combined ? Adopt(combined->CombineStyleSheet(sheet.Get())) : sheet;
    }
    return combined ? ForCaller(instance->stylesheet_cache[sheets] = combined) : nullptr;
}

StyleSheet* StyleSheetFactory::LoadStyleSheet(const String& sheet_name)
{
    auto stream = Adopt(new StreamFile);
    if (!stream->Open(sheet_name))
        return nullptr;

    auto sheet = Adopt(new StyleSheet);
    return sheet->LoadStyleSheet(stream.Get()) ? ForCaller(sheet) : nullptr;
}

void StyleSheetFactory::ClearStyleSheetCache()
{
    if (!instance)
        return;
    instance->stylesheets.clear();
    instance->stylesheet_cache.clear();
}

const StyleSheetNodeSelector* StyleSheetFactory::GetSelector(const String& name)
{
    // "nth-child(2n+1)" is looked up as "nth-child"; the node that uses the selector keeps the
    // argument.
    const auto selector = instance->selectors.find(name.Substring(0, name.Find("(")));
    return selector != instance->selectors.end() ? selector->second.get() : nullptr;
}

} // namespace Folio::Core
