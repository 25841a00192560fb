#pragma once

#include "platform/objects/Component.h"

#include <string>
#include <string_view>

class TextMesh;

// Writes onto a tile outside the match what its letter is worth in the player's language.
class LetterPoints : public Component {
public:
    // In English where the language has no such tile; empty for what is no letter.
    static std::string Of(std::string_view letter);

protected:
    void OnStart() override;

private:
    void Write();

    Ref<TextMesh> m_letter;
    Ref<TextMesh> m_points;
    PUBLISH(LetterPoints, Component, m_letter, m_points)
};
