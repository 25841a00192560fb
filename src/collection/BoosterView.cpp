/*
 * Fills a scrolling page with sections of cards and opens the popup for a tapped card. Enabling
 * the page, a new language or a changed number of owned cards leads to a refresh, which waits
 * until the list may be rebuilt, sorts the cards into keyed sections and stacks these downwards.
 * Section objects are kept and reused by later refreshes. While the popup holds a tapped card, the
 * rebuild waits.
 */
#include "collection/BoosterView.h"

#include "collection/BoosterSectionCell.h"
#include "collection/CardInfoPopup.h"
#include "collection/SellAllDuplicates.h"
#include "collection/SortedBoosters.h"
#include "menus/MenuScroller.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/pools/PoolManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(BoosterView)

namespace {

// Keys of sections, in the page's order. Any other key is the level that unlocks the section's cards.
constexpr int Owned = -2;
// Both keys are negative because the map runs through its keys in ascending order: -2, -1, then
// levels such as 3 and 7.
constexpr int ToBeFound = -1;

} // namespace

void BoosterView::OnStart()
{
    ShowRarityLegend();
    LanguageProvider::Instance()->OnLanguageChanged.Add(this, [this] {
        ShowRarityLegend();
        Refresh();
    });
    UserMethods::OnPlayerStateChanged().Add(this, [this](const TWUserState&) {
        // Compares with the count of the last fill, so other changes of the player's state don't
        // rebuild the list. A hidden page can skip this, as OnEnable refreshes it.
        if (GetObject().IsActive() && m_cardsOwned != BoosterHelper::GetAmountOfBoostersUserOwns()) Refresh();
    });
    // Despite its name, `m_allBoostersTransform` is the section of the owned cards.
    m_allBoostersTransform->OnClickCell.Add(this, &BoosterView::ShowCardDescription);
}

void BoosterView::OnEnable()
{
    if (UserMethods::Player()) Refresh();
    m_scrollArea->ScrollToTop();
}

void BoosterView::ShowRarityLegend()
{
    // "^C" and eight digits begin a colour.
    m_boosterRarityDescription->SetText(Text("ui.booster_rarity") + ": ^C33ffffFF" + Text("ui.booster_common") +
                                        ", ^Cffdd1eFF" + Text("ui.booster_rare") + ", ^Cef69ffFF" +
                                        Text("ui.booster_epic"));
}

// ---- the list ----

void BoosterView::Refresh()
{
    // Drops a refresh that is still waiting, so several triggers in a row don't each rebuild the
    // list.
    m_refresh.Stop();
    m_refresh = StartSequence(RefreshWhenPossible());
}

Sequence BoosterView::RefreshWhenPossible()
{
    // The page may be enabled before the player's money is known or the pools exist. And while the popup holds a card
    // of the list, that card must not be returned to its pool.
    const auto isPossible = [this] {
        return CommerceMethods::CoinWalletAvailable() && PoolManager::Instance() &&
               !m_cardDescriptionPopup->HoldsCard();
    };
    if (!isPossible()) co_await Until(isPossible);
    RefreshList();
}

void BoosterView::RefreshList()
{
    m_cardsOwned = BoosterHelper::GetAmountOfBoostersUserOwns();
    const bool duplicatesVisible = m_sellAllDuplicates->UpdateAllDuplicates();
    // This fill may need fewer sections than the last one. GetOrAddSection shows again those that
    // it reuses.
    for (const Ref<BoosterSectionCell>& section : m_boosterGridPool)
        section->GetObject().SetActive(false);
    float y = m_topHeader; // from the upper edge of the list, downwards
    size_t used = 0;
    for (const auto& [key, boosters] : SortIntoSections()) {
        BoosterSectionCell& section = key == Owned ? *m_allBoostersTransform : GetOrAddSection(used++);
        section.SetUpCell(boosters, HeaderOf(key, boosters.size()), duplicatesVisible);
        // With a header of 100 and an owned section 500 high, the owned cards lie at -100 and the
        // next section at -600.
        section.GetTransform().SetLocalPosition({0, -y, 0});
        y += section.GetHeight();
    }
    constexpr float Margin = 18;
    // The content is at least as long as the visible area: if y ends at 600 and the area is 800
    // long, it gets 800, not 618.
    m_scrollArea->SetContentLength(std::max(y + Margin, m_scrollArea->GetVisibleAreaLength()));
}

