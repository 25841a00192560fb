#pragma once

#include "platform/objects/Component.h"

#include <string>

// The result as a word of tiles, which drop in one after the other and float. Every language has its own word.
class ResultWord : public Component {
protected:
    void OnStart() override;

private:
    Sequence DropIn(Ref<SceneObject> tile, float delay);

    std::string m_key;
    Ref<SceneObject> m_tile; // a template with a text
    float m_delay = 0;
    PUBLISH(ResultWord, Component, m_key, m_tile, m_delay)
};
