/*
 * Collects the tile backs among a tournament's rewards and fills a card with them.
 * `TournamentSummaryCell` calls `FindTileBacks` first and makes a card only if something is found;
 * `SetupCell` then repeats the search to create its entries.
 */
#include "tournaments/TournamentTilebackCell.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "profile/TilebackLoader.h"
#include "services/commerce/CommerceMethods.h"
#include "ui/layout/LayoutController.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(TournamentTilebackCell)

std::vector<std::pair<int32_t, std::string>> TournamentTilebackCell::FindTileBacks(const Tournament& tournament)
{
    std::vector<std::pair<int32_t, std::string>> found;
    // Adds the tile backs of one list, those for the most wins first. The index of a product is the number of wins that
    // it needs.
    const auto search = [&](const ProductsByWins& products) {
        // Counts down from the last index: a list of 4 is read as 3, 2, 1, 0. For a null or empty
        // list, the loop doesn't run.
        for (auto win = products ? static_cast<int32_t>(products->size()) : 0; win-- > 0;)
            if (const std::string& name = (*products)[static_cast<size_t>(win)];
                name.starts_with(CommerceMethods::CommerceConfig().TilebackPrefix))
                found.emplace_back(win, name);
    };
    // `SetupCell` shows the first result in `m_tileBackLoader`, so the order of these searches
    // decides which one that is.
    search(tournament.overallOneTimeRewards);
    for (const TournamentTier& tier : tournament.tournamentTiers)
        search(tier.oneTimeProducts);
    return found;
}

void TournamentTilebackCell::SetupCell(const Tournament& tournament)
{
    const auto tileBacks = FindTileBacks(tournament);
    // `front()` below needs at least one element.
    if (tileBacks.empty()) return;
    m_tileBackLoader->LoadTileBack(tileBacks.front().second);
    for (const auto& [win, name] : tileBacks) {
        SceneObject& entry = SceneObject::Instantiate(*m_entry, m_tileTransform.Get());
        entry.GetComponentInChildren<TilebackLoader>(IncludeInactive)->LoadTileBack(name);
        entry.GetComponentInChildren<TextMesh>(IncludeInactive)
            ->SetText(Text("tournament.tileback.rewarded_at.title", std::to_string(win)));
    }
    m_fixedLayout->RepositionChildren();
}
