/*
 * Fills one row of the prize list for a given number of wins, and explains its one-time rewards in
 * a tooltip. `SetUpCell` shows the regular prizes, and where the level also has one-time rewards,
 * `ShowOneTimes` fills a second group and the normal background gets narrower. Each group gets its
 * layout pass after its entries have been shown. The stored number of wins is what `ShowInfo`
 * later puts into the tooltip.
 */
#include "tournaments/TournamentPrizeLadderCell.h"

#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "services/tournaments/TournamentHelper.h"
#include "ui/layout/LayoutController.h"
#include "ui/tooltips/ToolTip.h"

REGISTER_COMPONENT(TournamentPrizeLadderCell)

void TournamentPrizeLadderCell::OnStart()
{
    if (m_infoUiItem) m_infoUiItem->OnClick.Add(this, &TournamentPrizeLadderCell::ShowInfo);
}

void TournamentPrizeLadderCell::SetUpCell(int32_t win, const Tournament& tournament, const TournamentTier& tier)
{
    constexpr float FullWidth = 660, WidthBesideOneTimes = 390;

    m_win = win;
    m_winText->SetText(std::to_string(win));
    // A level without rewards is passed on as an empty list, so the call and the layout pass after
    // it run for each level alike.
    m_prizeCells.Show(TournamentHelper::GetRewardsForTier(tier, win).value_or(TournamentRewards()), *m_prizeEntry,
                      *m_prizeEntryParent);
    m_fixedLayout->RepositionChildren();

    const auto oneTimes = TournamentHelper::GetOneTimeRewardsForWinLevel(tournament, tier, win);
    if (m_oneTimes) m_oneTimes->SetActive(oneTimes.has_value());
    if (oneTimes) ShowOneTimes(*oneTimes);
    // Sets the width on each call, 390 with one-time rewards and 660 without, so a reused row
    // doesn't keep the width of its previous level. The height stays as it is.
    m_normalBackground->SetDimensions(
        {oneTimes ? WidthBesideOneTimes : FullWidth, m_normalBackground->GetDimensions().y});
}

void TournamentPrizeLadderCell::ShowOneTimes(const TournamentRewards& rewards)
{
    constexpr float AboveBackground = -50; // a z; the lower it is, the nearer to the viewer

    m_prizeOneTimes.Show(rewards, *m_prizeEntry, *m_prizeEntryParentOneTime);
    SceneObject* tileBack = m_prizeOneTimes.ShowTileBack(rewards, *m_tileBackEntry, *m_prizeEntryParentOneTime);
    m_fixedLayoutOneTime->RepositionChildren();
    if (!tileBack) return;
    // Read only after `RepositionChildren`, so that x and y are those of the finished layout and
    // only z is replaced.
    const Vector3 position = tileBack->GetTransform().GetLocalPosition();
    tileBack->GetTransform().SetLocalPosition({position.x, position.y, AboveBackground});
}

void TournamentPrizeLadderCell::ShowInfo()
{
    const BoxCollider& area = *m_infoUiItem->GetComponent<BoxCollider>();
    // The collider's centre is an offset from the item, so the item's position is added to it.
    const Vector3 center = m_infoUiItem->GetTransform().GetPosition() + area.GetCenter();
    ToolTip::Instance()->ShowToolTip({center.x, center.y, 0}, area.GetSize(),
                                     "tournament.active_view.one_time_reward.title",
                                     "tournament.active_view.one_time_reward.description", ToolTip::TitleColor::Yellow,
                                     /*formatArgument=*/std::to_string(m_win));
}
