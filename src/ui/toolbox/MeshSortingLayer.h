#pragma once

#include "platform/objects/Component.h"

#include <string>

// Puts the renderer of its object on a sorting layer when it starts.
class MeshSortingLayer : public Component {
protected:
    void OnStart() override;

private:
    std::string m_sortingLayerName = "Default";
    int m_sortingOrder = 0;
    PUBLISH(MeshSortingLayer, Component, m_sortingLayerName, m_sortingOrder)
};
