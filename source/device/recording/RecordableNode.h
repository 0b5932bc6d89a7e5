#pragma once

#include "device/recording/ScreenRecorder.h"
#include "platform/engine/render/QuadBatch.h"
#include "platform/engine/render/RenderTexture.h"
#include "platform/engine/scene/Node.h"

#include <memory>

namespace zu {

/// A container whose children can be filmed.
///
/// While it records, the children are drawn into a texture, over black, which the screen shows in their place; every
/// second frame of it goes to the encoder. The film's time runs only then, so a pause leaves no gap. A film that is not
/// stopped stays open until the next one starts or the book shuts down.
class RecordableNode : public pelio2d::Node {
public:
    /// One pixel of the film for each unit. Null when the texture cannot be made.
    static RecordableNode* create(const pelio2d::Size& size);
    using Node::init;
    [[nodiscard]] bool init(const pelio2d::Size& size);

    pelio2d::RenderTexture* getTexture() const { return texture; }

    /// See `ScreenRecorder`.
    void startRecording(const std::string& name);
    void pauseRecording() { recorder->pauseRecording(); }
    void resumeRecording() { recorder->resumeRecording(); }
    void stopRecording(ScreenRecorder::Finished finished);
    void cancelRecording() { recorder->cancelRecording(); }

    void onEnter() override;
    void onExit() override;
    void update(float seconds) override;
    void visit(pelio2d::Renderer& renderer, const pelio2d::Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(pelio2d::Renderer& renderer, const pelio2d::Mat4& transform, uint32_t flags) override;

private:
    void drawChildrenIntoTexture(pelio2d::Renderer& renderer, uint32_t flags);
    void showTexture();
    void onSaveToFile() { recorder->makeFrame(int(recordedMilliseconds)); }

    pelio2d::Size size;
    pelio2d::Ref<pelio2d::RenderTexture> texture;
    std::unique_ptr<ScreenRecorder> recorder;
    pelio2d::FunctionCommand drawCommand, captureCommand;
    pelio2d::QuadBatch batch;
    unsigned recordedVisits = 0;
    float recordedMilliseconds = 0;
};

} // namespace zu
