#pragma once

#include "document/elements/Element.h"

#include <string>

// The page that all measurements of documents share: entries of ten elements each, of which half are texts. It is the
// page of data/browser-page.html, with the rules spelled out that a browser brings along.

namespace Folio::Core {

/// Further rules come last, and so win among equals.
inline std::string WritePage(long entries, const std::string& more_style = "")
{
    std::string page = "<rml><head><style>"
                       "body { display: block; width: 800px; height: 600px; overflow: auto; font-family: Sans; "
                       "font-size: 16px; color: black; }"
                       "scrollbarvertical { width: 10px; } div { display: block; }"
                       "b { font-weight: bold; } i { font-style: italic; }"
                       ".entry { padding: 4px; margin: 2px; border-width: 1px; border-color: #888; width: 600px; }"
                       ".entry .text { color: #333; font-size: 16px; }"
                       ".side { float: right; width: 80px; height: 20px; background: #eee; }"
                       ".entry:hover .text { color: red; }"
                       ".odd { background: #fafafa; }" +
                       more_style + "</style></head><body>";
    for (long entry = 0; entry < entries; ++entry)
        page += std::string("<div class=\"entry ") + (entry % 2 ? "odd" : "even") +
                "\"><div class=\"side\"></div><span class=\"text\">The lantern number " + std::to_string(entry) +
                " swings in the evening wind and tells a story to the moon.</span> <b>and</b> <i>more</i></div>";
    return page + "</body></rml>";
}

inline long CountElements(const Element* element)
{
    long count = 1;
    for (int index = 0; index < element->GetNumChildren(true); ++index)
        count += CountElements(element->GetChild(index));
    return count;
}

} // namespace Folio::Core
