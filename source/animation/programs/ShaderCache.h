#pragma once

#include "animation/programs/Shader.h"

#include <map>
#include <memory>
#include <string>

namespace DUD::GLP {

/// The programs of all animations, by file name.
///
/// Shared with whoever draws with them: one animation that drops its GL resources empties the cache, and the others
/// go on with what they hold.
class ShaderCache {
public:
    static ShaderCache& getInstance();

    /// Never null: a missing file gives a shader without a program.
    std::shared_ptr<Shader> getProgram(const std::string& name);
    /// False for a name that is there already.
    bool addProgram(const std::string& name, std::shared_ptr<Shader> program);
    bool removeProgram(const std::string& name) { return _programs.erase(name) != 0; }
    void clear() { _programs.clear(); }

private:
    std::map<std::string, std::shared_ptr<Shader>> _programs;
};

} // namespace DUD::GLP
