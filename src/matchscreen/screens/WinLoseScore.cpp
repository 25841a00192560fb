/*
 * Fills in the final score once, at start: one lambda puts each player's points and profile
 * picture into that player's pair of widgets. GameFlow must already exist by then, since its
 * instance is dereferenced straight away.
 */
#include "matchscreen/screens/WinLoseScore.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "platform/drawing/TextMesh.h"
#include "profile/ProfileImage.h"

REGISTER_COMPONENT(WinLoseScore)

void WinLoseScore::OnStart()
{
    const GameFlow& match = *GameFlow::Instance();
    const auto show = [](const GamePlayer& player, TextMesh& score, ProfileImage& image) {
        score.SetText(std::to_string(player.GetScore()));
        image.SetProfileImage(player.GetUser());
    };
    show(match.GetLocalPlayer(), *m_playerScoreText, *m_playerProfileImage);
    show(match.GetOpponentPlayer(), *m_opponentScoreText, *m_opponentProfileImage);
}
