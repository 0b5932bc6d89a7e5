#pragma once

#include "platform/engine/base/Object.h"
#include "platform/package/Value.h"

namespace pelio2d {

/// A reference-counted map of texts and integers: attributes of analytics, shared content.
class Dictionary : public Object {
public:
    static Dictionary* create() { return pooled(new Dictionary); }

    void set(const std::string& key, const std::string& text) { content.set(key, text); }
    void set(const std::string& key, int64_t integer) { content.set(key, integer); }
    /// The empty value for a missing key. Its kind tells texts from integers.
    const Value& get(const std::string& key) const { return content[key]; }
    bool has(const std::string& key) const { return content.has(key); }
    std::vector<std::string> keys() const { return content.keys(); }

private:
    Value content = Value::Map();
};

} // namespace pelio2d
