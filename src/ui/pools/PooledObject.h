#pragma once

#include "platform/objects/Component.h"

// Marks an object as a copy that `PoolManager` has made.
class PooledObject : public Component {
public:
    // Always 0, as is the version of every pool in use: a cleared pool is removed.
    int m_objectVersion = 0;
    Ref<const SceneObject> m_baseTemplate; // what was copied

private:
    PUBLISH(PooledObject, Component)
};
