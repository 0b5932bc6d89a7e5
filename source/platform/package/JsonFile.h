#pragma once

#include <rapidjson/document.h>

#include <string>

namespace pelio2d {

/// Parses the text of one of the platform's own JSON files: particles, sound banks, skeletons, scenes.
///
/// Neither parsing nor freeing recurses, so no depth of nesting overflows the stack. A damaged text gives a null value.
inline rapidjson::Document parseJson(const std::string& text)
{
    rapidjson::Document json;
    if (json.Parse<rapidjson::kParseIterativeFlag>(text.data(), text.size()).HasParseError())
        json.SetNull();
    return json;
}

} // namespace pelio2d
