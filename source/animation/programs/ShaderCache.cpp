#include "animation/programs/ShaderCache.h"

namespace DUD::GLP {

ShaderCache& ShaderCache::getInstance()
{
    // Never destroyed: at the end of the process there may be no GL any more.
    static auto& instance = *new ShaderCache;
    return instance;
}

std::shared_ptr<Shader> ShaderCache::getProgram(const std::string& name)
{
    std::shared_ptr<Shader>& program = _programs[name];
    if (!program)
        program = std::make_shared<Shader>(name);
    return program;
}

bool ShaderCache::addProgram(const std::string& name, std::shared_ptr<Shader> program)
{
    return _programs.emplace(name, std::move(program)).second;
}

} // namespace DUD::GLP
