#pragma once

#include "document/values/String.h"

#include <vector>

namespace Folio::Core {

/// What the head of a document or template names. Paths are as written, relative to `source`, until merged.
class DocumentHeader {
public:
    using Strings = std::vector<String>;

    String source;
    String title;
    Strings template_paths;
    Strings inline_styles;
    Strings style_sheet_paths;
    Strings inline_scripts;
    Strings script_paths;

    /// Keeps its own title and source, and appends the rest with paths resolved against the other's source.
    void MergeHeader(const DocumentHeader& header);
    static void MergePaths(Strings& target, const Strings& source_paths, const String& source_path);
};

} // namespace Folio::Core
