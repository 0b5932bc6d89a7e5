#include "document/style/StyleNames.h"

namespace Folio::Core {

// Ahead of globals of every other file, which have the priority 65535.
#define FOLIO_DEFINE_NAME(constant, text) extern const StyleName constant __attribute__((init_priority(200))){text};
FOLIO_STYLE_NAMES(FOLIO_DEFINE_NAME)
#undef FOLIO_DEFINE_NAME

std::map<std::string, std::string> userDefinedEntities __attribute__((init_priority(200)));

} // namespace Folio::Core
