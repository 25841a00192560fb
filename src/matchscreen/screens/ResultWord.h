#pragma once

#include "platform/objects/Component.h"

#include <string>

// Shows the result of a match as a word of tiles, which drop in one after the other and then float.
class ResultWord : public Component {
protected:
    void OnStart() override;

private:
    Sequence DropIn(Ref<SceneObject> tile, float delay);

    std::string m_key;       // of the word's text
    Ref<SceneObject> m_tile; // a template that has a `TextMesh` for the letter
    float m_delay = 0;       // before the first tile
    PUBLISH(ResultWord, Component, m_key, m_tile, m_delay)
};
