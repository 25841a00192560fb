#pragma once

#include "platform/objects/Component.h"

#include <string>
#include <string_view>

class TextMesh;

// Writes onto a tile outside the match what its letter is worth in the player's language.
class LetterPoints : public Component {
public:
    // The points of a letter in the player's language, or else in English; empty if neither has such a tile.
    static std::string Of(std::string_view letter);

protected:
    void OnStart() override;

private:
    void ShowPoints();

    Ref<TextMesh> m_letter;
    Ref<TextMesh> m_points;
    PUBLISH(LetterPoints, Component, m_letter, m_points)
};
