#pragma once

#include "platform/engine/scene/Sprite.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

namespace zu {

/// Null, with a log line, without the picture. The framework's scenes then show the rest.
inline pelio2d::Sprite* spriteOrWarning(const std::string& file)
{
    pelio2d::Sprite* sprite = file.empty() ? nullptr : pelio2d::Sprite::create(file);
    if (!sprite)
        pelio2d::logWarning("The picture \"%s\" is missing and left out", file.c_str());
    return sprite;
}

/// From NAME.webp, or else NAME.png. Null without both.
inline pelio2d::Sprite* webpOrPng(const std::string& name)
{
    pelio2d::Sprite* sprite =
        pelio2d::Files::exists(name + ".webp") ? pelio2d::Sprite::create(name + ".webp") : nullptr;
    return sprite ? sprite : pelio2d::Sprite::create(name + ".png");
}

} // namespace zu
