#include "bots/player/AIOpponentPlayer.h"

#include "matchscreen/tiles/ActiveLetterTile.h"

void AIOpponentPlayer::SetBoosterTargets(const std::vector<BoosterTargetObject>& targets)
{
    for (const BoosterTargetObject& target : targets)
        if (const auto* tile = std::get_if<Ref<ActiveLetterTile>>(&target))
            if (*tile && (*tile)->GetScore() > 0) m_boosterTargets.push_back(target);
}
