/*
 * Keeps the templates that have been read, to be found again by path or by name. LoadTemplate
 * enters a template under both keys, while GetTemplate asks the name index alone, so a name is
 * known only after its file has been loaded. Initialise must come before either of them.
 */
#include "document/elements/TemplateCache.h"

#include "document/elements/Template.h"
#include "document/values/Log.h"
#include "document/values/SharedReference.h"
#include "document/values/StreamFile.h"

#include <map>
#include <memory>

namespace Folio::Core {
namespace {

struct Templates {
    std::map<String, std::unique_ptr<Template>> by_path;
    // Owns nothing: the pointers lead to the templates in by_path, so both maps have to be emptied
    // together.
    std::map<String, Template*> by_name;
};

std::unique_ptr<Templates> cache;

std::unique_ptr<Template> ReadTemplate(const String& path)
{
    const auto stream = Adopt(new StreamFile);
    auto page_template = std::make_unique<Template>();
    const char* fault = nullptr;
    if (!stream->Open(path))
        fault = "Failed to open template file %s.";
    else if (!page_template->Load(stream))
        fault = "Failed to load template %s.";
    else if (page_template->GetName().Empty())
        fault = "Failed to load template %s, template is missing its name.";
    if (!fault)
        return page_template;

    // The path is filled in first and the result passed as an argument, so a percent sign in a
    // path is not read as a format.
    Log::Message(Log::Error, "%s", String(fault).Replace("%s", path.CString()).CString());
    return nullptr;
}

} // namespace

bool TemplateCache::Initialise()
{
    FOLIO_ASSERT(!cache);
    cache = std::make_unique<Templates>();
    return true;
}

void TemplateCache::Shutdown()
{
    cache.reset();
}

Template* TemplateCache::LoadTemplate(const String& path)
{
    const auto known = cache->by_path.find(path);
    if (known != cache->by_path.end())
        return known->second.get();

    std::unique_ptr<Template> page_template = ReadTemplate(path);
    if (!page_template)
        return nullptr;
    // The pointer is taken before the move below empties page_template. Of two files with the same
    // name, the one loaded later answers to it; the earlier is still found by its path.
    cache->by_name[page_template->GetName()] = page_template.get();
    return (cache->by_path[path] = std::move(page_template)).get();
}

Template* TemplateCache::GetTemplate(const String& name)
{
    const auto entry = cache->by_name.find(name);
    return entry == cache->by_name.end() ? nullptr : entry->second;
}

void TemplateCache::Clear()
{
    if (cache)
        *cache = {};
}

} // namespace Folio::Core
