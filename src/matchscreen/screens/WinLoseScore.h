/*
 * Declares a component with a score text and a profile image for each of the two players; OnStart
 * dereferences all four references, so they must be set before it runs.
 */
#pragma once

#include "platform/objects/Component.h"

class ProfileImage;
class TextMesh;

// The final score, with both players beside it.
class WinLoseScore : public Component {
protected:
    void OnStart() override;

private:
    Ref<ProfileImage> m_playerProfileImage;
    Ref<ProfileImage> m_opponentProfileImage;
    Ref<TextMesh> m_playerScoreText;
    Ref<TextMesh> m_opponentScoreText;
    PUBLISH(WinLoseScore, Component, m_playerProfileImage, m_opponentProfileImage, m_playerScoreText,
            m_opponentScoreText)
};
