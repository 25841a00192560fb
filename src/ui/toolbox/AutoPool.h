#pragma once

#include "platform/objects/Component.h"
#include "ui/pools/LoadableSystem.h"

// Fills the pool of a template while the game starts, a few copies a frame.
//
//     {"type": "AutoPool", "m_templateToPool": "template:card_row", "m_numberToPool": 40}
class AutoPool : public Component, public LoadableSystem {
public:
    bool IsLoaded() const override { return m_loaded; }
    void StartLoad() override { StartSequence(DoTemplates()); }
    std::vector<const LoadableSystem*> GetDependencies() const override { return {}; }

protected:
    void OnWake() override;

private:
    Sequence DoTemplates();

    Ref<SceneObject> m_templateToPool;
    int m_numberToPool = 0;
    int m_ratePerFrame = 8;
    bool m_loaded = false;
    PUBLISH(AutoPool, Component, m_templateToPool, m_numberToPool, m_ratePerFrame)
};
