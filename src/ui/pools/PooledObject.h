#pragma once

#include "platform/objects/Component.h"

// Marks an object as a copy that `PoolManager` has made.
class PooledObject : public Component {
public:
    int m_objectVersion = 0;
    Ref<const SceneObject> m_baseTemplate;

private:
    PUBLISH(PooledObject, Component)
};
