#pragma once

namespace zu {

/// When the book was started, for the first time and for this one.
class MetaDataStore {
public:
    static void init();
};

} // namespace zu
