#pragma once

#include "platform/objects/Component.h"

// Marks the copies that belong to a pool.
class PooledObject : public Component {
public:
    int m_objectVersion = 0;
    Ref<const SceneObject> m_baseTemplate;

private:
    PUBLISH(PooledObject, Component)
};
