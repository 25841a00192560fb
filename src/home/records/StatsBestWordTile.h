#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Operations.h"

#include <string_view>

class ClipPlayer;
class TextMesh;
class TilebackLoader;

// A letter of the player's best word.
class StatsBestWordTile : public Component {
public:
    // A score below 1 isn't shown.
    void Setup(int score, std::string_view letter);
    void PlayReveal();
    void EnableEpicDustEffect(); // called by the clip

private:
    Ref<TextMesh> m_letterTextMesh;
    Ref<TextMesh> m_scoreTextMesh;
    Ref<ClipPlayer> m_animation;
    Ref<TilebackLoader> m_tileBackLoader; // the tile's back, which is seen before the reveal
    Ref<SceneObject> m_epicDustEffect;
    PUBLISH(StatsBestWordTile, Component, m_letterTextMesh, m_scoreTextMesh, m_animation, m_tileBackLoader,
            m_epicDustEffect)
    OPERATIONS(Component, EnableEpicDustEffect)
};
