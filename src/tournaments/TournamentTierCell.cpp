/*
 * Fills the cell of one tier and turns a click on its button into one of two events. `SetupCell`
 * stores the tier and the fee as shown, then draws the name, fee, prizes and, for the tier of the
 * player's run, the run itself. `Enter` works out the fee again and compares it with the stored
 * one, so that the player never enters at another fee than the button's. `SetupCell` must have run
 * before the first click, since the handlers use the tournament and tier.
 */
#include "tournaments/TournamentTierCell.h"

#include "menus/ProductLook.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "tournaments/ColorCode.h"
#include "tournaments/TournamentPrizeRuleList.h"
#include "ui/layout/FixedLayout.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>

REGISTER_COMPONENT(TournamentTierCell)

void TournamentTierCell::OnStart()
{
    m_enterButton->OnClick.Add(this, &TournamentTierCell::Enter);
    if (m_infoButton)
        m_infoButton->OnClick.Add(this, [this] { TournamentPrizeRuleList::Open(*m_tournament, *m_tier); });
}

void TournamentTierCell::SetupCell(std::shared_ptr<const Tournament> tournament, const TournamentTier& tier)
{
    m_tournament = std::move(tournament);
    // Stays valid because `m_tournament` shares ownership of the tournament that holds the tier,
    // so the tier must come from that very object.
    m_tier = &tier;
    m_shownFee = GetFee();
    const bool isActive = TournamentHelper::IsTournamentTierActive(tier);
    const bool hasRun = TournamentHelper::GetActiveTournamentTier() != nullptr;
    ShowName();
    ShowFee(/*isLocked=*/hasRun && !isActive);
    ShowPrizes();
    // A run in this tier can be continued even after entry has closed; a run in another tier
    // blocks this one.
    m_buttonState->SetInteractable(isActive || (m_tournament->IsTournamentOpenForEntry() && !hasRun));
    if (!m_dontChangeColors) SetTournamentColor(m_spritesToColorCode, m_tournament->backgroundColor);
    // Comes last, as it replaces the title and price that `ShowFee` has set up.
    if (isActive) ShowRun();
}

void TournamentTierCell::Enter()
{
    if (!m_buttonState->IsInteractable()) return;
    const std::optional<int64_t> fee = GetFee(); // empty if the player's run is in this tier
    // If the button showed 500 and the fee is now empty, a run in this tier has begun meanwhile
    // and can be continued. If it showed a run and the fee is now 500, the two differ and the cell
    // is outdated.
    if (fee && (fee != m_shownFee || !m_tournament->IsTournamentOpenForEntry())) return OnOutdated();
    OnTournamentTierEnter(*m_tier);
}

std::optional<int64_t> TournamentTierCell::GetFee() const
{
    if (TournamentHelper::IsTournamentTierActive(*m_tier)) return std::nullopt;
    if (TournamentHelper::IsEntryFree(*m_tier)) return 0;
    const auto fee = CommerceMethods::GetProductWithName(m_tier->entryFeeProduct);
    // 0 also stands for a price that isn't known. If the price arrives later, `Enter` finds that
    // it differs from `m_shownFee`.
    return fee && !fee->prices.empty() ? fee->prices.front().amount : 0;
}

// If the tournament has only one tier, that tier is named after the number of wins that end a run.
void TournamentTierCell::ShowName()
{
    const bool isOnly = m_tournament->tournamentTiers.size() == 1;
    if (m_name)
        m_name->SetText(ToUpperCase(isOnly ? Text("tournament.tier.wins", std::to_string(m_tournament->maxWins))
                                           : Text("tournament.tier." + m_tier->id)));
    // For a tier with the id `gold`, this looks for the sprite `tier_gold`; without one, the
    // template's picture stays.
    const std::string lantern = "tier_" + m_tier->id;
    if (m_lantern && Sprite::Exists(lantern)) m_lantern->SetSprite(lantern);
}

