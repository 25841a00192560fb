#include "bots/player/AIOpponentPlayer.h"

#include "bots/behaviour/AIBehaviourManager.h"
#include "matchscreen/tiles/ActiveLetterTile.h"
#include "platform/log/Debug.h"
#include "realtime/RtpHost.h"
#include "realtime/RtpLifeCycleHandler.h"
#include "services/TarnwickUser.h"
#include "services/UserMethods.h"

void AIOpponentPlayer::SetUpPlayer()
{
    const auto* host = OstrelRTP::RtpHost::Instance();
    const auto lifeCycle = host ? host->GetActiveLifeCycleHandler() : nullptr;
    if (IsLocalPlayer())
        m_user = UserMethods::Player();
    else if (lifeCycle)
        m_user = std::dynamic_pointer_cast<TarnwickUser>(lifeCycle->GetOpponent());
    else
        m_user = AIBehaviourManager::Instance()->GetSelectedAIBehaviour().GetAITarnwickUser();
}

void AIOpponentPlayer::OnWordLockedIn() { Debug::Log("opponent execute submission"); }

void AIOpponentPlayer::SetBoosterTargets(const std::vector<BoosterTargetObject>& targets)
{
    for (const BoosterTargetObject& target : targets)
        if (const auto* tile = std::get_if<Ref<ActiveLetterTile>>(&target))
            if (*tile && (*tile)->GetScore() > 0) m_boosterTargets.push_back(target);
}
