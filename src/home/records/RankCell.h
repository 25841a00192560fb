#pragma once

#include "platform/objects/Component.h"

class ProfileImage;
class TextMesh;
struct RankingLeagueConfig;

// A league, with the lantern that it brings. The player's own is lit and shows their picture.
class RankCell : public Component {
public:
    void Setup(const RankingLeagueConfig& league, bool isOwn);

private:
    Ref<ProfileImage> m_profileImage;
    Ref<TextMesh> m_title;
    Ref<SceneObject> m_ownLight;
    PUBLISH(RankCell, Component, m_profileImage, m_title, m_ownLight)
};
