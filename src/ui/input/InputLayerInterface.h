#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Singleton.h"

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class BoxCollider;
class InputCamera;

// Disables touches for whole layers and for single colliders. Calls are counted: what was disabled twice must be
// enabled twice. Layers change with the next frame, colliders at once.
class InputLayerInterface : public Singleton<InputLayerInterface> {
public:
    struct InputLayer {
        std::string LayerID;
        Ref<InputCamera> UICamera;
        FIELDS(InputLayer, LayerID, UICamera)
    };

    // How often each layer is disabled; 0 if the layer gets touches.
    std::map<std::string, int, std::less<>>& LayerStates();
    std::vector<std::string> GetLayerIDs() const;
    const InputLayer* LayerForID(std::string_view id) const;

    void DisableLayerInput(std::string_view layerId);
    void EnableLayerInput(std::string_view layerId);
    void DisableAllLayers();
    void EnableAllLayers();
    // With `debug`, the new count is logged.
    void DisableCollider(BoxCollider& collider, bool debug = false);
    void EnableCollider(BoxCollider& collider, bool debug = false);

protected:
    void OnUpdate() override;

private:
    void ChangeLayerCount(std::string_view layerId, int change, std::string_view caller);
    void ChangeAllLayerCounts(int change, std::string_view caller);
    void ChangeColliderCount(BoxCollider& collider, int change, bool debug, std::string_view caller);

    bool m_debug = false; // logs all counts
    std::vector<InputLayer> m_inputLayers;
    std::map<std::string, int, std::less<>> m_layerStates;
    std::vector<std::pair<Ref<BoxCollider>, int>> m_disabledColliders; // with how often each is disabled
    PUBLISH(InputLayerInterface, Singleton<InputLayerInterface>, m_debug, m_inputLayers)
};
