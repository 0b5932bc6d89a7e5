/*
 * Keeps the registry of gallery entries, which their constructors fill, and builds the plain
 * scenes that entries start from.
 */
#include "desktop/gallery/Gallery.h"

#include "platform/engine/base/View.h"
#include "platform/engine/scene/Sprite.h"

namespace gallery {

using namespace pelio2d;

namespace {

std::map<std::string, const Entry*>& entries()
{
    // Built on first use, since entries in other source files register during static
    // initialisation, in no fixed order.
    static std::map<std::string, const Entry*> instance;
    return instance;
}

} // namespace

Entry::Entry(const std::string& name, std::string description, Maker make)
    : description(std::move(description)), make(std::move(make))
{
    // The map keeps the entry's address, so entries must stay in place. A second one of the same
    // name is ignored.
    entries().emplace(name, this);
}

const std::map<std::string, const Entry*>& Entry::all()
{
    return entries();
}

Scene* sceneWith(const std::string& scenery)
{
    Scene* scene = Scene::create();
    if (Sprite* picture = Sprite::create(scenery)) {
        picture->setPosition(View::standardDesign.width / 2, View::standardDesign.height / 2);
        scene->addChild(picture, -1);
    }
    return scene;
}

} // namespace gallery
