/*
 * Builds the shop page, stacks its sections and scrolls to the one that was asked for. SetupView
 * is the hub: becoming active, new commerce data, the end of the daily cards and a completed
 * starter pack claim all lead to it. It fills the starter pack, the daily cards and the other
 * sections first, because Layout then reads their heights. Cells and sections are created at the
 * first fill and reused later. A request to scroll waits in `m_requestedSection` until the page is
 * active.
 */
#include "shop/ShopView.h"

#include "collection/BoosterCardReveal.h"
#include "menus/BoosterMenuCard.h"
#include "menus/TabBar.h"
#include "platform/objects/SceneObject.h"
#include "services/challenges/DailyChallenge.h"
#include "services/commerce/CommerceHelper.h"
#include "services/player/TarnwickUser.h"
#include "services/player/UserMethods.h"
#include "shop/DailyCards.h"
#include "shop/ShopCollectionCell.h"
#include "shop/StarterPackCell.h"
#include "shop/StarterPackNotificationBadge.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/Text.h"

#include <algorithm>
#include <cmath>
#include <utility>

REGISTER_COMPONENT(ShopView)

void ShopView::OnWake()
{
    ShopNavigation::OnOpen().Add(this, &ShopView::OnShopOpened);
    CommerceMethods::OnCommerceDetailsRecieved().Add(this, &ShopView::SetupView);
}

void ShopView::OnEnable()
{
    const NavigationManager* navigation = NavigationManager::Instance();
    if (!navigation || !navigation->IsInitialised()) return; // the page wakes at the game's start, but isn't shown yet
    // The order matters: a requested section overrides the jump to the top, and its position is
    // right only after SetupView has laid out the page.
    m_scrollView->ScrollToTop();
    if (UserMethods::LoggedIn()) SetupView();
    ScrollToRequestedSection();
    const TabBar* tabs = TabBar::Instance();
    auto* badge = tabs ? tabs->GetComponentInChildren<StarterPackNotificationBadge>(IncludeInactive) : nullptr;
    if (badge) badge->DeactivateView(); // the player sees the offer now
}

// ---- filling the page ----

void ShopView::SetupView()
{
    // An inactive page can skip this because OnEnable calls it again. If the commerce data is
    // missing, its event does.
    if (!GetObject().IsActive() || !UserMethods::Player() || !CommerceMethods::CommerceDetailsReceived()) return;
    SetupStarterPack();
    SetupDailyCards();
    SetupSections();
    Layout();
    UpdateLock();
}

void ShopView::SetupStarterPack()
{
    const auto product = CommerceMethods::GetProductWithName(CommerceMethods::CommerceConfig().StarterPack);
    if (!product || !CommerceHelper::ShouldShowStarterPack(*product)) {
        // A busy cell stays visible although the offer is over. StarterPackClosed calls SetupView
        // after the claim, which gets here again and can then hide it.
        if (m_starterPack && !m_starterPack->IsBusy()) m_starterPack->GetObject().SetActive(false);
        return;
    }
    if (!m_starterPack) {
        // An offer that was shown before keeps its end, as setting the time again would restart
        // its countdown.
        if (!CommerceHelper::HasShownStarterPack())
            CommerceHelper::SetStarterPackTime(*product); // starts the countdown
        m_starterPack =
            SceneObject::Instantiate(*m_starterPackCell, m_transformContent.Get()).GetComponent<StarterPackCell>();
        m_starterPack->OnGotUnlimitedEnergy.Add(this, &ShopView::ShowPurchasedUnlimitedEnergy);
        m_starterPack->OnGotCardPack.Add(this, &ShopView::GotCard);
        m_starterPack->OnClaimCompleted.Add(this, &ShopView::StarterPackClosed);
    }
    m_starterPack->SetUpStarterPack(product);
}

// If the day ends while the picture is lent out, this is retried about once a second: with no time
// left, the section's countdown clamps its pause to 1000 ms and then raises OnDailyCardsEnded
// again, which leads back here through SetupView.
void ShopView::SetupDailyCards()
{
    // The view that sells single cards borrows the picture from the card's cell. Until the picture is back, the cells
    // must keep their cards.
    if (DailyCards::TimeLeft() <= 0 && m_cardRevealView->HoldsPicture()) return;
    const auto products = DailyCards::GetProducts();
    if (products.empty()) return;
    if (!m_dailyCardCollection) {
        m_dailyCardCollection = MakeSection(*m_collectionCellDailyCards);
        // The event refills the whole page, since a different number of cards can change the
        // section's height and move the sections below it.
        m_dailyCardCollection->OnDailyCardsEnded.Add(this, &ShopView::SetupView);
    }
    m_dailyCardCollection->SetUpCell(products, *m_dailyCardCell, Text("ui.shop.headers.daily_cards"),
                                     StoreCellType::DailyCard);
}

void ShopView::SetupSections()
{
    const CommerceConfig& config = CommerceMethods::CommerceConfig();
    const CommerceMethods::Products energy = {CommerceMethods::GetProductWithName(config.RefillAllMissingEnergy),
                                              CommerceMethods::GetProductWithName(config.UnlimitedEnergySmall),
                                              CommerceMethods::GetProductWithName(config.UnlimitedEnergyBig)};
    const auto setUp = [this](StoreCellType type, const CommerceMethods::Products& products, const SceneObject& cell,
                              std::string_view title) {
        GetSection(type).SetUpCell(products, cell, Text(title), type);
    };
    // The order of these calls is the order on the page: GetSection appends a new section to
    // `m_collectionCells`, and Layout places them in that order. Later calls find the section by
    // its type and refill it.
    setUp(StoreCellType::BoosterPack, {CommerceMethods::GetBoosterPackProduct()}, *m_cardPack, "ui.boosters_title");
    setUp(StoreCellType::EnergyPack, energy, *m_energyCell, "ui.shop_energy.title");
    setUp(StoreCellType::GemPack, CommerceMethods::GetAllGemPackProducts(), *m_gemCell, "ui.shop.headers.gems");
    setUp(StoreCellType::CoinPack, CommerceMethods::GetAllCoinPackProducts(), *m_coinCell, "ui.shop.headers.coins");
}

