#pragma once

#include "platform/objects/Component.h"

#include <string>

class ActiveLetterTile;
class BoardSquare;
class TextMesh;

// A letter that the tutorial asks for on a square. While this is the next one to lay, the matching tile in the hand is
// lifted, and a hint flies from there to the square again and again until the player drags the tile.
class GhostTile : public Component {
public:
    void Setup(std::string letter, BoardSquare& square);
    const std::string& GetLetter() const { return m_letter; }

    void SetHighlightEnabled(bool enabled);
    bool IsHighlightEnabled() const { return m_highlightEnabled; }
    // A tile with this letter in the hand, or else one on the board that isn't on a ghost's square. Null if there is
    // neither.
    ActiveLetterTile* GetMatchingTileInHand() const;

private:
    Sequence AnimateFromTile();
    bool IsTileDragged() const;
    void LiftTile(bool up);
    void FlyHint();
    void LightHint(bool flies);

    Ref<TextMesh> m_textMesh;
    Ref<TextMesh> m_highlightTextMesh; // lights up over the other
    Ref<Transform> m_dragHighlight;    // the flying hint

    std::string m_letter;
    Ref<BoardSquare> m_boardSquare;
    bool m_highlightEnabled = false;
    Ref<ActiveLetterTile> m_activeLetterTile; // the matching tile
    PUBLISH(GhostTile, Component, m_textMesh, m_highlightTextMesh, m_dragHighlight)
};
