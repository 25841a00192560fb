#include "home/TutorialFlowMenu.h"

#include "collection/BoosterSelectionView.h"
#include "collection/BoosterView.h"
#include "collection/packs/BoosterPackOpen.h"
#include "menus/BoosterMenuCard.h"
#include "menus/MenuScroller.h"
#include "menus/TabBar.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/Booster.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/player/UserMethods.h"
#include "shop/ShopView.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/shades/DimmerMenu.h"
#include "ui/shades/TutorialTiler.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(TutorialFlowMenu)

namespace {

constexpr const char* HighlightedKey = "highlightDailyQuest"; // set once the guide has shown the first challenge
constexpr int ShopPage = 0, CardsPage = 1, MainPage = 2;

TutorialTiler& Guide() { return *TutorialTiler::Instance(); }

} // namespace

// ---- the first challenge, which some functions call a quest ----

bool TutorialFlowMenu::IsTutorialQuestValid() const
{
    const auto player = UserMethods::Player();
    const bool hasChosenName = player && !player->userNameForTag.value_or("").empty();
    return hasChosenName && ShouldShowFirstChallenge();
}

bool TutorialFlowMenu::ShouldShowFirstChallenge() const
{
    if (Preferences::Current().Has(HighlightedKey)) return false;
    const DailyChallengeProgress* challenge = DailyChallengeController::Instance()->GetActiveTutorialChallenge();
    return challenge && challenge->CompletedAmountOnChallenge == 1; // the first step is done, and no other
}

// Opens the home page, where the guide points at the first challenge.
void TutorialFlowMenu::OnChangeUsernameHidden()
{
    static constexpr int SecondsToRead = 2;

    StartSequence([this]() -> Sequence {
        co_await StartSequence(OpenPage(MainPage));
        Preferences::Current().Set(HighlightedKey, 1);
        Preferences::Current().Save();
        co_await StartSequence(PointAt(
            *m_challengesButton, Text("tutorial.highlight_daily_quest", UserMethods::Player()->GetUsernameTruncated()),
            m_tilerMiddlePosition, Finger::Hidden, SecondsToRead));
    });
}

bool TutorialFlowMenu::IsClaimTutorialValid() const
{
    // `StoreLocked` is true until the guide has led the player through the shop.
    const DailyChallengeProgress* challenge = DailyChallengeController::Instance()->GetActiveTutorialChallenge();
    return UserMethods::PlayerState().StoreLocked && challenge &&
           DailyChallengeController::IsQuestCompleted(*challenge);
}

void TutorialFlowMenu::TriggerTellUserToOpenQuest() { StartSequence(LeadToReward()); }

Sequence TutorialFlowMenu::LeadToReward()
{
    Guide().SetRunningTutorial(true);
    co_await StartSequence(OpenPage(MainPage));
    co_await StartSequence(PointAt(
        *m_challengesButton, Text("tutorial.claim_daily_challenge", UserMethods::Player()->GetUsernameTruncated()),
        m_tilerMiddlePosition, Finger::Shown));
    Guide().SetRunningTutorial(false);
    Guide().OnTutorialFinished();
}

// ---- the shop ----

bool TutorialFlowMenu::IsShopTutorialValid() const
{
    const auto pack = CommerceMethods::GetBoosterPackProduct();
    return UserMethods::Player() && UserMethods::PlayerState().StoreLocked && pack && !pack->prices.empty() &&
           CommerceMethods::AvailableGems() >= pack->prices.front().amount;
}

void TutorialFlowMenu::TriggerShopTutorial()
{
    Guide().SetRunningTutorial(true);
    StartSequence(LeadThroughShop());
}

// Until this is called, the tutorial starts anew whenever the game does. It counts as done as soon as the pack is
// ordered, so that no player is led to a second one.
void TutorialFlowMenu::MarkShopTutorialAsDone()
{
    UserMethods::PlayerState().StoreLocked = false;
    UserMethods::UpdatePlayerState();
}

