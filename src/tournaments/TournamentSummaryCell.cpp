/*
 * Builds the card of one tournament and keeps its countdown current. `SetupCell` hands a running
 * height by reference to `AddTileBacks` and then `AddTiers`, which place what they add below it
 * and raise it, so `GetHeight` is final only afterwards. From then on, `OnUpdate` calls
 * `UpdateCountdown` whenever its timer has run out. Whether the player has a run here, and whether
 * the tournament is upcoming, is decided once in `SetupCell`, so a change to either needs a new
 * cell.
 */
#include "tournaments/TournamentSummaryCell.h"

#include "menus/Countdown.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/text/Text.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/CommonHelper.h"
#include "services/tournaments/TournamentHelper.h"
#include "tournaments/ColorCode.h"
#include "tournaments/TournamentTierCell.h"
#include "tournaments/TournamentTilebackCell.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(TournamentSummaryCell)

void TournamentSummaryCell::SetupCell(std::shared_ptr<const Tournament> tournament)
{
    m_tournament = std::move(tournament);
    m_titleText->SetText(ToUpperCase(Text(m_tournament->headerKey)));
    m_height = m_upcomingHeight;
    m_hasActiveTier = std::ranges::any_of(m_tournament->tournamentTiers, TournamentHelper::IsTournamentTierActive);
    // `HasTournamentStarted` means that the tournament is under way. Those that are over aren't listed.
    m_isUpcoming = !m_hasActiveTier && !m_tournament->HasTournamentStarted();
    if (!m_isUpcoming) {
        m_height = m_headerHeight;
        AddTileBacks(m_height);
        AddTiers(m_height);
    }
    if (m_background) m_background->SetDimensions({m_background->GetDimensions().x, m_height - m_headerHeight});
    SetTournamentColor(m_spritesToColorCode, m_tournament->backgroundColor);
    // Handlers that are added after `SetupCell`, as in `TournamentView`, miss an event raised
    // here. The timer stays at 0 in that case, so the next `OnUpdate` raises it again.
    if (!m_onlyShowActiveTier) UpdateCountdown(); // otherwise `OnUpdate` does so in the next frame
}

void TournamentSummaryCell::AddTileBacks(float& height)
{
    constexpr float CardHeight = 170;

    if (m_onlyShowActiveTier || m_onlyShowHighestAfforded) return; // the cell is on the home page
    if (TournamentTilebackCell::FindTileBacks(*m_tournament).empty()) return;
    SceneObject& card = SceneObject::Instantiate(*m_tileBackCard, m_tierTransform.Get());
    card.GetTransform().SetLocalPosition({0, -(height + CardHeight / 2), 0});
    card.GetComponent<TournamentTilebackCell>()->SetupCell(*m_tournament);
    height += CardHeight;
}

void TournamentSummaryCell::AddTiers(float& height)
{
    // Takes precedence over `m_onlyShowActiveTier`. If the player can't pay for a tier, none is
    // added.
    if (m_onlyShowHighestAfforded) {
        if (const TournamentTier* tier = GetHighestAffordableTier()) AddTier(*m_tierCell, *tier, height);
        return;
    }
    for (const TournamentTier& tier : m_tournament->tournamentTiers) {
        const bool isActive = TournamentHelper::IsTournamentTierActive(tier);
        if (isActive || !m_onlyShowActiveTier) AddTier(isActive ? *m_activeTierCell : *m_tierCell, tier, height);
    }
}

void TournamentSummaryCell::AddTier(const SceneObject& cellTemplate, const TournamentTier& tier, float& height)
{
    auto& cell = *SceneObject::Instantiate(cellTemplate, m_tierTransform.Get()).GetComponent<TournamentTierCell>();
    // Has to come before `GetHeight`, as it sets the height to 250 for the tier of the player's
    // run. From 80, such a cell is centred at -(80 + 125) = -205, and with the default padding the
    // next one starts at 350.
    cell.SetupCell(m_tournament, tier);
    cell.GetTransform().SetLocalPosition({0, -(height + cell.GetHeight() / 2), 0});
    cell.OnTournamentTierEnter.Add(this, [this](const TournamentTier& entered) { OnTournamentTierEnter(entered); });
    cell.OnOutdated.Add(this, [this] { OnOutdated(); });
    height += cell.GetHeight() + m_paddingBottom;
}