// Returns the section for products of the type. Makes the section at the first call.
ShopCollectionCell& ShopView::GetSection(StoreCellType type)
{
    const auto found = std::ranges::find(m_collectionCells, type, &Section::type);
    if (found != m_collectionCells.end()) return *found->cell;
    ShopCollectionCell& cell = MakeSection(*m_collectionCell);
    m_collectionCells.push_back({type, cell});
    return cell;
}

ShopCollectionCell& ShopView::MakeSection(const SceneObject& sectionTemplate)
{
    auto& section =
        *SceneObject::Instantiate(sectionTemplate, m_transformContent.Get()).GetComponent<ShopCollectionCell>();
    section.OnClick.Add(this, &ShopView::TriesToPurchase);
    return section;
}

// The origin of the starter pack is its middle, that of a section its upper edge. The starter pack begins at half the
// height of the header.
void ShopView::Layout()
{
    // `y` is the depth below the top of the content, so local positions are negative. With the
    // defaults, a starter pack 300 high is centred at -(50 + 150) = -200 and covers 50 to 350. `y`
    // then becomes 100 + 300 + 10 = 410, where the first section begins. A hidden starter pack
    // takes up no space.
    float y = m_topHeader;
    if (m_starterPack && m_starterPack->GetObject().IsActiveSelf()) {
        const float height = m_starterPack->GetHeight();
        m_starterPack->GetTransform().SetLocalPosition({0, -(y / 2 + height / 2), 0});
        y += height + m_paddingBetweenCollections;
    }
    const auto place = [this, &y](const ShopCollectionCell& section) {
        section.GetTransform().SetLocalPosition({0, -y, 0});
        y += section.GetHeight() + m_paddingBetweenCollections;
    };
    if (m_dailyCardCollection) place(*m_dailyCardCollection);
    for (const Section& section : m_collectionCells)
        place(*section.cell);
    // A page shorter than the visible area is stretched to fill it.
    m_scrollView->SetContentLength(std::max(y, m_scrollView->GetVisibleAreaLength()));
}

// Locks the shop for new players until the tutorial leads them here.
void ShopView::UpdateLock()
{
    constexpr int64_t FewGems = 99; // players with more can use the shop in any case

    TWUserState& state = UserMethods::PlayerState();
    const auto* challenges = state.GetActiveDailyChallenges();
    // Without a list of challenges, or without a tutorial game in it, the shop stays open. A
    // challenge without a config is passed over.
    const bool hasTutorialChallenge =
        challenges && std::ranges::any_of(*challenges, [](const auto& challenge) {
            return challenge.ChallengeConfig &&
                   challenge.ChallengeConfig->GetObjective().GetQuest() == DailyChallenge::Quest::TutorialGame;
        });
    // All four conditions must hold. With the default of 2, level 1 can be locked but level 2
    // can't; 100 gems open the shop at any level.
    const bool isLocked = state.StoreLocked && UserMethods::Player()->GetLevel() < m_unlockesAt &&
                          CommerceMethods::AvailableGems() <= FewGems && hasTutorialChallenge;
    m_lockedContent->SetActive(isLocked); // despite its name, the cover with the lock
    // TriesToPurchase reads this state too: while the list is disabled, it doesn't reject taps
    // made during scrolling.
    m_scrollView->SetEnabled(!isLocked);
}

// ---- scrolling to a section ----

// The section of card packs has a single cell.
StoreCell& ShopView::GetRandomBoosterPack() const
{
    // The search must succeed, so SetupSections must have run. The catalogue must also have the
    // card pack, since a null product gets no cell and `at` would throw.
    return std::ranges::find(m_collectionCells, StoreCellType::BoosterPack, &Section::type)->cell->GetStoreCell(0);
}

void ShopView::ScrollToGemsSection() { ScrollTo(StoreCellType::GemPack); }
void ShopView::ScrollToCoinsSection() { ScrollTo(StoreCellType::CoinPack); }
void ShopView::ScrollToPremiumCardSection() { ScrollTo(StoreCellType::BoosterPack); }

void ShopView::ScrollTo(StoreCellType type)
{
    const auto found = std::ranges::find(m_collectionCells, type, &Section::type);
    if (found != m_collectionCells.end()) ScrollTo(*found->cell);
}

void ShopView::ScrollTo(const ShopCollectionCell& section)
{
    // Layout stores depths as negative positions, so -410 becomes a scroll distance of 410.
    m_scrollView->ScrollToY(std::abs(section.GetTransform().GetLocalPosition().y));
}

// Keeps the request first, so that it survives if the page is still inactive; OnEnable then
// carries it out.
void ShopView::OnShopOpened(ShopSection section)
{
    m_requestedSection = section;
    if (IsActiveAndEnabled()) ScrollToRequestedSection();
}

void ShopView::ScrollToRequestedSection()
{
    if (!m_requestedSection) return;
    // Emptying the request while reading it lets the next OnEnable stay at the top, unless a new
    // request has come in.
    switch (*std::exchange(m_requestedSection, std::nullopt)) {
    case ShopSection::Coins:
        return ScrollToCoinsSection();
    case ShopSection::Gems:
        return ScrollToGemsSection();
    case ShopSection::Cards:
        return m_dailyCardCollection ? ScrollTo(*m_dailyCardCollection) : ScrollToPremiumCardSection();
    }
}