Sequence TutorialFlowMenu::LeadThroughShop()
{
    Guide().ShowBlocker();
    MenuScroller::Instance()->SetInteractionEnabled(false);
    co_await Seconds(0.5);
    co_await StartSequence(
        PointAt(*m_shopTabUIItem, Text("tutorial.shop.player_unlocked_shop"), m_tilerBottomPosition, Finger::Shown));
    co_await StartSequence(OpenPage(ShopPage));

    m_purchasedBooster = nullptr;
    // A player who closes the pack without buying it is led to it once more.
    for (int attempt = 0; attempt < 2 && !m_purchasedBooster; ++attempt)
        co_await StartSequence(LeadToPack());
    if (m_purchasedBooster)
        co_await StartSequence(LeadToNewCard());
    else
        MarkShopTutorialAsDone();
    EndTutorial(); // does nothing if a step has ended the tutorial
}

Sequence TutorialFlowMenu::LeadToPack()
{
    BoosterPackOpen& packs = *BoosterPackOpen::Instance();
    packs.SetTutorialMode(true);
    packs.OnPackOrdered.Add(this, &TutorialFlowMenu::MarkShopTutorialAsDone);
    packs.OnCardCardOpenFinished.Add(this, [this](const auto& booster) { m_purchasedBooster = booster; });
    m_shopView->ScrollToPremiumCardSection();
    co_await Seconds(0.3);
    // Despite its name, `GetRandomBoosterPack` always returns the same cell: the one with the card pack.
    co_await StartSequence(PointAt(*m_shopView->GetRandomBoosterPack().GetComponent<ClickableItem>(),
                                   Text("tutorial.shop.player_should_buy_first_booster"), m_tilerBottomPosition,
                                   Finger::Hidden));
    co_await StartSequence(WaitUntilClosed(packs.GetViewController()));
    packs.SetTutorialMode(false);
    packs.OnPackOrdered.Remove(this);
    packs.OnCardCardOpenFinished.Remove(this);
}

Sequence TutorialFlowMenu::LeadToNewCard()
{
    co_await StartSequence(PointAt(*m_boosterTabUIItem, Text("tutorial.shop.player_should_click_on_booster_view"),
                                   m_tilerBottomPosition, Finger::Shown));
    co_await StartSequence(OpenPage(CardsPage));
    co_await Seconds(0.1);
    BoosterMenuCard* card = m_boosterView->GetCardInListWithName(m_purchasedBooster->boosterInternalName);
    if (!card) co_return;
    co_await StartSequence(PointAt(*card->GetComponent<ClickableItem>(), Text("tutorial.booster_view"),
                                   m_tilerBottomPosition, Finger::Hidden));
    co_await StartSequence(WaitUntilClosed(*m_boosterInfoView));
    co_await StartSequence(LeadToNextMatch());
}

Sequence TutorialFlowMenu::LeadToNextMatch()
{
    co_await Seconds(0.2);
    const std::string text = Text("tutorial.shop.player_should_play_again");
    co_await StartSequence(PointAt(*m_mainTabUIItem, text, m_tilerBottomPosition, Finger::Shown));
    co_await StartSequence(OpenPage(MainPage));
    co_await StartSequence(PointAt(*m_playButtonUIItem, text, m_tilerBottomPosition, Finger::Hidden));
    UserMethods::PlayerState().ClearSelectedBoosters(); // so the player chooses a hand with the new card
    EndTutorial();

    co_await Seconds(2.5); // until the view to choose cards has opened
    const auto isChoosing = [this] { return SceneObjectExtensions::IsActivated(m_boosterSelectionView->GetObject()); };
    if (!isChoosing()) co_return;
    Guide().ShowTilerWithoutDimmer(Text("tutorial.shop.booster_select"), m_tilerBoosterViewPosition);
    co_await Until([&] { return !isChoosing(); });
    Guide().HideTiler();
}

