#pragma once

#include "platform/engine/scene/Scene.h"

#include <functional>
#include <map>
#include <string>

/// Small scenes that show what the sample book itself doesn't use: `lanterns --gallery NAME`.
///
/// The book starts as usual, with its package, language, sound and services, and the entry's scene takes the place of
/// the splash screen. An entry registers itself with one object in its source file:
///
///     const gallery::Entry entry("gate", "A question behind the parental gate", makeScene);
///
/// Each entry has a recorded input, input/NAME.txt, and may have more, input/NAME.VARIANT.txt. tests/gallery/play runs
/// them, and describes the comment lines that it reads in them.
namespace gallery {

struct Entry {
    using Maker = std::function<pelio2d::Scene*()>;
    Entry(const std::string& name, std::string description, Maker make);

    static const std::map<std::string, const Entry*>& all();

    const std::string description;
    const Maker make;
};

/// A scene with a picture of the package that fills the design area.
pelio2d::Scene* sceneWith(const std::string& scenery = "SD/scenery/village.png");

} // namespace gallery
