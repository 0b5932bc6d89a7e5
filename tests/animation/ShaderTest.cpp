/*
 * Reads the book's shader files, links them and checks what reaches the GL program. The file
 * readers are tested first, with whole and shortened files; then ShaderState, which uploads
 * uniforms for a program that several states may share; and last a real drawing with
 * GLPShaderState, before and after a lost context. A program must be linked before its uniforms
 * are read or drawn with.
 */
#include "AnimationFixture.h"

#include "animation/programs/ShaderCache.h"
#include "animation/programs/ShaderState.h"
#include "animation/shaders/GLPFactory.h"
#include "animation/shaders/GLPShaderCache.h"
#include "animation/shaders/GLPShaderState.h"
#include "platform/engine/base/Ref.h"

#include <fstream>
#include <iterator>

namespace DUD {

namespace {

using Shaders = AnimationFixture;

TEST_F(Shaders, OfTheBookCompileAndLink)
{
    for (const char* name : {"GLMAA", "GLMAACopy", "FolioGLMAA", "MaskingNode", "TriFull", "TriSimply"}) {
        auto program = pelio2d::Ref<pelio2d::ShaderProgram>::adopt(
            GLPFactory::createGLPPLProgram("zuGLP/" + std::string(name) + ".glp"));
        ASSERT_TRUE(program) << name;
        EXPECT_TRUE(program->link()) << name;
    }
    for (const char* name :
         {"DUDMainGLMAA", "DUDTextureGLMAA", "DUDStencilGLMAA", "DUDFillGLMAA", "LightsRadial", "LightsSpot"})
        EXPECT_TRUE(GLPShader("zuGLP/" + std::string(name) + ".glp").link()) << name;
    EXPECT_EQ(GLPFactory::createGLPPLProgram("zuGLP/none.glp"), nullptr);
    // For a missing file the factory gives null, but the cache gives an object that cannot be
    // used. Whoever takes a shader from the cache must look at what use() or link() returns.
    EXPECT_FALSE(GLPShaderCache::getInstance().getProgram("zuGLP/none.glp")->use());
}

TEST_F(Shaders, AreReadWithTheirTablesPlainAndShifted)
{
    GLPDo file;
    ASSERT_TRUE(file.open("zuGLP/DUDTextureGLMAA.glp"));
    EXPECT_TRUE(file.getAttribute("a_color"));
    EXPECT_TRUE(file.getUniform("u_textureMatrix"));
    EXPECT_FALSE(file.getUniform("a_color"));
    // Position 0 means that the source begins with this line, with nothing left in front of it.
    EXPECT_EQ(file.getFragmentSource().find("uniform lowp sampler2D u_texture;"), 0u);

    // One that is stored shifted and without tables.
    GLP::Dao shifted;
    ASSERT_TRUE(shifted.open("zuGLP/GLMAACopy.glp"));
    EXPECT_FALSE(shifted.getAttribute("a_position"));
    EXPECT_EQ(shifted.getVertexSource().find("attribute vec4 a_position;"), 0u);
    EXPECT_EQ(shifted.getState(), 1);
}

TEST_F(Shaders, ThatEndEarlyAreRefused)
{
    std::ifstream stream(BOOK_TEST_PACKAGE "/zuGLP/DUDStencilGLMAA.glp", std::ios::binary);
    const std::string whole{std::istreambuf_iterator<char>(stream), {}}, path = BOOK_TEST_OUTPUT "/short.glp";
    for (size_t length = 0; length < whole.size(); length += 13) {
        // The temporary stream is closed at the end of the statement, so the shortened file is
        // complete before it is opened.
        std::ofstream(path, std::ios::binary) << whole.substr(0, length);
        EXPECT_FALSE(GLPDo().open(path)) << length;
    }
    // A length of four billion bytes.
    std::ofstream(path, std::ios::binary) << whole.substr(0, 8) + std::string(10, '\xff');
    EXPECT_FALSE(GLPDo().open(path));
}

TEST_F(Shaders, UploadOnlyWhatTheProgramDoesNotHold)
{
    auto program = GLP::ShaderCache::getInstance().getProgram("zuGLP/LightsRadial.glp");
    program->link();
    ShaderState first(program, 0), second(program, 0);
    vec4 red(1, 0, 0, 1), blue(0, 0, 1, 1);
    // The state keeps the address, not the value, so red and blue must live as long as they may be
    // applied. That is how the 0.5 written to red later reaches the program after
    // invalidateUniform().
    first.setVec4V("u_color", std::addressof(red), 1);
    second.setVec4V("u_color", std::addressof(blue), 1);
    first.setVec4V("u_dropped", std::addressof(red), 1);
    auto held = [&] {
        vec4 colour;
        // Asks GL itself. The & of vec4 gives a pointer to its numbers, which is why
        // std::addressof stands wherever the vector's own address is meant.
        glGetUniformfv(program->getGLProgram(), program->getUniformLocation("u_color"), &colour);
        return colour.x;
    };

    HandOver gl;
    first.apply();
    EXPECT_EQ(held(), 1);
    red.x = 0.5f;
    first.apply();
    EXPECT_EQ(held(), 1) << "nobody said that the value had changed";
    first.invalidateUniform("u_color");
    first.apply();
    EXPECT_EQ(held(), 0.5f);
    second.apply();
    EXPECT_EQ(held(), 0);
    // Nothing was invalidated here, yet the upload is needed, since second has put blue into the
    // shared program.
    first.apply();
    EXPECT_EQ(held(), 0.5f) << "the other one's value was in the program";
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));

    GLP::ShaderCache::getInstance().clear();
    // The states still hold the old program, so the cache has to make another one instead of
    // finding it again.
    EXPECT_NE(GLP::ShaderCache::getInstance().getProgram("zuGLP/LightsRadial.glp"), program);
    EXPECT_TRUE(first.apply()) << "who draws with a program keeps it";
}

TEST_F(Shaders, LightUpFromTheMiddleAlsoAfterALostContext)
{
    GLPShader* shader = GLPShaderCache::getInstance().getProgram("zuGLP/LightsRadial.glp");
    // GL takes the location into account at the next link, so this must come first.
    shader->bindAttribLocation(0, "a_position");
    ASSERT_TRUE(shader->link());
    for (int round = 0; round < 2; ++round) {
        // The state is new in each round, but the shader is the same one, linked once before the
        // loop. In the second round it has to work in the new context.
        GLPShaderState state(shader);
        const GLfloat corners[] = {-1, -1, 0, 1, -1, 1, 0, 1, 1, -1, 0, 1, 1, 1, 0, 1}, white[] = {1, 1, 1, 1};
        state.setAttribute({0, 4, GL_FLOAT, GL_FALSE, 0, corners});
        state.getUniform("u_color").setType(GLPShader::TYPE_VEC4);
        state.getUniform("u_color").set(white, 1);
        state.getUniform("u_matrix").setType(GLPShader::TYPE_MAT4);
        state.getUniform("u_matrix").set(mat4().elements, 1);
        ASSERT_TRUE(state.use());
        pelio2d::GlRecord::shared().enableAttributes(1);
        glClear(GL_COLOR_BUFFER_BIT);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        // The screen's middle is at 683, 384. Half way from there to the right edge, at 1024, the
        // light has fallen to half, 127, and in the corner it is gone.
        EXPECT_NEAR(host.colourAt(683, 384).r, 255, 2);
        EXPECT_NEAR(host.colourAt(683 + 341, 384).r, 127, 2);
        EXPECT_EQ(host.colourAt(10, 10).r, 0);
        host.loseContext();
        host.frames(1);
    }
}

} // namespace

} // namespace DUD
