#pragma once

#include "platform/objects/Singleton.h"

class SlicedSprite;

// The light around the board while a booster card is held over it.
class BoardHighlight : public Singleton<BoardHighlight> {
public:
    void SetHighlight(bool on);
    Vector2 GetHighLightDimensions() const; // about the size of the board

private:
    Ref<SceneObject> m_highlight;
    Ref<SlicedSprite> m_sprite;
    bool m_highlightVisible = false;
    PUBLISH(BoardHighlight, Singleton<BoardHighlight>, m_highlight, m_sprite)
};
