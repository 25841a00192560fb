/*
 * Fills the bubble with a chest's unclaimed rewards, places it within the page and opens or closes
 * it. `ShowOneTimeReward` first hides every prize group, since the methods that fill them only
 * switch groups on. `m_claimMode` then decides how the bubble goes away: with the button, a click
 * raises `OnCollectClicked` and the subscriber has to hide it; without, `OnUpdate` hides it at a
 * touch. `m_isAnimating` makes `OnUpdate` ignore touches while the bubble opens or closes.
 */
#include "tournaments/TournamentOneTimeTooltip.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "profile/TilebackLoader.h"
#include "services/tournaments/TournamentHelper.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(TournamentOneTimeTooltip)

using SceneObjectExtensions::CustomActivate;

void TournamentOneTimeTooltip::OnStart()
{
    m_collect->OnClick.Add(this, [this] {
        if (m_claimMode) OnCollectClicked(); // an event: `TournamentActiveView` claims the reward
    });
}

void TournamentOneTimeTooltip::ShowOneTimeReward(const TournamentRewards& oneTimes, Vector3 position, bool animate,
                                                 bool claimOneTime)
{
    PointAt(position.x);
    for (const Ref<SceneObject>& group : {m_onePrizeCurrency, m_onePrizeTileBack, m_onePrizeCard, m_multiplePrizes})
        group->SetActive(false);
    // Needs its own reset, because the group for several prizes can be shown without a tile back.
    m_multipleTile->GetObject().SetActive(false);
    // Claimed rewards don't count for the layout: of two rewards with one claimed, the other is
    // shown as a single prize.
    const auto unclaimed = std::ranges::count(oneTimes, false, &TournamentReward::m_claimed);
    for (const TournamentReward& reward : oneTimes)
        if (!reward.m_claimed) CreatePrizeEntry(reward, /*isOneOfMany=*/unclaimed > 1);

    constexpr float HeightWithButton = 196, HeightWithoutButton = 102;
    // Without the button, the prizes move to y = 102 - 196 = -94.
    m_plate->SetDimensions({m_plate->GetDimensions().x, claimOneTime ? HeightWithButton : HeightWithoutButton});
    // Without the button, the prizes stand lower by the height that the plate loses.
    m_prizes->SetLocalPosition({0, claimOneTime ? 0 : HeightWithoutButton - HeightWithButton, 0});
    GetObject().SetActive(true);
    m_collectButton->GetObject().SetActive(claimOneTime);
    m_collectButton->SetInteractable(claimOneTime);
    m_claimMode = claimOneTime;
    visible = true;
    // Set before the activation, whose callback clears it. Until then, the touch that opened the
    // bubble can't close it.
    m_isAnimating = animate;
    if (animate) CustomActivate(GetObject(), true, /*delay=*/{}, [this] { m_isAnimating = false; });
}

// Centres the bubble above the chest, as far as the page has room for that, and points its tip at the chest.
void TournamentOneTimeTooltip::PointAt(float chestX)
{
    const float halfPage = std::nearbyint(Camera::Main()->GetExtents().Width()) / 2;
    // How far the bubble's centre may move from the page's. It is at least 0, as `std::clamp`
    // needs a lower bound that isn't above the upper one; a bubble wider than the page is centred.
    const float room = std::max(0.0f, halfPage - m_background->GetDimensions().x / 2);
    const float pageCentre = -GetObject().GetParent()->GetTransform().GetLocalPosition().x;
    const Vector3 position = GetTransform().GetLocalPosition(), tip = m_tip->GetLocalPosition();
    // With half a page of 400, a bubble 300 wide and the page's centre at 0, `room` is 250. A
    // chest at 320 puts the bubble at 250 and its tip at 70.
    const float bubbleX = std::clamp(chestX, pageCentre - room, pageCentre + room);
    GetTransform().SetLocalPosition({bubbleX, position.y, position.z});
    m_tip->SetLocalPosition({chestX - bubbleX, tip.y, tip.z});
}

void TournamentOneTimeTooltip::CreatePrizeEntry(const TournamentReward& reward, bool isOneOfMany)
{
    const RewardType type = reward.m_rewardType;
    if (type == RewardType::TileBack) return ShowTileBack(reward, isOneOfMany);

    const int32_t amount = TournamentHelper::GetAmountOfReward(reward);
    const bool isCard = type == RewardType::PremiumCard || type == RewardType::CommonCard;
    std::string text = std::to_string(amount);
    if (isCard) text += " " + Text(amount == 1 ? "tournament.card.name.singular" : "tournament.card.name.plural");
    // Being one of several comes before the kind: a card among other prizes goes to the shared
    // group, not to the card's own. The text and the group below are chosen in the same order.
    Sprite& picture = isOneOfMany ? *m_multipleSprite : isCard ? *m_oneCardSprite : *m_oneCurrencySprite;
    // Money that is alone in the chest is shown as a pile, all else as a single piece.
    picture.SetSprite(isOneOfMany || isCard ? TournamentHelper::GetSpriteNameFromRewardType(type)
                                            : TournamentHelper::GetStackSpriteNameFromRewardType(type));
    (isOneOfMany ? m_multipleDescription : isCard ? m_oneCardDescription : m_oneCurrencyAmount)->SetText(text);
    (isOneOfMany ? m_multiplePrizes : isCard ? m_onePrizeCard : m_onePrizeCurrency)->SetActive(true);
}

void TournamentOneTimeTooltip::ShowTileBack(const TournamentReward& reward, bool isOneOfMany)
{
    (isOneOfMany ? m_multiplePrizes : m_onePrizeTileBack)->SetActive(true);
    TilebackLoader& tile = isOneOfMany ? *m_multipleTile : *m_oneTileLoader;
    // `ShowOneTimeReward` has switched the shared loader off, so it must be switched on again
    // here.
    tile.GetObject().SetActive(true);
    tile.LoadTileBack(reward.m_product);
    if (isOneOfMany) m_multipleTileDescription->SetText(Text("tournament.tile.name"));
}

void TournamentOneTimeTooltip::Hide(bool animate)
{
    if (!animate) return GetObject().SetActive(false); // `OnDisable` resets `visible`
    if (!GetObject().IsActive()) return;
    m_isAnimating = true;
    // `visible` stays true until the closing animation ends, so `IsVisible` still reports a bubble
    // that is about to vanish.
    CustomActivate(GetObject(), false, /*delay=*/{}, [this] { visible = m_isAnimating = false; });
}

// Without the button to collect the reward, the bubble closes at the next touch.
void TournamentOneTimeTooltip::OnUpdate()
{
    // A touch can be held for many frames. `Hide` sets `m_isAnimating`, which keeps the later ones
    // from starting the closing again.
    if (!m_claimMode && visible && !m_isAnimating && Touch::IsHeld()) Hide(/*animate=*/true);
}
