#pragma once

#include "animation/programs/Dao.h"
#include "animation/programs/UniformToken.h"
#include "animation/shaders/GLPProgram.h"

#include <map>
#include <string>

namespace DUD::GLP {

/// One program of the animation renderer. Several sets of uniforms may share it: the tokens tell whose values it holds.
class Shader : public GLPProgram {
public:
    explicit Shader(const std::string& name);

    /// False when the file cannot be read. There is then no program.
    bool initShader(const std::string& name);
    /// -1 for a name that the driver has dropped.
    int getUniformLocation(const std::string& name) const;
    UniformToken& getToken(uint8_t location) { return _tokens[location]; }
    /// False without a working program.
    bool use();

private:
    const GLPFile& file() const override { return _dao; }
    void dropGl() override;

    std::string _name;
    Dao _dao;
    std::map<uint8_t, UniformToken> _tokens;
};

} // namespace DUD::GLP