const TournamentTier* TournamentSummaryCell::GetHighestAffordableTier() const
{
    // The tournament for new players is free.
    if (m_tournament->tutorial) return &m_tournament->tournamentTiers.front();
    const TournamentTier* highest = nullptr;
    int64_t highestPrice = 0;
    for (const TournamentTier& tier : m_tournament->tournamentTiers) {
        const auto fee = CommerceMethods::GetProductWithName(tier.entryFeeProduct);
        // Starting from 0 with `<=` skips fees of 0 and keeps the first of equal ones. If the
        // player can pay up to 300, fees of 100, 300, 300 and 500 give the second tier.
        if (!fee || fee->prices.empty() || fee->prices.front().amount <= highestPrice) continue;
        if (!CommerceMethods::CanAffordProduct(*fee, fee->prices.front().GetCurrencyId(), /*amountOfProducts=*/1))
            continue;
        highest = &tier;
        highestPrice = fee->prices.front().amount;
    }
    return highest;
}

void TournamentSummaryCell::OnUpdate()
{
    m_updateTimer -= Time::Delta();
    if (m_tournament && m_updateTimer <= 0) UpdateCountdown();
}

void TournamentSummaryCell::UpdateCountdown()
{
    constexpr float UntimedCheckInterval = 10;

    const Tournament& tournament = *m_tournament;
    const bool isTimed = !tournament.startDate.IsEmpty() && !tournament.endDate.IsEmpty();
    if (m_countDown) m_countDown->SetActive(isTimed);
    if (!isTimed) {
        if (m_countDownText) m_countDownText->SetText("");
        m_updateTimer = UntimedCheckInterval;
        return;
    }
    const int64_t now = CommonHelper::GetCurrentServerTime();
    // A player with a run can go on until the end date; for others, what counts is how long they
    // can still enter.
    const bool closesEarlier = !m_hasActiveTier && !tournament.lastDateToEnter.IsEmpty();
    const int64_t deadline = closesEarlier ? tournament.GetLastDateToEnter() : tournament.GetEndDate();
    const bool hasStarted = tournament.HasTournamentStarted();
    // Tournaments return every year. If this one hasn't begun yet, the player's run in it is last year's, and its prize
    // is still to be claimed.
    const bool isLastYearsRun = m_hasActiveTier && !hasStarted;
    // Returns without setting the timer, so the event is raised again in the next frame. A
    // deadline equal to `now` hasn't passed yet.
    if (deadline < now || isLastYearsRun) return OnTournamentEnded(tournament);

    // The time left is computed anew from the server's time; the timer only decides when to
    // redraw. With a start at 1000, last entry at 5000 and end at 9000, a player without a run
    // sees 600 left at 400, and 3000 at 2000.
    const Countdown countdown = Countdown::Of((hasStarted ? deadline : tournament.GetStartDate()) - now);
    m_updateTimer = countdown.refreshIn;
    const char* key = !hasStarted     ? "ui.tournaments.starts_in.format"
                      : closesEarlier ? "ui.tournaments.closes_in.format"
                                      : "ui.tournaments.ends_in.format";
    if (m_countDownText) m_countDownText->SetText(Text(key, countdown.text));
    // `m_isUpcoming` still holds the state from `SetupCell`, so both are true once the start has
    // passed. The timer is already set here, so the event is repeated only when the next refresh
    // is due.
    if (m_isUpcoming && hasStarted) OnTournamentEnded(tournament); // despite the name, the tournament has just begun
}
