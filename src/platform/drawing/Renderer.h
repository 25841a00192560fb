#pragma once

#include "platform/drawing/Bounds.h"
#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"

class DrawList;

// The base of all components that a camera can draw. They are shown while they are enabled and their object is active.
//
// What is drawn later covers what was drawn before. The order is that of the camera's depth, then of the sorting layer,
// then of the sorting order, then of the distance (the farthest first), then of the tree of objects.
class Renderer : public Component {
public:
    // The sorting layers are, from back to front, "Background", "Default", "MenuUI", "MenuOverlay", "BoardOverlay",
    // "Popup" and "Top".
    const std::string& GetSortingLayer() const { return m_sortingLayer; }
    void SetSortingLayer(std::string_view layer);
    int GetSortingOrder() const { return m_sortingOrder; }
    void SetSortingOrder(int order) { m_sortingOrder = order; }
    // Sets the sorting layer of all renderers on the object and on the objects below it.
    static void SetSortingLayerOfTree(SceneObject& object, std::string_view layer);

    // The colours of the art are multiplied with this one: white leaves them as they are.
    Color GetColor() const { return m_color; }
    void SetColor(Color color) { m_color = color; }
    float GetAlpha() const { return m_color.a; }
    void SetAlpha(float alpha) { m_color.a = alpha; }

    // The material that this renderer is drawn with, for reading: other renderers may have the same one.
    const Material& GetSharedMaterial() const;
    // A material of this renderer alone, for changes such as GetMaterial().SetFloat("_Alpha", 0.5f). The first call
    // makes it, as a copy of the shared one.
    Material& GetMaterial();
    // The material is shared, not copied. A main texture that the renderer has shown so far replaces the material's.
    void SetMaterial(std::shared_ptr<const Material> material);

    virtual Bounds GetLocalBounds() const = 0;
    Bounds GetBounds() const; // in world coordinates

    // Adds the renderer's triangles to the list, in world coordinates. Called by each camera that draws the object.
    virtual void Draw(DrawList& list) const = 0;

    int SortingLayerRank() const; // 0 for the layer at the back

protected:
    // The renderer's colour, multiplied with its material's "_TintColor".
    Color VertexColor() const;

private:
    std::shared_ptr<const Material> m_material;
    std::string m_sortingLayer = "Default";
    int m_sortingOrder = 0;
    Color m_color;

    std::shared_ptr<Material> m_ownMaterial; // from `GetMaterial`, and used instead of `m_material`; null until then
    mutable int m_sortingLayerRank = -1;     // negative: not looked up yet
    PUBLISH(Renderer, Component, m_material, m_sortingLayer, m_sortingOrder, m_color)
};
