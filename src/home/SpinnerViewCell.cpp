#include "home/SpinnerViewCell.h"

#include "menus/MenuScroller.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/tournaments/TournamentHelper.h"
#include "services/tournaments/TournamentMethods.h"
#include "tournaments/TournamentSummaryCell.h"
#include "ui/navigation/ViewController.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(SpinnerViewCell)

void SpinnerViewCell::SetupWithObject(const std::shared_ptr<const Tournament>& tournament)
{
    if (std::exchange(m_initiated, true) || m_cellType != SpinnerCellType::Tournament || !tournament) return;
    auto& summary = *GetComponent<TournamentSummaryCell>();
    summary.SetupCell(tournament);
    summary.OnTournamentTierEnter.Add(this, &SpinnerViewCell::Enter);
    summary.OnOutdated.Add(this, &SpinnerViewCell::OpenPage); // where the tournament is shown as it is now
    m_backgroundClick->OnClick.Add(this, &SpinnerViewCell::OpenPage);
}

void SpinnerViewCell::Show()
{
    if (m_cellType != SpinnerCellType::Hint || !m_hintText) return;
    LanguageProvider::RemoveCallback(GetObject().GetInstanceId()); // of the previous hint
    // The list never runs out: no hint of the menus is `showOnceOnly`.
    const std::string key = "ui." + m_hintList->GetNextString().value_or("");
    UpdateTitleText(Text(key));
    // Sets the text again whenever the language changes.
    LanguageProvider::GetNamedText(
        key,
        [this](const std::string* text) {
            if (text) UpdateTitleText(*text);
        },
        *this);
}

void SpinnerViewCell::UpdateTitleText(const std::string& text) { m_hintText->SetText(text); }

void SpinnerViewCell::OpenPage()
{
    constexpr int TournamentsPage = 4;

    MenuScroller::Instance()->AnimateViewsAndTabBar(TournamentsPage);
}

void SpinnerViewCell::Enter(const TournamentTier& tier)
{
    // After a tap on the play button, for example, the page can't change. Without this check, the player would pay the
    // tournament's fee all the same.
    if (!MenuScroller::Instance()->IsInteractionEnabled()) return;
    const bool isFeeDue = !TournamentHelper::IsTournamentTierActive(tier);
    if (isFeeDue && GetComponentInParent<ViewController>()->IsDoubleClickPending()) return;
    TournamentMethods::TryingToJoinTier(tier); // the page of the tournaments then pays the fee and enters
    OpenPage();
}
