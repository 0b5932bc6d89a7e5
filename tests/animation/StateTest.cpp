/*
 * Checks the cached GL state and the vertex buffer by their visible results. The first test sets
 * values with plain GL calls, lets the state object change them, and asks GL itself whether
 * repeated calls were skipped and the earlier values restored. The second fills a small buffer
 * with polygons and matrices until it has to draw, and reads its contents directly.
 */
#include "AnimationFixture.h"

#include "animation/DrawBuffer.h"
#include "animation/gl/GLState.h"

namespace DUD {

namespace {

class States : public AnimationFixture {
protected:
    static GLint ask(GLenum query)
    {
        GLint value = 0;
        glGetIntegerv(query, &value);
        return value;
    }

    GLState& state = *GL::get();
};

TEST_F(States, AreSetOnceAndGivenBack)
{
    GLuint buffers[2], texture;
    glGenBuffers(2, buffers);
    glGenTextures(1, &texture);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glViewport(1, 2, 3, 4);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE);
    glDepthFunc(GL_ALWAYS);

    state.forgot();
    state.setState(-1, 0, -1, -1, -1, -1, -1, nullptr, -1, nullptr, nullptr, 255, -1, 255, -1, -1, -1, -1, -1, -1);
    state.bindVBO(int(buffers[1]));
    // Unbinding behind the state object's back makes a skipped call visible: had the repeated
    // bindVBO reached GL, the answer would be buffers[1] and not 0.
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    state.bindVBO(int(buffers[1]));
    EXPECT_EQ(ask(GL_ARRAY_BUFFER_BINDING), 0) << "the same value again calls nothing";
    state.bindVBO(0);
    EXPECT_EQ(ask(GL_ARRAY_BUFFER_BINDING), GLint(buffers[0])) << "0 is what was bound before";
    state.bindPlainMemory();
    EXPECT_EQ(ask(GL_ARRAY_BUFFER_BINDING), 0) << "plain memory needs GL's own 0";

    state.setViewport(5, 6, 7, 8);
    state.depthFunc(GL_GEQUAL);
    state.enableStencilTest(1);
    state.bindTexture(int(texture), 3);
    // One and zero just copy the source, so blending can be off; one and one add to the target, so
    // it has to be on.
    state.blendFunc(GL_ONE, GL_ZERO);
    EXPECT_FALSE(glIsEnabled(GL_BLEND));
    state.blendFunc(GL_ONE, GL_ONE);
    EXPECT_TRUE(glIsEnabled(GL_BLEND));
    state.enableVertexAttribs(6);
    state.setAttachment(GLState::Stencil);

    state.returnState(true, true, true, true, true, true, true, true, true, true, true, true, true, true, true, true);
    GLint viewport[4], attribute;
    glGetIntegerv(GL_VIEWPORT, viewport);
    EXPECT_EQ(viewport[3], 4);
    EXPECT_EQ(ask(GL_ARRAY_BUFFER_BINDING), GLint(buffers[0]));
    EXPECT_EQ(ask(GL_DEPTH_FUNC), GL_ALWAYS);
    EXPECT_EQ(ask(GL_BLEND_SRC_RGB), GL_SRC_ALPHA);
    EXPECT_FALSE(glIsEnabled(GL_STENCIL_TEST));
    EXPECT_EQ(ask(GL_ACTIVE_TEXTURE), GL_TEXTURE0);
    glGetVertexAttribiv(1, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &attribute);
    EXPECT_FALSE(attribute);
    GLboolean colour[4], depth;
    glGetBooleanv(GL_COLOR_WRITEMASK, colour);
    glGetBooleanv(GL_DEPTH_WRITEMASK, &depth);
    EXPECT_TRUE(colour[0] && !depth) << "writing into depth ends in any case";
    // GL answers for the active unit only, so unit 3, where the texture was bound, has to be
    // chosen first.
    glActiveTexture(GL_TEXTURE3);
    EXPECT_EQ(ask(GL_TEXTURE_BINDING_2D), 0);

    glDeleteBuffers(2, buffers);
    glDeleteTextures(1, &texture);
    pelio2d::GlRecord::shared().forget();
}

TEST(DrawBuffers, JoinPolygonsAndKeepTheMatrixInForce)
{
    int drawn = 0;
    std::unique_ptr<DrawBuffer> buffer;
    // The callback resets the buffer through this pointer, so the pointer has to exist before the
    // buffer is made.
    buffer = std::make_unique<DrawBuffer>([&] { ++drawn, buffer->reset(); }, 100, 20);
    const sVec2 points[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    buffer->setDepth(100);
    buffer->pushMatrix(translate(1, 0, 0));
    buffer->pushVertexData(points, {1, 2, 3, 4}, 4, DrawBuffer::nextDepth);
    buffer->pushVertexData(points + 1, {1, 2, 3, 4}, 3, 7);
    // 4 + 3 points and 2 that join them: vertex 4 repeats the last point of the first polygon,
    // vertex 5 the first point of the second.
    ASSERT_EQ(buffer->getVertexCount(), 9u);
    const DrawBuffer::Vertex_* vertices = buffer->getVertexData();
    EXPECT_EQ(vertices[4].y, vertices[3].y);
    EXPECT_EQ(vertices[5].x, 1);
    EXPECT_EQ(vertices[3].depth, 100);
    EXPECT_EQ(vertices[5].depth, 7);
    // The first polygon took 100 and left 99 for the next; the explicit 7 did not count down.
    EXPECT_EQ(buffer->getDepth(), 99);

    for (int i = 2; i <= 20; ++i)
        buffer->pushMatrix(translate(float(i), 0, 0));
    EXPECT_EQ(drawn, 1) << "the twentieth matrix does not fit any more";
    // Matrix 19 was in force when the buffer was drawn, so it is carried over to index 0 before 20
    // follows it.
    EXPECT_EQ(buffer->getMatrixCount(), 2u);
    EXPECT_EQ(buffer->getMatrixData()[0][12], 19);

    std::vector<sVec2> many(200);
    EXPECT_THROW(buffer->pushVertexData(many.data(), {}, 200, 0), Exception);
}

} // namespace

} // namespace DUD
