#pragma once

#include "platform/objects/Component.h"

// Marks an object as a copy that `PoolManager` has made.
class PooledObject : public Component {
public:
    // Always 0, the version of a pool that was never cleared. A pool takes back only copies of its own version.
    int m_objectVersion = 0;
    Ref<const SceneObject> m_baseTemplate; // what was copied

private:
    PUBLISH(PooledObject, Component)
};
