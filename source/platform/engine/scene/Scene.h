#pragma once

#include "platform/engine/scene/Camera.h"
#include "platform/engine/scene/Node.h"

namespace pelio2d {

/// The root of what is on the screen, as large as the window. It ignores its anchor.
class Scene : public Node {
public:
    static Scene* create();
    Scene();
    bool init() override;

    /// The first is the default one.
    const std::vector<Ref<Camera>>& cameras() const { return allCameras; }

private:
    std::vector<Ref<Camera>> allCameras;
};

} // namespace pelio2d
