/*
 * Works out what a renderer is drawn with: the rank of its sorting layer, its material and its
 * tint. The rank and the renderer's own copy of its material are made only when first asked for.
 * Once there is a copy, all that reads through `GetSharedMaterial` gets it instead of the shared
 * material, until `SetMaterial` drops it.
 */
#include "platform/drawing/Renderer.h"

#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>
#include <iterator>

REGISTER_COMPONENT(Renderer)

namespace {

constexpr std::string_view SortingLayers[] = {"Background",   "Default", "MenuUI", "MenuOverlay",
                                              "BoardOverlay", "Popup",   "Top"};

int RankOf(std::string_view layer)
{
    const auto found = std::ranges::find(SortingLayers, layer);
    if (found != std::end(SortingLayers)) return static_cast<int>(found - SortingLayers);
    Debug::LogWarning("There is no sorting layer \"" + std::string(layer) + "\"");
    // Ends after one more call, since "Default" is in the table: an unknown name gets rank 1.
    return RankOf("Default");
}

} // namespace

void Renderer::SetSortingLayer(std::string_view layer)
{
    m_sortingLayer = layer;
    m_sortingLayerRank = -1; // to be looked up again
}

void Renderer::SetSortingLayerOfTree(SceneObject& object, std::string_view layer)
{
    object.VisitComponents<Renderer>(IncludeInactive, [&](Renderer& renderer) { renderer.SetSortingLayer(layer); });
}

int Renderer::SortingLayerRank() const
{
    if (m_sortingLayerRank < 0) m_sortingLayerRank = RankOf(m_sortingLayer);
    return m_sortingLayerRank;
}

const Material& Renderer::GetSharedMaterial() const
{
    if (m_ownMaterial) return *m_ownMaterial;
    return m_material ? *m_material : *Material::Default();
}

Material& Renderer::GetMaterial()
{
    // The copy starts from the default material if none is set.
    if (!m_ownMaterial) m_ownMaterial = std::make_shared<Material>(GetSharedMaterial());
    return *m_ownMaterial;
}

void Renderer::SetMaterial(std::shared_ptr<const Material> material)
{
    // Taken before both materials are let go, and held here so that the texture outlives them.
    const std::shared_ptr<const Texture> shown = GetSharedMaterial().GetMainTexture();
    m_material = std::move(material);
    m_ownMaterial = nullptr;
    // The renderer goes on showing its texture, even if the new material has another.
    if (shown && GetSharedMaterial().GetMainTexture() != shown) GetMaterial().SetMainTexture(shown);
}

Bounds Renderer::GetBounds() const { return GetLocalBounds().Moved(GetTransform().GetWorldMatrix()); }

Color Renderer::VertexColor() const
{
    const Color tint = GetSharedMaterial().GetTint();
    return {m_color.r * tint.r, m_color.g * tint.g, m_color.b * tint.b, m_color.a * tint.a};
}
