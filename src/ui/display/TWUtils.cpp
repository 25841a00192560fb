/*
 * Hands changes of layer and sorting layer on to a whole object tree.
 */
#include "ui/display/TWUtils.h"

#include "platform/drawing/Renderer.h"
#include "platform/objects/SceneObject.h"

void TWUtils::SetLayer(SceneObject& object, std::string_view layer)
{
    // The root's layer stands for the whole tree, which spares the walk when it matches.
    if (object.GetLayer() != layer) object.SetLayerOfTree(layer);
}

void TWUtils::SetSortingLayer(SceneObject& object, std::string_view layer)
{
    Renderer::SetSortingLayerOfTree(object, layer);
}

void TWUtils::SetSortingLayer(SceneObject& object, std::string_view layer, int sortingOrder)
{
    // All renderers get the same order, so differences in order within the tree are lost.
    object.VisitComponents<Renderer>(IncludeInactive, [&](Renderer& renderer) {
        renderer.SetSortingLayer(layer);
        renderer.SetSortingOrder(sortingOrder);
    });
}
