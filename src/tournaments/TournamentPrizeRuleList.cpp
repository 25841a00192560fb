/*
 * Builds the scrolling list that shows the rules, the top prize and one row for each number of
 * wins. `Open` finds the view and fills it through `SetUpPrizeLadder` before pushing it. The rows
 * are placed by hand from the top down, and the sum of their heights then gives the length of the
 * scroll content. Rows outlive a call: `GetOrAddRow` creates only those that don't exist yet, and
 * surplus ones are hidden.
 */
#include "tournaments/TournamentPrizeRuleList.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/tournaments/TournamentHelper.h"
#include "tournaments/TournamentPrizeLadderCell.h"
#include "ui/layout/LayoutController.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(TournamentPrizeRuleList)

void TournamentPrizeRuleList::OnStart()
{
    m_closeButton->OnClick.Add(this, [] { NavigationManager::Instance()->Pop(); });
}

void TournamentPrizeRuleList::Open(const Tournament& tournament, const TournamentTier& tier)
{
    NavigationManager& navigation = *NavigationManager::Instance();
    ViewController* view = navigation.GetViewControllerFromName(ViewNames::TournamentPrizeLadder);
    if (!view) return;
    // The view found by name must carry this component, as the result is used without a check.
    view->GetComponent<TournamentPrizeRuleList>()->SetUpPrizeLadder(tournament, tier);
    navigation.Push(*view);
}

void TournamentPrizeRuleList::SetUpPrizeLadder(const Tournament& tournament, const TournamentTier& tier)
{
    constexpr float RowHeight = 110, GapBelowFirstRow = 20, BottomPadding = 100;

    const std::string wins = std::to_string(tournament.maxWins), losses = std::to_string(tournament.maxLosses);
    // Each text gets both numbers in the same order, first the wins and then the losses.
    const auto text = [&](std::string_view key) { return Text(key, wins, losses); };
    m_rulesText->SetText(text("tournament.prize_list.rules.description"));
    m_topPrizeText->SetText(ToUpperCase(text("tournament.prize_list.top_prize_wins.title")));
    // `excludeTileBacks` has no effect: the tile backs are among the prizes.
    ShowTopPrize(TournamentHelper::GetTopPrizeIncludeOneTimes(tournament, tier, /*excludeTileBacks=*/true));

    // `y` is the distance down from the top and is negated when a row is placed. With the default
    // paddings, the rows start at 400, 540 and 660: the first step is 10 + 110 + 20, each later
    // one 10 + 110.
    float y = m_topPadding;
    for (int32_t win = 1; win <= tournament.maxWins; ++win) {
        TournamentPrizeLadderCell& row = GetOrAddRow(win);
        row.GetObject().SetActive(true);
        row.GetTransform().SetLocalPosition({0, -y, 0});
        row.SetUpCell(win, tournament, tier);
        y += m_padding + RowHeight + (win == 1 ? GapBelowFirstRow : 0);
    }
    // Row `i` belongs to `i + 1` wins. If an earlier tournament went up to 12 wins and this one
    // ends at 7, the rows 7 to 11 are hidden and kept for later.
    for (size_t i = static_cast<size_t>(tournament.maxWins); i < m_prizeLadderCells.size(); ++i)
        m_prizeLadderCells[i]->GetObject().SetActive(false);
    // The content is never shorter than the visible area. With three rows and the default
    // paddings, `y` ends at 780, which makes a length of 880.
    m_scrollRect->SetContentLength(std::max(m_scrollRect->GetVisibleAreaLength(), y + BottomPadding));
    m_scrollRect->ScrollToTop();
}

void TournamentPrizeRuleList::ShowTopPrize(const TournamentRewards& rewards)
{
    m_topPrizeCells.Show(rewards, *m_prizeEntry, *m_prizeEntryParent);
    if (SceneObject* tileBack = m_topPrizeCells.ShowTileBack(rewards, *m_tileBackEntry, *m_prizeEntryParent)) {
        // Relies on a tile back being among the rewards whenever `ShowTileBack` returns an entry,
        // because the result is dereferenced directly.
        const auto reward = std::ranges::find(rewards, RewardType::TileBack, &TournamentReward::m_rewardType);
        TextMesh& amount = *tileBack->GetComponentInChildren<TextMesh>(IncludeInactive);
        amount.SetText("x" + std::to_string(reward->m_totalAmount));
        amount.SetColor(TournamentHelper::GetColorFromRewardType(RewardType::TileBack));
    }
    m_fixedLayout->RepositionChildren();
}

TournamentPrizeLadderCell& TournamentPrizeRuleList::GetOrAddRow(int32_t win)
{
    // Rows must be asked for in ascending order from 1 on, as in the loop of `SetUpPrizeLadder`: a
    // new row is added only when the index is exactly one past the last. A jump ahead would read
    // beyond the end of the vector.
    const auto index = static_cast<size_t>(win - 1);
    if (index == m_prizeLadderCells.size()) {
        SceneObject& row = SceneObject::Instantiate(win == 1 ? *m_firstRow : *m_row, m_scrollRectContent.Get());
        row.SetLayerOfTree(GetObject().GetLayer());
        m_prizeLadderCells.emplace_back(row.GetComponent<TournamentPrizeLadderCell>());
    }
    return *m_prizeLadderCells[index];
}
