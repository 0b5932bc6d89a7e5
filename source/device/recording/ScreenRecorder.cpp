/*
 * Feeds frames of a texture to the Java encoder behind `ScreenRecordJNI`. A frame is accepted
 * while `filmOpen` holds: the GL state is saved, the encoder is made ready and told the time, the
 * texture is drawn and the frame is handed over, in that order. `attempt` turns an encoder error
 * into a log line and clears `recording` and `filmOpen`, so the frames after it are dropped early.
 * The static `encoderUsed` outlives the recorder, so that shutdown can still complete a film.
 */
#include "device/recording/ScreenRecorder.h"

#include "core/DataStorage.h"
#include "core/Shared.h"
#include "device/NativeManager.h"
#include "device/recording/Blit.h"
#include "device/recording/EncoderJNI.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/render/DrawTarget.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/package/Log.h"

#include <cmath>
#include <stdexcept>
#include <utility>

namespace zu {

using namespace pelio2d;

// The quad fills the target while the texture coordinate is scaled about the middle: with a factor
// of 0.5 the corners at x = -1 and 1 read the texture at 0.25 and 0.75.
const char* const shader_v_texture_copy =
    "attribute highp vec4 a_position; uniform float u_cropFactor; varying highp vec2 v_position; void main(void) { "
    "gl_Position = a_position; v_position = (vec2(a_position.x*u_cropFactor,a_position.y)+1.0)/2.0; }";
const char* const shader_f_texture_copy =
    "uniform sampler2D u_texture; varying highp vec2 v_position; void main(void) { "
    "gl_FragColor = texture2D(u_texture, v_position); }";

namespace {

// The default arguments are evaluated where the function is called, so the log names the caller's
// function and line.
void checkGl(const char* function = __builtin_FUNCTION(), int line = __builtin_LINE())
{
    if (const GLenum error = glGetError())
        logError("OpenGL error 0x%04X in %s %s %d\n", error, __FILE__, function, line);
}

/// Puts back what the copy of a frame changes.
class SavedGlState {
public:
    SavedGlState() { glGetIntegerv(GL_ARRAY_BUFFER_BINDING, &arrayBuffer); }
    ~SavedGlState()
    {
        GlRecord& gl = GlRecord::shared();
        gl.useProgram(record.program);
        gl.bindTexture(record.textures[0]);
        gl.setBlend(record.blend);
        glBindBuffer(GL_ARRAY_BUFFER, arrayBuffer);
        checkGl();
    }

private:
    const DrawTarget::Guard target;
    // A copy and not a reference, because the shared record changes while the frame is drawn.
    const GlRecord record = GlRecord::shared();
    GLint arrayBuffer = 0;
};

float encoderScale()
{
    if (!Shared::isRetina())
        return 1;
    const int model = NativeManager::shared()->getDeviceModel();
    return model == 16 || model == 17 ? 1.5f : 1.9f;
}

} // namespace

ScreenRecorder::ScreenRecorder(Texture* texture, const Size& size) : texture(texture), size(size)
{
    setupGl();
    attempt([&] { ScreenRecordJNI::init(int(size.width), int(size.height)); });
}

void ScreenRecorder::setupGl()
{
    // A failed build leaves null, so the next recorder tries again.
    if (!m_textureCopyProgram)
        m_textureCopyProgram = buildShader();
}

ShaderProgram* ScreenRecorder::buildShader()
{
    ShaderProgram* program = ShaderProgram::create(shader_v_texture_copy, shader_f_texture_copy);
    if (!program || !program->link())
        return nullptr;
    program->retain();
    return program;
}

bool ScreenRecorder::attempt(const std::function<void()>& javaCall)
{
    try {
        javaCall();
        return true;
    } catch (const std::runtime_error& error) {
        logError("The screen cannot be recorded: %s", error.what());
        recording = filmOpen = false;
        return false;
    }
}

void ScreenRecorder::startRecording(const std::string& name)
{
    encoderSize = pelio2d::Director::shared().visibleArea().size * encoderScale();
    recording = filmOpen =
        attempt([&] { ScreenRecordJNI::start(DataStorage::getWritablePath() + "/" + name + ".mp4"); });
    // A failed start must not wipe out the note of an earlier film.
    encoderUsed = encoderUsed || filmOpen;
}

void ScreenRecorder::finishOpenFilm()
{
    // The flag is cleared before the call, so a stop that throws is not tried twice.
    if (std::exchange(encoderUsed, false))
        ScreenRecordJNI::stop();
}

void ScreenRecorder::pauseRecording()
{
    recording = false;
    if (filmOpen)
        attempt(ScreenRecordJNI::pause);
}

void ScreenRecorder::resumeRecording()
{
    recording = filmOpen && attempt(ScreenRecordJNI::resume);
}

void ScreenRecorder::stopRecording(Finished finished)
{
    pauseRecording();
    screenRecordFinish(std::move(finished));
}

void ScreenRecorder::cancelRecording()
{
    screenRecordFinish({});
}

std::string ScreenRecorder::screenRecordFinish(Finished finished)
{
    recording = false;
    // After a failure `filmOpen` is already false: the encoder is not asked again, and `finished`
    // hears false. The flags are settled before the callback, which may therefore start the next
    // film.
    const bool written = std::exchange(filmOpen, false) && attempt(ScreenRecordJNI::stop);
    if (finished)
        finished(written);
    return {};
}

void ScreenRecorder::screenRecordBegin()
{
    ScreenRecordJNI::beforeFrame();
}

void ScreenRecorder::screenRecordEnd()
{
    ScreenRecordJNI::afterFrame();
}

void ScreenRecorder::screenRecordWriteAtTime(int milliseconds)
{
    // Pauses do not count here: a frame passed in during one is still written.
    if (!filmOpen)
        return;
    const SavedGlState saved;
    attempt([&] {
        screenRecordBegin();
        ScreenRecordJNI::setPresentationTime(milliseconds);
        drawTexture();
        screenRecordEnd();
    });
}

void ScreenRecorder::drawTexture()
{
    GlRecord& gl = GlRecord::shared();
    DrawTarget::begin({{}, size}, Mat4::identity);
    // An encoder of 800 x 600 and a texture of 1600 x 900 give 1.333 / 1.778 = 0.75, so the middle
    // three quarters of the width are shown.
    const float cropFactor = (encoderSize.width / encoderSize.height) / (size.width / size.height);
    // A crop of less than a pixel is none.
    if (std::abs(cropFactor - 1) * size.width < 1 && blit(*texture, 0, 0))
        return;

    gl.setBlend({GL_ONE, GL_ZERO});
    glClear(GL_COLOR_BUFFER_BIT);
    checkGl();
    // Without the program the frame stays cleared, yet it still goes to the encoder with its time.
    if (!m_textureCopyProgram)
        return;

    m_textureCopyProgram->use();
    glUniform1i(m_textureCopyProgram->uniform("u_texture"), 0);
    glUniform1f(m_textureCopyProgram->uniform("u_cropFactor"), cropFactor);
    gl.bindTexture(texture->glName());

    constexpr float corners[] = {-1, -1, -1, 1, 1, -1, 1, 1};
    quad.bind();
    // The corners never change, so they are uploaded with the first frame that needs them.
    if (quad.size() == 0)
        quad.allocate(sizeof corners, corners, GL_STATIC_DRAW);
    gl.enableAttributes(1);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    checkGl();
}

} // namespace zu