std::map<int, BoosterView::Boosters> BoosterView::SortIntoSections() const
{
    // The owned section is present even without cards. RefreshList doesn't hide its object, which
    // would otherwise keep its former content.
    std::map<int, Boosters> sections{{Owned, {}}};
    const auto player = UserMethods::Player();
    const int level = player ? player->GetLevel() : 0;
    for (auto& booster : SortedBoosters()) {
        const int unlockLevel = GameConfigMethods::GetLevelForLockedContent(booster->boosterInternalName);
        // Ownership is tested first, so an owned card never lands under a level. For other cards
        // and a player of level 5, unlock level 8 gives section 8, while 5 or less gives
        // ToBeFound.
        const int section = BoosterHelper::IsUserOwningBooster(booster->boosterInternalName) ? Owned
                            : level < unlockLevel                                            ? unlockLevel
                                                                                             : ToBeFound;
        sections[section].push_back(std::move(booster));
    }
    return sections;
}

std::string BoosterView::HeaderOf(int section, size_t cards) const
{
    if (section == Owned)
        return Text("ui.booster_collection") + " " + std::to_string(cards) + "/" +
               std::to_string(BoosterLoader::Instance()->GetAllBoosters().size());
    // Only the text for a level shows the number.
    return Text(section == ToBeFound ? "ui.not_yet_found" : "ui.booster_unlocked_at_level", std::to_string(section));
}

BoosterSectionCell& BoosterView::GetOrAddSection(size_t index)
{
    // RefreshList counts up from 0, so the index is at most one past the end. The click handler is
    // added once, on creation, and stays for later fills.
    if (index == m_boosterGridPool.size()) {
        SceneObject& object = PoolManager::Instance()->GetFromPool(*m_sectionTemplate);
        object.SetParent(m_scrollViewContent.Get(), KeptTransform::Local);
        m_boosterGridPool.emplace_back(object.GetComponent<BoosterSectionCell>());
        m_boosterGridPool.back()->OnClickCell.Add(this, &BoosterView::ShowCardDescription);
    }
    BoosterSectionCell& section = *m_boosterGridPool[index];
    section.GetObject().SetActive(true);
    return section;
}

BoosterMenuCard* BoosterView::GetCardInListWithName(std::string_view boosterName) const
{
    std::vector<Ref<BoosterSectionCell>> sections{m_allBoostersTransform};
    sections.insert(sections.end(), m_boosterGridPool.begin(), m_boosterGridPool.end());
    for (const Ref<BoosterSectionCell>& section : sections) {
        // A hidden section can still hold cards of an earlier fill, which are no longer in the
        // list.
        if (!section->GetObject().IsActiveSelf()) continue;
        for (const Ref<BoosterMenuCard>& card : section->GetAllBoosterCells())
            if (card && card->GetBooster()->boosterInternalName == boosterName) return card.Get();
    }
    return nullptr;
}

// ---- one card ----

// Opens the popup about the card, or closes the popup if it is open. Also marks a new card as seen.
void BoosterView::ShowCardDescription(BoosterMenuCard& card)
{
    NavigationManager& navigation = *NavigationManager::Instance();
    ViewController& popup = m_cardDescriptionPopup->GetViewController();
    if (navigation.IsActiveView(&popup)) return m_cardDescriptionPopup->ClosePopup();
    if (MenuScroller::Instance()->IsScolling() || m_scrollArea->HasBeenScolling()) return;
    if (!navigation.IsRunningViewAction() && !m_cardDescriptionPopup->HoldsCard()) {
        const bool isOwned = BoosterHelper::IsUserOwningBooster(card.GetBooster()->boosterInternalName);
        // NoSelection without a hand tells the popup that no match is being prepared; it then
        // offers to sell duplicates instead of choosing the card.
        m_cardDescriptionPopup->Setup(card, BoosterSelectType::NoSelection, /*hand=*/nullptr, isOwned,
                                      /*forceHideUserButton=*/true);
        navigation.Push(popup);
    }
    if (card.NewBadgeVisible()) card.HideUnlockBadge();
}
