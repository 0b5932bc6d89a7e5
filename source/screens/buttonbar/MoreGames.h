#pragma once

#include <functional>
#include <string>

namespace zu {

/// Opens the web page of the maker's other products. No gate stands before it.
class MoreGames {
public:
    /// The callback runs when the page closes; this object need not live that long.
    static MoreGames create(std::function<void()> onClose);
    /// An empty id preselects nothing.
    void show(const std::string& productId) const;

private:
    std::function<void()> onClose;
};

} // namespace zu
