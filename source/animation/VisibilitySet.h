#pragma once

#include <map>
#include <string>

namespace DUD {

/// Which of an animation's named layers are shown. Layers that it does not know are visible.
class VisibilitySet {
public:
    explicit VisibilitySet(std::string name) : _name(std::move(name)) {}

    const std::string& getName() const { return _name; }
    bool getVisibility(const std::string& layer) const
    {
        auto found = _visibility.find(layer);
        return found == _visibility.end() || found->second;
    }
    void setVisibility(const std::string& layer, bool visible) { _visibility[layer] = visible; }
    void setAllVisible()
    {
        for (auto& layer : _visibility)
            layer.second = true;
    }

private:
    std::string _name;
    std::map<std::string, bool> _visibility;
};

} // namespace DUD
