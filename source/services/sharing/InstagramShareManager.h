#pragma once

#include "platform/engine/base/WeakRef.h"

#include <functional>
#include <string>

namespace zu {

/// Hands a picture to the Instagram application on devices that can. This kind cannot.
class InstagramShareManager {
public:
    static InstagramShareManager* shared()
    {
        static auto* instance = new InstagramShareManager;
        return instance;
    }
    virtual ~InstagramShareManager() = default;

    /// Whether it was handed over.
    bool shareImgFromPathToInstagram(std::string path) { return false; }

    /// The function runs only while the target lives.
    void setCallback(pelio2d::Object* newTarget, std::function<void(bool)> function)
    {
        target = newTarget;
        onResult = std::move(function);
    }
    void callback(bool ok)
    {
        const pelio2d::Ref<pelio2d::Object> alive = target.lock();
        if (const auto function = onResult; alive && function)
            function(ok);
    }

private:
    pelio2d::WeakRef<pelio2d::Object> target;
    std::function<void(bool)> onResult;
};

} // namespace zu
