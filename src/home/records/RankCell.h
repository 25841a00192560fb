#pragma once

#include "platform/objects/Component.h"

class ProfileImage;
class TextMesh;
struct RankingLeagueConfig;

// A league, with the portrait frame that its players have. The player's own league is lit up and shows their picture.
class RankCell : public Component {
public:
    void Setup(const RankingLeagueConfig& league, bool isOwn);

private:
    Ref<ProfileImage> m_profileImage;
    Ref<TextMesh> m_title;
    Ref<SceneObject> m_ownLight;
    PUBLISH(RankCell, Component, m_profileImage, m_title, m_ownLight)
};
