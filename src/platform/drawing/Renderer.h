#pragma once

#include "platform/drawing/Bounds.h"
#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"

class DrawList;

// Base of whatever a camera can draw. Shown while the component is enabled and its object active.
//
// Order: the camera's depth, then the sorting layer, the order in it, z (the farther first), and at equal z the place
// in the tree (the later is nearer).
class Renderer : public Component {
public:
    // From back to front "Background", "Default", "MenuUI", "MenuOverlay", "BoardOverlay", "Popup", "Top".
    const std::string& GetSortingLayer() const { return m_sortingLayer; }
    void SetSortingLayer(std::string_view layer);
    int GetSortingOrder() const { return m_sortingOrder; }
    void SetSortingOrder(int order) { m_sortingOrder = order; }
    static void SetSortingLayerOfTree(SceneObject& object, std::string_view layer);

    // Multiplies the art; white shows it as drawn.
    Color GetColor() const { return m_color; }
    void SetColor(Color color) { m_color = color; }
    float GetAlpha() const { return m_color.a; }
    void SetAlpha(float alpha) { m_color.a = alpha; }

    // For reading; may be shared with others.
    const Material& GetSharedMaterial() const;
    // This renderer's own copy, made at the first call: GetMaterial().SetFloat("_Alpha", 0.5f) changes nothing else.
    Material& GetMaterial();
    // The material is shared, not copied. The main texture shown so far stays.
    void SetMaterial(std::shared_ptr<const Material> material);

    virtual Bounds GetLocalBounds() const = 0;
    // In the world.
    Bounds GetBounds() const;

    // Writes what it shows into the list, in world coordinates. Called once for every camera that sees it.
    virtual void Draw(DrawList& list) const = 0;

    int SortingLayerRank() const;

protected:
    // The colour of its vertices: its own times the material's "_TintColor".
    Color VertexColor() const;

private:
    std::shared_ptr<const Material> m_material;
    std::string m_sortingLayer = "Default";
    int m_sortingOrder = 0;
    Color m_color;

    std::shared_ptr<Material> m_ownMaterial;
    mutable int m_sortingLayerRank = -1;
    PUBLISH(Renderer, Component, m_material, m_sortingLayer, m_sortingOrder, m_color)
};
