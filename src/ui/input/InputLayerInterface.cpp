/*
 * Counts disable calls per layer and per collider, and turns the counts into input that is on or
 * off. Calls for layers change only numbers in a map, which the update reads each frame to switch
 * the layers' cameras. Calls for colliders switch the collider at once and keep their counts in a
 * separate list, so the two kinds of count don't affect each other.
 */
#include "ui/input/InputLayerInterface.h"

#include "platform/log/Debug.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/InputCamera.h"

#include <algorithm>

REGISTER_COMPONENT(InputLayerInterface)

namespace {

constexpr std::string_view LogPrefix = "[InputLayerInterface] ";

// The counts in this file say how often something is disabled; at 0, it gets touches.
int AddWithoutGoingNegative(int count, int change) { return std::max(0, count + change); }

} // namespace

std::map<std::string, int, std::less<>>& InputLayerInterface::LayerStates()
{
    // The map is filled on first use, so calls that come before the first update find their
    // layers. Layers with the same id share one count.
    if (m_layerStates.empty())
        for (const InputLayer& layer : m_inputLayers)
            m_layerStates[layer.LayerID] = 0;
    return m_layerStates;
}

std::vector<std::string> InputLayerInterface::GetLayerIDs() const
{
    std::vector<std::string> ids;
    for (const InputLayer& layer : m_inputLayers)
        ids.push_back(layer.LayerID);
    return ids;
}

const InputLayerInterface::InputLayer* InputLayerInterface::LayerForID(std::string_view id) const
{
    // The result points into the layer list, so it holds only as long as that list doesn't change.
    const auto found = std::ranges::find(m_inputLayers, id, &InputLayer::LayerID);
    return found == m_inputLayers.end() ? nullptr : &*found;
}

// In the log, these two functions and the counts have other names.
void InputLayerInterface::DisableLayerInput(std::string_view layerId)
{
    ChangeLayerCount(layerId, /*change=*/1, "DisableGameBoardLayerInput");
}
void InputLayerInterface::EnableLayerInput(std::string_view layerId)
{
    ChangeLayerCount(layerId, /*change=*/-1, "EnableGameBoardLayerInput");
}

void InputLayerInterface::ChangeLayerCount(std::string_view layerId, int change, std::string_view caller)
{
    const auto layer = LayerStates().find(layerId);
    if (layer == m_layerStates.end())
        return Debug::LogWarning(std::string(LogPrefix) + "There is no layer " + std::string(layerId));
    // An extra enable is not saved up: at 0, a change of -1 leaves 0, so the next disable gives 1
    // and takes effect.
    layer->second = AddWithoutGoingNegative(layer->second, change);
    if (m_debug)
        DebugLog::Log(std::string(LogPrefix) + std::string(caller) + " (m_gameBoardLayerCount[" + layer->first +
                      "] == " + std::to_string(layer->second) + ")");
}

void InputLayerInterface::DisableAllLayers() { ChangeAllLayerCounts(/*change=*/1, "DisableAllLayers:"); }
void InputLayerInterface::EnableAllLayers() { ChangeAllLayerCounts(/*change=*/-1, "EnableAllLayers:"); }

void InputLayerInterface::ChangeAllLayerCounts(int change, std::string_view caller)
{
    std::string text = std::string(LogPrefix) + std::string(caller);
    for (auto& [id, count] : LayerStates()) {
        count = AddWithoutGoingNegative(count, change);
        text += "\n" + std::string(LogPrefix) + "m_gameBoardLayerCount[ " + id + " ] == " + std::to_string(count);
    }
    if (m_debug) DebugLog::Log(text);
}

void InputLayerInterface::DisableCollider(BoxCollider& collider, bool debug)
{
    ChangeColliderCount(collider, /*change=*/1, debug, "DisableCollider");
}
void InputLayerInterface::EnableCollider(BoxCollider& collider, bool debug)
{
    ChangeColliderCount(collider, /*change=*/-1, debug, "EnableCollider");
}

void InputLayerInterface::ChangeColliderCount(BoxCollider& collider, int change, bool debug, std::string_view caller)
{
    // Drops entries whose reference has become null. This has to come before the search, because
    // erasing invalidates iterators into the vector.
    std::erase_if(m_disabledColliders, [](const auto& entry) { return !entry.first; });
    auto entry = std::ranges::find_if(m_disabledColliders, [&](const auto& other) { return other.first == &collider; });
    // Adding an entry can move the vector's storage, so the iterator is taken anew from the
    // result.
    if (entry == m_disabledColliders.end()) entry = m_disabledColliders.emplace(entry, &collider, 0);
    const int count = entry->second = AddWithoutGoingNegative(entry->second, change);
    // After two disables and one enable the count is 1, and the collider stays off.
    collider.SetEnabled(count == 0);
    if (debug || m_debug)
        DebugLog::Log(std::string(LogPrefix) + std::string(caller) + " (m_disabledColliders[" +
                          collider.GetObject().GetName() + "] == " + std::to_string(count) + ")",
                      &collider.GetObject());
}

void InputLayerInterface::OnUpdate()
{
    // This sets the cameras in each frame, so a camera that other code switched goes back to what
    // its layer's count says.
    for (const InputLayer& layer : m_inputLayers)
        if (layer.UICamera) layer.UICamera->SetEnabled(LayerStates()[layer.LayerID] == 0);
}
