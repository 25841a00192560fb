#pragma once

#include "platform/objects/Component.h"

#include <array>
#include <string>

class ActiveLetterTile;
class BoardSquare;
class Renderer;
class TextMesh;

// A letter that the tutorial asks for on a square. While the ghost tile is highlighted, because its letter is the next
// to lay, a matching tile in the hand is lifted. A hint flies from this tile to the square, again and again until the
// player drags the tile.
class GhostTile : public Component {
public:
    void Setup(std::string letter, BoardSquare& square);
    const std::string& GetLetter() const { return m_letter; }

    void SetHighlightEnabled(bool enabled);
    bool IsHighlightEnabled() const { return m_highlightEnabled; }
    // Returns a tile with this letter from the hand, or else one that the player has laid in this turn, on a square
    // without a ghost tile. Null if there is neither.
    ActiveLetterTile* GetMatchingTileInHand() const;

private:
    // Shows the hint again and again while the ghost tile is highlighted.
    Sequence AnimateFromTile();
    bool IsTileDragged() const;
    void SetTileLifted(bool isLifted);
    void FlyHint();
    // Lets the hint light up, and fade while it flies.
    void FlashHint();
    void HideHint();
    std::array<Renderer*, 2> GetHintRenderers() const;

    Ref<TextMesh> m_textMesh;
    Ref<TextMesh> m_highlightTextMesh; // lies over `m_textMesh` and lights up with each hint
    Ref<Transform> m_dragHighlight;    // the flying hint

    std::string m_letter;
    Ref<BoardSquare> m_boardSquare;
    bool m_highlightEnabled = false;
    Ref<ActiveLetterTile> m_activeLetterTile; // the matching tile, from which the hint flies
    PUBLISH(GhostTile, Component, m_textMesh, m_highlightTextMesh, m_dragHighlight)
};
