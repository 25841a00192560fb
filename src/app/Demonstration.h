#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class ClickableItem;
class ParticleSystem;

// Lets the tiles of a word fall onto the lake, and a flame fly over them that lights each in turn. A touch of the
// button shows the flame again.
class Demonstration : public Component {
protected:
    void OnWake() override;
    void OnStart() override;

private:
    Sequence Show();
    Sequence Drop(SceneObject& tile, float delay);
    Sequence LightWord();
    void Light(SceneObject& tile, float delay);
    void Repeat();

    Ref<SceneObject> m_word;
    Ref<Transform> m_flame;
    Ref<ParticleSystem> m_sparks;
    Ref<ClickableItem> m_button;
    RunningSequence m_show;
    PUBLISH(Demonstration, Component, m_word, m_flame, m_sparks, m_button)
};
