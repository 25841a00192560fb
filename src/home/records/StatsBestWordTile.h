#pragma once

#include "platform/objects/Component.h"

#include <string_view>

class ClipPlayer;
class TextMesh;
class TilebackLoader;

// A letter of the player's best word.
class StatsBestWordTile : public Component {
public:
    // Without a score below 1.
    void Setup(int score, std::string_view letter);
    void PlayReveal();

private:
    Ref<TextMesh> m_letterTextMesh;
    Ref<TextMesh> m_scoreTextMesh;
    Ref<ClipPlayer> m_animation;
    Ref<TilebackLoader> m_tileBackLoader; // seen while it turns
    PUBLISH(StatsBestWordTile, Component, m_letterTextMesh, m_scoreTextMesh, m_animation, m_tileBackLoader)
};
