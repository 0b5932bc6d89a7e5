#pragma once

#include "document/values/String.h"

#include <cstdint>
#include <set>
#include <vector>

namespace Folio::Core {

class Element;

using byte = unsigned char;
using word = unsigned short;
/// Seconds.
using Time = float;

/// Handles are chosen by the host and may be pointers. 0 means none.
using FileHandle = std::uintptr_t;
using TextureHandle = std::uintptr_t;
using CompiledGeometryHandle = std::uintptr_t;

using StringList = std::vector<String>;
using PseudoClassList = std::set<String>;
using AttributeNameList = std::set<String>;
using ElementList = std::vector<Element*>;

} // namespace Folio::Core
