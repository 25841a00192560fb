#include "home/records/RankCell.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "profile/ProfileImage.h"
#include "services/settings/RankingConfig.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(RankCell)

void RankCell::Setup(const RankingLeagueConfig& league, bool isOwn)
{
    m_title->SetText(ToUpperCase(Text(league.leagueName)));
    m_ownLight->SetActive(isOwn);
    if (isOwn)
        m_profileImage->SetProfileImageLocalUser();
    else
        m_profileImage->SetDefaultImage();
    // `trophySpan` is the number of trophies from which on a player is in the league.
    m_profileImage->SetRankingFrame(std::max(1, league.trophySpan)); // at 0, the frame would lack a banner
    m_profileImage->SetTrophyText(std::to_string(league.trophySpan) + "+");
}
