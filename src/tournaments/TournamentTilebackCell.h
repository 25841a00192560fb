#pragma once

#include "platform/objects/Component.h"
#include "services/tournaments/TournamentConfig.h"

#include <string>
#include <utility>
#include <vector>

class LayoutController;
class TilebackLoader;

// The tile backs that a tournament gives, and the wins that bring them.
class TournamentTilebackCell : public Component {
public:
    // By win, those of the whole tournament first.
    static std::vector<std::pair<int32_t, std::string>> FindTileBacks(const Tournament& tournament);

    void SetupCell(const Tournament& tournament);

private:
    Ref<TilebackLoader> m_tileBackLoader; // the one in front
    Ref<SceneObject> m_entry;             // a template
    Ref<LayoutController> m_fixedLayout;
    Ref<SceneObject> m_tileTransform;
    PUBLISH(TournamentTilebackCell, Component, m_tileBackLoader, m_entry, m_fixedLayout, m_tileTransform)
};
