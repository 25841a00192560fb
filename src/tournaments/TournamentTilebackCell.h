#pragma once

#include "platform/objects/Component.h"
#include "services/tournaments/TournamentConfig.h"

#include <string>
#include <utility>
#include <vector>

class LayoutController;
class TilebackLoader;

// Shows the tile backs that can be won in a tournament, and how many wins each needs.
class TournamentTilebackCell : public Component {
public:
    // Returns the number of wins that each tile back needs, and its name. Those that don't depend on the player's tier
    // come first.
    static std::vector<std::pair<int32_t, std::string>> FindTileBacks(const Tournament& tournament);

    void SetupCell(const Tournament& tournament);

private:
    Ref<TilebackLoader> m_tileBackLoader; // shows the first tile back, to the left of the entries
    Ref<SceneObject> m_entry;             // template of a tile back and its wins
    Ref<LayoutController> m_fixedLayout;
    Ref<SceneObject> m_tileTransform; // the parent of the entries
    PUBLISH(TournamentTilebackCell, Component, m_tileBackLoader, m_entry, m_fixedLayout, m_tileTransform)
};
