/*
 * Keeps one texture for each full path and loads pictures at once or through a worker thread. load
 * files a numbered request, the decoder reads the file and hands the image to the GL thread, and
 * there the texture is made, kept and given to the answer. cancel only removes the request, so a
 * decoded image without one is thrown away. The shelf has no lock and belongs to the GL thread.
 */
#include "platform/engine/render/TextureCache.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/render/Premultiplied.h"
#include "platform/package/Files.h"

#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

namespace pelio2d {

namespace {

/// Decodes one picture after the other. Never destroyed, so that the process may end while it waits.
class Decoder {
public:
    using Done = std::function<void(const Image* imageOrNull)>;

    static Decoder& shared()
    {
        static auto& decoder = *new Decoder;
        return decoder;
    }

    /// The answer comes on the GL thread.
    void decode(const std::string& fullPath, Done done)
    {
        std::lock_guard lock(_mutex);
        _jobs.push_back({fullPath, std::move(done)});
        _wake.notify_one();
    }

private:
    struct Job {
        std::string path;
        Done done;
    };

    Decoder()
    {
        std::thread([this] { work(); }).detach();
    }

    [[noreturn]] void work()
    {
        for (;;) {
            Job job = next();
            auto image = std::make_shared<Image>();
            // Premultiplied here, the GL thread has only the upload left.
            if (!image->load(job.path) ||
                !image->setPixels(premultiplied(*image).data(), image->width(), image->height(), true))
                image = nullptr;
            Director::shared().runOnGlThread([image, done = std::move(job.done)] { done(image.get()); });
        }
    }

    Job next()
    {
        std::unique_lock lock(_mutex);
        // The condition also covers a job queued before the wait began. The lock is held while a
        // job is taken, not while it is decoded.
        _wake.wait(lock, [this] { return !_jobs.empty(); });
        Job job = std::move(_jobs.front());
        _jobs.pop_front();
        return job;
    }

    std::mutex _mutex;
    std::condition_variable _wake;
    std::deque<Job> _jobs;
};

struct Request {
    const void* owner;
    TextureCache::Answer answer;
};

struct Shelf {
    std::map<std::string, Ref<Texture>> textures;
    std::map<unsigned, Request> requests;
    unsigned lastRequest = 0;

    Texture* find(const std::string& fullPath) const
    {
        auto found = textures.find(fullPath);
        return found == textures.end() ? nullptr : found->second.get();
    }
};

Shelf& shelf()
{
    static auto& shelf = *new Shelf;
    return shelf;
}

void answerRequest(unsigned number, Texture* texture)
{
    auto& requests = shelf().requests;
    auto found = requests.find(number);
    if (found == requests.end())
        return;
    // Taken out before the call, so that the answer may itself call load or cancel.
    auto answer = std::move(found->second.answer);
    requests.erase(found);
    // Holds the texture should the answer remove it from the cache.
    Ref<Texture> keep(texture);
    guarded("The answer to a picture", [&] { answer(texture); });
}

} // namespace

Texture* TextureCache::add(const std::string& name)
{
    std::string path = Files::fullPath(name);
    if (Texture* known = shelf().find(path))
        return known;
    Image image;
    return !path.empty() && image.load(path) ? keep(path, image) : nullptr;
}

Texture* TextureCache::keep(const std::string& fullPath, const Image& image)
{
    // Only a texture that was filled is shelved, so a later request tries a failed file again.
    auto texture = Ref<Texture>::adopt(new Texture);
    if (!texture->initWithFile(image, fullPath))
        return nullptr;
    return (shelf().textures[fullPath] = texture).get();
}

void TextureCache::load(const std::string& name, const void* owner, Answer answer)
{
    unsigned number = ++shelf().lastRequest;
    shelf().requests[number] = {owner, std::move(answer)};

    std::string path = Files::fullPath(name);
    // A Ref, so that the texture survives a remove before the answer comes.
    const Ref<Texture> known = shelf().find(path);
    if (path.empty() || known) {
        Director::shared().runOnGlThread([=] { answerRequest(number, known); });
        return;
    }
    Decoder::shared().decode(path, [=](const Image* image) {
        // Cancelled in the meantime: nothing is uploaded.
        if (!shelf().requests.count(number))
            return;
        // Two loads of one file before the first is done decode it twice, but the second finds the
        // texture here and uploads nothing.
        Texture* texture = shelf().find(path);
        if (!texture && image)
            texture = keep(path, *image);
        answerRequest(number, texture);
    });
}

void TextureCache::cancel(const void* owner)
{
    auto& requests = shelf().requests;
    // erase gives the next request, as the erased iterator is no longer valid.
    for (auto request = requests.begin(); request != requests.end();)
        request = request->second.owner == owner ? requests.erase(request) : std::next(request);
}

void TextureCache::remove(const std::string& fullPath)
{
    shelf().textures.erase(fullPath);
}

void TextureCache::removeAll()
{
    shelf().textures.clear();
}

bool TextureCache::reload(const std::string& name)
{
    std::string path = Files::fullPath(name);
    Texture* texture = shelf().find(path);
    Image image;
    // After a failure the texture keeps its old picture, since the file is read before the upload
    // and a refused size changes nothing.
    return texture && image.load(path) && texture->initWithFile(image, path);
}

} // namespace pelio2d
