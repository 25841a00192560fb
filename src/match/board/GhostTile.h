#pragma once

#include "platform/objects/Component.h"

#include <string>

class ActiveLetterTile;
class BoardSquare;
class TextMesh;

// A letter that the tutorial asks for on a square. While it is this one's turn, the tile in the hand that belongs here
// is lifted, and a hint flies from there again and again until the player drags it.
class GhostTile : public Component {
public:
    void Setup(std::string letter, BoardSquare& square);
    const std::string& GetLetter() const { return m_letter; }

    void SetHighlightEnabled(bool enabled);
    bool IsHighlightEnabled() const { return m_highlightEnabled; }
    // Else one that lies on the board where no ghost asked for it; null if there is none.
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
    Ref<ActiveLetterTile> m_activeLetterTile; // that belongs here
    PUBLISH(GhostTile, Component, m_textMesh, m_highlightTextMesh, m_dragHighlight)
};
