/*
 * Prepares and animates the coin row of the result screen. `SetUpReward` chooses between the coins
 * won and the time until the limit ends, and `OnActivation` then follows that choice through
 * `m_isCapReached`: it lets the text grow or starts the countdown.
 */
#include "matchscreen/rewards/RewardCoin.h"

#include "match/state/EndState.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/CommonHelper.h"
#include "ui/texts/Text.h"

#include <algorithm>
#include <cstdio>

REGISTER_COMPONENT(RewardCoin)

namespace {

constexpr int64_t Minute = 60'000; // milliseconds

} // namespace

bool RewardCoin::SetUpReward(const EndStateForPlayer& state, const TarnwickUser&)
{
    m_coinRewardText->GetTransform().SetLocalScale(0); // grows in `OnActivation`
    if (state.m_status != PlayerEndGameStatusProto::Won && state.m_status != PlayerEndGameStatusProto::Draw)
        return false;
    // No coins after a win or a draw means that the limit is reached, provided there is a reset
    // time.
    m_isCapReached = state.m_gainedCoins < 1;
    // Without a reset time, the match just brings no coins, as in a tournament.
    if (m_isCapReached && state.resetTimeInUtc == 0) return false;
    m_active->SetActive(!m_isCapReached);
    m_capReached->SetActive(m_isCapReached);
    if (m_isCapReached) {
        m_resetTimeInUtc = state.resetTimeInUtc;
        ShowTimeLeft();
    } else {
        m_coinRewardText->SetText(ToUpperCase(Text("ui.store.coin.format", "+" + std::to_string(state.m_gainedCoins))));
        // Each call passes on the coins again, so the row must be set up only once a match.
        CommerceMethods::LocalPredictCoinChange(state.m_gainedCoins); // the backend confirms the coins later
    }
    return true;
}

void RewardCoin::OnActivation()
{
    if (m_isCapReached) {
        StartSequence(CountDown());
        return;
    }
    m_coinParticles->Play();
    m_coinRewardText->GetTransform().SetLocalScale(0);
    ScaleTo(m_coinRewardText->GetTransform(), m_textScale, 2, Ease::OutElastic);
}

// Updates the time each minute, until it is "00h 00min".
Sequence RewardCoin::CountDown()
{
    // Waits first, as `SetUpReward` has already shown the time. The loop ends once less than a
    // minute is left.
    do
        co_await Seconds(60);
    while (ShowTimeLeft() >= Minute);
}

int64_t RewardCoin::ShowTimeLeft()
{
    // A reset time that has passed gives 0 instead of a negative time.
    const int64_t left = std::max<int64_t>(0, m_resetTimeInUtc - CommonHelper::GetCurrentServerTime());
    // Part of a minute is dropped: 7,530,000 ms are 125 minutes, shown as "02h 05min".
    const auto minutes = static_cast<int>(left / Minute);
    char time[32];
    std::snprintf(time, sizeof(time), "%02dh %02dmin", minutes / 60, minutes % 60);
    m_timer->SetText(Text("ui.coin_reward_cap.description", time));
    return left;
}
