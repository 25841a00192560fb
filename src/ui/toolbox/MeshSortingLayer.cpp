/*
 * Copies the sorting order and layer to the renderer once; the object must have a `Renderer` by
 * then.
 */
#include "ui/toolbox/MeshSortingLayer.h"

#include "platform/drawing/Renderer.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(MeshSortingLayer)

void MeshSortingLayer::OnStart()
{
    Renderer& renderer = *GetComponent<Renderer>();
    renderer.SetSortingOrder(m_sortingOrder);
    renderer.SetSortingLayer(m_sortingLayerName);
}
