/*
 * Fills and sizes the tooltip once at start, so later changes to the opponent's name or trophies
 * don't appear. A press opens it and notes the time; the release compares that time with `TapTime`
 * and schedules the hiding in `m_hiding`. Both steps stop a countdown that still runs, so that an
 * old one can't close the tooltip early.
 */
#include "matchscreen/widgets/OpponentToolTip.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/player/UserMethods.h"
#include "services/settings/RankingConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <algorithm>
#include <string>

REGISTER_COMPONENT(OpponentToolTip)

using SceneObjectExtensions::CustomActivate;
using SceneObjectExtensions::IsActivated;

namespace {

constexpr double TapTime = 0.5; // seconds; after a longer press the tooltip closes at once

} // namespace

void OpponentToolTip::OnStart()
{
    m_uiItem->OnDown.Add(this, &OpponentToolTip::ShowOpponentToolTip);
    // While the tooltip of an earlier tap is open, `OnDown` has no effect. If that tooltip closes before the finger is
    // lifted, the click opens it again.
    m_uiItem->OnClick.Add(this, &OpponentToolTip::ShowOpponentToolTip);
    m_uiItem->OnRelease.Add(this, &OpponentToolTip::StartCountDown);
    m_tooltip->SetActive(false);
    FillTexts();
    // Must follow `FillTexts`, since the width is measured from the name.
    FitBackground();
}

// Despite its name, `m_level` shows the trophies.
void OpponentToolTip::FillTexts()
{
    const GameFlow& match = *GameFlow::Instance();
    const std::shared_ptr<TarnwickUser>& opponent = match.GetOpponentPlayer().GetUser();
    m_username->SetText(opponent ? opponent->GetUsernameTruncated() : "");
    if (RankingConfigMethods::RankingHidden()) {
        m_level->GetObject().SetActive(false);
        m_icon->GetObject().SetActive(false);
    } else {
        const int32_t trophies = opponent ? opponent->GetPublicReadWriteUserState().trophies : 0;
        // An opponent without trophies is shown with as many as the player has.
        m_level->SetText(std::to_string(trophies != 0 ? trophies : UserMethods::PublicPlayerState().trophies));
    }
    // Only a match against a bot outside production gets past this line and shows the name of the
    // bot's behaviour.
    if (KestrinHost::IsProduction() || !match.IsGameAgainstAI()) return;
    m_debugBotBehaviourName->GetObject().SetActive(true);
    m_debugBotBehaviourName->SetText(
        ToUpperCase("debug: " + AIBehaviourManager::Instance()->GetSelectedAIBehaviour().GetName()));
    m_debugBotBehaviourName->GetTransform().SetLocalScale({0.5f, 0.5f, 1});
}

void OpponentToolTip::FitBackground()
{
    // With the defaults, a name 350 wide gives a background of 370, while a name 200 wide would
    // need 220 and gets the minimum of 300.
    const float width = std::max(m_minSizeBg, m_username->GetEstimatedBounds().Width() + 2 * m_padding);
    m_background->SetDimensions({width, m_background->GetDimensions().y});
    const auto moveTo = [](TextMesh& text, float x) {
        const Vector3 position = text.GetTransform().GetLocalPosition();
        text.GetTransform().SetLocalPosition({x, position.y, position.z});
    };
    // For a width of 370, the name moves to x = -185 and the trophies to x = -155.
    moveTo(*m_username, -width / 2);
    moveTo(*m_level, -width / 2 + m_paddingTrophy);
}

void OpponentToolTip::ShowOpponentToolTip()
{
    // Leaves `m_timePressed` untouched, so a release after a second press is still measured from
    // the moment the tooltip opened.
    if (IsActivated(*m_tooltip)) return;
    m_hiding.Stop();
    CustomActivate(*m_tooltip, true);
    m_timePressed = Time::Now();
}

void OpponentToolTip::StartCountDown()
{
    m_hiding.Stop();
    const bool wasTap = Time::Now() - m_timePressed < TapTime;
    // A release 0.2 seconds after the opening leaves the tooltip up for `m_delayHide`; one after
    // 0.8 seconds hides it without a delay.
    m_hiding = CallLater(wasTap ? m_delayHide : 0, [this] { HideToolTip(); });
}

void OpponentToolTip::HideToolTip()
{
    if (IsActivated(*m_tooltip)) CustomActivate(*m_tooltip, false);
}
