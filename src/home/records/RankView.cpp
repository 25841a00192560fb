/*
 * Fills a scrolling list with one cell per configured league whenever the view is about to be
 * shown, and destroys the cells once it is hidden. The league found for the player's trophies is
 * set up as their own.
 */
#include "home/records/RankView.h"

#include "home/records/RankCell.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "services/player/UserMethods.h"
#include "services/settings/RankingConfigMethods.h"
#include "ui/display/TWUtils.h"
#include "ui/navigation/ViewController.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

REGISTER_COMPONENT(RankView)

void RankView::OnStart()
{
    m_viewController->OnWillShow.Add(this, &RankView::OnWillShow);
    m_viewController->OnHidden.Add(this, &RankView::RemoveCells);
}

void RankView::OnWillShow()
{
    constexpr float CellHeight = 350;

    RemoveCells(); // there are some if the view is opened again while it closes
    const int32_t trophies = UserMethods::PublicPlayerState().trophies;
    m_trophies->SetText(std::to_string(trophies));
    const int32_t ownLeague = RankingConfigMethods::GetRankingForTrophyCount(trophies).leagueId;
    const float pitch = CellHeight + m_paddingCells;
    for (const RankingLeagueConfig& league : RankingConfigMethods::GetRankingConfig().rankingLeagues) {
        SceneObject& cell = SceneObject::Instantiate(*m_cellTemplate, m_cellTransform.Get());
        // Half a pitch centres the cell in its slot: with a padding of 15 the pitch is 365, so the
        // first cell is at -182.5, the second at -547.5.
        cell.GetTransform().SetLocalPosition({0, -(static_cast<float>(m_rankCells.size()) + 0.5f) * pitch, 0});
        cell.GetComponent<RankCell>()->Setup(league, league.leagueId == ownLeague);
        TWUtils::ChangeObjectsToMainPopupLayer(cell);
        m_rankCells.emplace_back(cell);
    }
    m_scrollView->SetContentLength(static_cast<float>(m_rankCells.size()) * pitch);
    m_scrollView->ScrollToTop();
}

void RankView::RemoveCells()
{
    for (const Ref<SceneObject>& cell : m_rankCells)
        if (cell) cell->Destroy();
    // OnWillShow() takes the size of this list as the index of the next cell, so it has to start
    // empty.
    m_rankCells.clear();
}
