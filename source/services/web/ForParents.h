#pragma once

#include <functional>
#include <memory>

namespace zu {

/// Opens the parents' page over the running scene. The parental gate is the caller's business.
class ForParents {
public:
    /// The callback runs when the page has closed.
    static std::unique_ptr<ForParents> create(std::function<void()> callback);
    /// The opener may be freed afterwards.
    void show();

private:
    std::function<void()> callback;
};

} // namespace zu