void TournamentTierCell::ShowFee(bool isLocked)
{
    if (TournamentHelper::IsEntryFree(*m_tier)) return SetButtonAsFreeEntry(isLocked);
    // Without a product or price, the labels keep what the template has.
    const auto fee = CommerceMethods::GetProductWithName(m_tier->entryFeeProduct);
    // `SetButtonEntryFree` shows the fee, despite its name.
    if (fee && !fee->prices.empty()) SetButtonEntryFree(fee->prices.front().amount, fee->prices.front().currency);
}

void TournamentTierCell::SetButtonAsFreeEntry(bool isLocked)
{
    TextMesh& title = isLocked ? *m_disabledCenterTitle : *m_centeredTitle;
    title.SetText(ToUpperCase(Text("tournament.active_cell.enter_free.title")));
    title.GetObject().SetActive(true);
    (isLocked ? m_disabledPrice : m_priceLabel)->SetActive(false);
}

void TournamentTierCell::SetButtonEntryFree(int64_t amount, int32_t currency)
{
    // Fills the labels of both the enabled and the disabled button, so it needn't know whether the
    // tier is locked.
    for (TextMesh* text : {m_entryFeeText.Get(), m_entryFeeTextDisabled.Get()})
        text->SetText(std::to_string(amount));
    for (const Ref<SceneObject>& price : {m_disabledPrice, m_priceLabel})
        price->SetActive(true);
    for (TextMesh* title : {m_disabledCenterTitle.Get(), m_centeredTitle.Get()})
        title->GetObject().SetActive(false);
    const std::string_view icon = ProductLook::CurrencyIcon(currency);
    if (icon.empty()) return;
    for (Sprite* sprite : {m_currencySprite.Get(), m_currencySpriteDisabled.Get()})
        sprite->SetSprite(icon);
}

// Only adds entries, so a second `SetupCell` on the same cell would show the prizes twice.
void TournamentTierCell::ShowPrizes()
{
    for (const TournamentReward& reward :
         TournamentHelper::GetTopPrizeIncludeOneTimes(*m_tournament, *m_tier, /*excludeTileBacks=*/true)) {
        // `excludeTileBacks` has no effect.
        if (reward.m_rewardType == RewardType::TileBack) continue;
        SceneObject& entry = SceneObject::Instantiate(*m_prizeEntry, m_prizeEntryParent.Get());
        Sprite& sprite = *entry.GetComponentInChildren<Sprite>(IncludeInactive);
        sprite.SetSprite(TournamentHelper::GetSpriteNameFromRewardType(reward.m_rewardType));
        entry.GetComponentInChildren<TextMesh>(IncludeInactive)->SetText(std::to_string(reward.m_totalAmount));
        const auto scale = std::ranges::find(m_specialScales, reward.m_rewardType, &ScaleHelper::m_rewardType);
        if (scale != m_specialScales.end()) sprite.GetTransform().SetLocalScale({scale->m_scale, scale->m_scale, 1});
    }
    m_fixedLayout->RepositionChildren();
}

// Relies on the template for the tier of the player's run, as the others lack these fields. With
// `maxLosses` 3 and one loss, three marks are made, and only the first is shown as lost, since 0 <
// 1.
void TournamentTierCell::ShowRun()
{
    constexpr float HeightWithRun = 250;

    const TWUserState& run = UserMethods::PlayerState();
    m_currentWin->SetText(std::to_string(run.TournamentWins));
    if (m_winsWord) m_winsWord->SetText(TournamentHelper::GetWordForWins(run.TournamentWins));
    // The first child of each copy marks a match as lost.
    for (int32_t loss = 0; loss < m_tournament->maxLosses; ++loss)
        SceneObject::Instantiate(*m_lossMark, &m_lossLayout->GetObject())
            .GetChild(0)
            .SetActive(loss < run.TournamentLosses);
    // One column for each mark keeps them in a single row.
    m_lossLayout->SetNumberOfColumns(m_tournament->maxLosses);
    m_height = HeightWithRun;
    m_centeredTitle->SetText(ToUpperCase(Text("tournament.active_cell.continue_playing")));
    m_centeredTitle->GetObject().SetActive(true);
    m_priceLabel->SetActive(false);
}
