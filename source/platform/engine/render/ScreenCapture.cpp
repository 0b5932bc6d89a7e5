/*
 * Collects requests for a picture of the screen until a frame has been drawn, then reads that
 * frame back once and saves it for all who asked. Answers, failures too, go through runOnGlThread
 * and not straight to the caller.
 */
#include "platform/engine/render/ScreenCapture.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/render/DrawTarget.h"
#include "platform/package/Files.h"

#include <utility>
#include <vector>

namespace pelio2d {

namespace {

struct Request {
    std::string path;
    CaptureAnswer answer;
};

std::vector<Request>& requests()
{
    static auto& waiting = *new std::vector<Request>;
    return waiting;
}

void sendAnswer(Request request, bool saved)
{
    if (request.answer)
        Director::shared().runOnGlThread(
            [request = std::move(request), saved] { request.answer(saved, request.path); });
}

} // namespace

void captureScreen(const std::string& fileName, CaptureAnswer answer)
{
    Request request{Files::writableFolder() + fileName, std::move(answer)};
    if (Director::shared().view())
        requests().push_back(std::move(request));
    else
        sendAnswer(std::move(request), false);
}

void captureDrawnFrame(const Size& frameSize)
{
    if (requests().empty())
        return;
    const Image picture = DrawTarget::picture(int(frameSize.width), int(frameSize.height), false);
    // The list is emptied before the loop, so a request is served by one frame only. What save
    // returns is passed on to the answer.
    for (const Request& request : std::exchange(requests(), {}))
        sendAnswer(request, picture.save(request.path, true));
}

} // namespace pelio2d