void TutorialFlowMenu::EndTutorial()
{
    if (!TutorialTiler::IsRunningTutorial()) return;
    Guide().HideBlocker();
    MenuScroller::Instance()->SetInteractionEnabled(true);
    Guide().SetRunningTutorial(false);
    Guide().OnTutorialFinished();
}

// ---- steps ----

// Lights `item` up, lets the guide say `text`, and waits for a click on the item. Until then nothing else can be
// touched, and neither the item's list nor the pages of the menus can scroll.
Sequence TutorialFlowMenu::PointAt(ClickableItem& item, std::string text, Vector3 guidePosition, Finger finger,
                                   std::optional<int> closableAfterSeconds)
{
    const Ref<ClickableItem> target = item;
    const Ref<ScrollRectWithBounce> list = item.GetComponentInParent<ScrollRectWithBounce>();
    MenuScroller& pages = *MenuScroller::Instance();
    const bool wasBlocked = Guide().IsBlocking();
    const bool couldScroll = list && list->IsEnabled();
    const bool couldChangePage = pages.IsInteractionEnabled();
    Guide().ShowBlocker();
    if (list) list->SetEnabled(false);
    pages.SetInteractionEnabled(false);

    bool isClicked = false;
    Ref<SceneObject> fingerObject;
    if (finger == Finger::Shown) {
        fingerObject = SceneObject::Instantiate(*m_fingerTemplate, &item.GetObject());
        const float edge = item.GetComponent<BoxCollider>()->GetLocalBounds().max.y;
        Transform& transform = fingerObject->GetTransform();
        transform.SetLocalPosition(transform.GetLocalPosition() + Vector3(0, edge, 0));
    }
    TutorialTiler::Objects lit{item.GetObject()};
    Guide().ShowTilerWithDimmer(lit, text, /*closeWithShade=*/closableAfterSeconds.has_value(), guidePosition,
                                /*closableAfterTime=*/closableAfterSeconds.value_or(0));
    item.OnClick.Add(this, [&isClicked] { isClicked = true; });
    // A tap beside the item may hide the guide, too, if `closableAfterSeconds` allows it.
    co_await Until([&] { return isClicked || !target || !DimmerMenu::Instance()->IsShown(); });
    if (target) target->OnClick.Remove(this);
    if (fingerObject) fingerObject->Destroy();
    if (DimmerMenu::Instance()->IsShown()) Guide().HideTilerWithDimmer(/*runColorizeEffect=*/true);

    // Ends only what this call has blocked: an earlier step may have blocked the same things, and still need it.
    if (!wasBlocked) Guide().HideBlocker();
    if (list) list->SetEnabled(couldScroll);
    pages.SetInteractionEnabled(couldChangePage);
}

Sequence TutorialFlowMenu::WaitUntilClosed(ViewController& view)
{
    constexpr int MaxFrames = 120; // in which the view must have opened

    const auto isOpen = [&view] { return NavigationManager::Instance()->HasViewControllerInStack(view); };
    for (int frame = 0; frame < MaxFrames && !isOpen(); ++frame)
        co_await NextFrame();
    co_await Until([&] { return !isOpen() && !NavigationManager::Instance()->IsRunningViewAction(); });
}

// Moves to the page, even while the player can't change pages. Until the page is there, nothing can be touched: a tap
// on PLAY, for example, would lead elsewhere.
Sequence TutorialFlowMenu::OpenPage(int page)
{
    MenuScroller& pages = *MenuScroller::Instance();
    if (pages.GetCurrentPage() == page && !pages.IsScolling()) co_return;
    const bool wasBlocked = Guide().IsBlocking();
    const bool couldChangePage = pages.IsInteractionEnabled();
    Guide().ShowBlocker();
    pages.SetInteractionEnabled(true);
    TabBar::Instance()->ChangeTabScrolling(page);
    pages.SetInteractionEnabled(couldChangePage);
    co_await Until([&pages] { return !pages.IsScolling(); });
    if (!wasBlocked) Guide().HideBlocker();
}
