#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/render/ShaderProgram.h"
#include "platform/engine/render/Texture.h"
#include "platform/engine/render/VertexBuffer.h"

#include <functional>
#include <string>
#include <vector>

namespace zu {

struct soundInfo {
    std::string name;
};

extern const char *const shader_v_texture_copy, *const shader_f_texture_copy;

/// Copies a texture into the Java side's video encoder, one frame at a time. Films have no sound.
///
/// The device has one encoder, so one recorder records at a time. When the encoder fails or there is no Java, the
/// reason is logged, the recording ends and the book goes on. GL thread.
class ScreenRecorder {
public:
    using Finished = std::function<void(bool written)>;

    /// The film has the texture's size. It shows as much of the texture's width as fits the visible area's proportions.
    ScreenRecorder(pelio2d::Texture* texture, const pelio2d::Size& size);

    /// Into NAME.mp4 in the writable folder.
    void startRecording(const std::string& name);
    void pauseRecording();
    void resumeRecording();
    void stopRecording(Finished finished);
    /// Ends the film as well, and tells nobody.
    void cancelRecording();
    /// For shutdown: completes a film that nobody has stopped. Throws as `ScreenRecordJNI` does.
    static void finishOpenFilm();
    bool getRecording() const { return recording; }

    /// Draws with GL at once, and leaves the GL state as it was.
    void makeFrame(int milliseconds) { screenRecordWriteAtTime(milliseconds); }
    void screenRecordWriteAtTime(int milliseconds);
    void screenRecordBegin();
    void screenRecordEnd();
    /// The result is always empty.
    std::string screenRecordFinish(Finished finished);
    /// The pixels stay with GL.
    void* screenRecordGetData() const { return nullptr; }
    void setSoundInfo(const std::vector<soundInfo>& sounds) {}

private:
    void setupGl();
    static pelio2d::ShaderProgram* buildShader();
    void drawTexture();
    /// False when the call throws, which ends the recording.
    bool attempt(const std::function<void()>& javaCall);

    /// Shared by all recorders for the life of the process; null when it cannot be built.
    inline static pelio2d::ShaderProgram* m_textureCopyProgram = nullptr;
    /// Whether the encoder may have a film open. It outlives the recorder that started it.
    inline static bool encoderUsed = false;

    pelio2d::Ref<pelio2d::Texture> texture;
    pelio2d::VertexBuffer quad;
    pelio2d::Size size, encoderSize;
    bool recording = false;
    /// From a good start until the stop or the first failure, pauses included.
    bool filmOpen = false;
};

} // namespace zu
