#pragma once

#include "platform/objects/Singleton.h"

namespace ZelCenterTool {

// The host of the help centre, at the root of its object.
class ZelCenter : public Singleton<ZelCenter> {
public:
    // Whether its panels cover the game.
    static bool IsOpen();

private:
    Ref<SceneObject> _container; // active exactly while the help centre is open
    PUBLISH(ZelCenter, Singleton<ZelCenter>, _container)
};

} // namespace ZelCenterTool
