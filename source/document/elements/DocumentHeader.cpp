/*
 * Merges the header of one file into that of another. Title and source are taken only if still
 * empty; the lists grow at their end, so what was there first stays first.
 */
#include "document/elements/DocumentHeader.h"

#include "document/values/SystemInterface.h"

namespace Folio::Core {
namespace {

void Append(DocumentHeader::Strings& target, const DocumentHeader::Strings& source)
{
    target.insert(target.end(), source.begin(), source.end());
}

} // namespace

void DocumentHeader::MergeHeader(const DocumentHeader& header)
{
    if (title.Empty())
        title = header.title;
    if (source.Empty())
        source = header.source;
    Append(inline_styles, header.inline_styles);
    Append(inline_scripts, header.inline_scripts);
    // Resolved against the other header's source, even where this one keeps its own.
    MergePaths(template_paths, header.template_paths, header.source);
    MergePaths(style_sheet_paths, header.style_sheet_paths, header.source);
    MergePaths(script_paths, header.script_paths, header.source);
}

// Locations carry "|" for ":"; the host joins real paths.
void DocumentHeader::MergePaths(Strings& target, const Strings& source_paths, const String& source_path)
{
    for (const String& path : source_paths) {
        String joined;
        // A source of "C|/ui/page.rml" reaches the host as "C:/ui/page.rml", and a ":" in the
        // joined path is turned back into "|".
        GetSystemInterface()->JoinPath(joined, source_path.Replace("|", ":"), path.Replace("|", ":"));
        target.push_back(joined.Replace(":", "|"));
    }
}

} // namespace Folio::Core
