#pragma once

#include "platform/objects/Component.h"

#include <string>

class BoardSquare;

// A letter that the tutorial asks for on a square.
class GhostTile : public Component {
public:
    void Setup(std::string letter, BoardSquare& square)
    {
        m_letter = std::move(letter);
        m_boardSquare = square;
    }
    const std::string& GetLetter() const { return m_letter; }

    // Points out the hand tile that belongs here.
    void SetHighlightEnabled(bool enabled) { m_highlightEnabled = enabled; }
    bool IsHighlightEnabled() const { return m_highlightEnabled; }

private:
    std::string m_letter;
    Ref<BoardSquare> m_boardSquare;
    bool m_highlightEnabled = false;
    PUBLISH(GhostTile, Component)
};
