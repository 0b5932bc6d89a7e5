#pragma once

#include "platform/engine/render/Texture.h"

#include <functional>
#include <string>

namespace pelio2d {

/// One texture a picture file, shared by all who show it. Texture references stay valid when the cache drops them.
class TextureCache {
public:
    /// Null without the picture.
    static Texture* add(const std::string& name);

    using Answer = std::function<void(Texture* textureOrNull)>;
    /// Decoded on a worker. Answers on the GL thread, one at a time and one for each request, also for a file that
    /// is here already and after a failure: callers count the answers.
    static void load(const std::string& name, const void* owner, Answer answer);
    /// The owner gets no more answers.
    static void cancel(const void* owner);

    static void remove(const std::string& fullPath);
    static void removeAll();

    /// Reads the file again into the same texture, so every user shows the new picture. False when the file is not
    /// here or unreadable.
    static bool reload(const std::string& name);

private:
    static Texture* keep(const std::string& fullPath, const Image& image);
};

} // namespace pelio2d
