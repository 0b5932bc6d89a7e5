#pragma once

#include "document/style/StyleSheetNodeSelector.h"
#include "document/values/SharedReference.h"
#include "document/values/Types.h"

#include <map>
#include <memory>

namespace Folio::Core {

class StyleSheet;

/// Loads style sheets once per path, combines those that a document names, and knows the structural
/// pseudo-classes. One for the process.
class StyleSheetFactory {
public:
    static bool Initialise();
    static void Shutdown();

    /// With one reference for the caller; null when the file can't be read.
    static StyleSheet* GetStyleSheet(const String& sheet_name);
    /// All sheets in one, later ones outranking earlier ones. Sheets that can't be read are left out.
    static StyleSheet* GetStyleSheet(const StringList& sheets);
    /// Documents keep the sheets they hold.
    static void ClearStyleSheetCache();

    /// The structural pseudo-class of that name, whatever stands in parentheses behind it; or null.
    static const StyleSheetNodeSelector* GetSelector(const String& name);

private:
    StyleSheetFactory();
    ~StyleSheetFactory();

    static StyleSheet* LoadStyleSheet(const String& sheet_name);

    static StyleSheetFactory* instance;

    std::map<String, SharedReference<StyleSheet>> stylesheets;
    std::map<StringList, SharedReference<StyleSheet>> stylesheet_cache; // combined
    std::map<String, std::unique_ptr<const StyleSheetNodeSelector>> selectors;
};

} // namespace Folio::Core
