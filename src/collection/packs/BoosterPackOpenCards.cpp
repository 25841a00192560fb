#include "collection/DustPrice.h"
#include "collection/packs/BoosterInfoBox.h"
#include "collection/packs/BoosterPackOpen.h"
#include "collection/packs/PackCards.h"
#include "collection/packs/RevealCardEffect.h"
#include "collection/packs/UnfinishedPack.h"
#include "menus/BoosterMenuCard.h"
#include "menus/RarityLook.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/WhileAlive.h"
#include "platform/sound/Audio.h"
#include "platform/text/Text.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/ProductConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/ViewController.h"
#include "ui/texts/Text.h"
#include "ui/tooltips/ToolTipPerspective.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr Vector3 BarBelowScreen{0, -900, 0}, BarInPlace{0, -500, 0};

int32_t CountOwned(const Booster& booster)
{
    const auto item = BoosterHelper::GetBoosterItemFromInventory(booster);
    return item ? item->count : 0;
}

// The tutorial's pack shows the cards of two lists, and gives one of the first list.
BoosterHelper::Definitions TutorialCards()
{
    BoosterHelper::Definitions cards = BoosterHelper::GetTurorialBoosterSelection();
    std::ranges::copy(BoosterHelper::GetTurorialBoosterFill(), std::back_inserter(cards));
    return cards;
}

BoosterHelper::Definition PickForTutorial()
{
    const BoosterHelper::Definitions cards = BoosterHelper::GetTurorialBoosterSelection();
    return Random::Pick(cards);
}

} // namespace

// ---- picking ----

// Deals the cards. `pack`, from which they come, is null if its screen has destroyed it.
void BoosterPackOpen::SpawnCardsFromPack(BoosterPack* pack)
{
    BoosterHelper::Definitions boosters =
        m_tutorialMode ? TutorialCards()
                       : BoosterHelper::GetBoosterSelection(
                             ProductConfigMethods::GetSelectionRulesForPack(m_product->config.value_or("")));
    std::erase(boosters, nullptr);
    m_cards->Deal(boosters, pack);
    Enter(Stage::Dealt);
    m_mayLeave = boosters.empty(); // nothing could be picked
}

void BoosterPackOpen::OnCardClicked(RevealCardEffect& card)
{
    if (m_stage == Stage::Dealt) {
        Enter(Stage::Picked);
        if (m_tutorialMode) // whichever card is tapped, it becomes one that the tutorial explains
            m_cards->SetHiddenBooster(card, PickForTutorial());
        else
            AnalyticsManager::TrackCardPick(card.m_gridIndex, CountEarlierPicks(), m_product->name);
        m_cards->Pick(card);
        m_revealedBooster = card.GetBooster();
        UnfinishedPack().Save(*m_product, m_revealedBooster.get());
    } else if (m_stage == Stage::Deciding && &card != m_cards->GetPicked()) {
        m_cards->Pulse(card);
        const Vector3 position = card.GetTransform().GetPosition();
        const Booster& booster = *card.GetBooster();
        constexpr Vector3 UnusedSize{50, 50, 0};
        ToolTipPerspective::Instance()->ShowToolTip({position.x, position.y, 0}, UnusedSize,
                                                    booster.NameLocalisationKey(), booster.DescriptionLocalisationKey(),
                                                    RarityLook::Of(booster.rariry).color);
    }
}

// Arranges the cards around the picked one, then shows its description and the buttons. Does nothing if the card is
// kept already: the player may have closed the view while the card was turning over.
void BoosterPackOpen::ShowPicked()
{
    if (m_stage == Stage::Kept) return;
    m_showing = StartSequence([this]() -> Sequence {
        co_await m_cards->ShowAroundPicked();
        ShowInfo();
    });
}

// ---- the picked card: its description, and the bar with the buttons ----

void BoosterPackOpen::ShowInfo()
{
    if (m_stage == Stage::Picked) Enter(Stage::Deciding);
    const Booster& booster = *m_revealedBooster;
    const bool isDuplicate = CountOwned(booster) > 0;
    m_infoBox->SetBooster(booster);
    if (isDuplicate) {
        m_infoBox->GetDescription().SetText(Text("ui.shop.booster_pack.duplicateInfo"));
        m_cards->GetPicked()->AnimateInDuplicateBadge();
    }
    ShowKeepBar(booster, isDuplicate);
    OfferRepick();
    CustomActivate(m_infoBox->GetObject(), true);
    OnCardCardOpenFinished(m_revealedBooster); // an event: the player can keep the card now
}

void BoosterPackOpen::ShowKeepBar(const Booster& booster, bool isDuplicate)
{
    constexpr std::string_view Blue = "^C1882E0FF", LightBlue = "^C4BD2FFFF";
    constexpr float TextBesideCard = -200, TextWithoutCard = -343; // x

    m_respinnNode->SetActive(true);
    KillTweens(m_respinnNode->GetTransform());
    m_respinnNode->GetTransform().SetLocalPosition(BarBelowScreen);
    MoveLocalTo(m_respinnNode->GetTransform(), BarInPlace, 0.5f, Ease::OutExpo);

    // A duplicate is exchanged for dust ("blue gems"): the text says so in place of the small picture of the card.
    m_keepTextBackground->GetObject().SetActive(!isDuplicate);
    m_keepCard->GetObject().SetActive(!isDuplicate);
    m_keepBlueGemIcon->GetObject().SetActive(isDuplicate);
    m_keepText->GetTransform().SetLocalPosition({isDuplicate ? TextWithoutCard : TextBesideCard, 12, -0.1f});
    std::string text(Blue);
    if (isDuplicate) {
        const Product product = CommerceMethods::GetBoosterProduct(booster.boosterInternalName);
        const CommercePrice* dust = product ? DustPriceOf(*product) : nullptr;
        const std::string amount = std::string(LightBlue) + std::to_string(dust ? dust->amount : 0);
        text += Text("ui.shop.booster_pack.keep_info_duplicate", amount);
    } else {
        text += ToUpperCase(Text(booster.NameLocalisationKey()));
        m_keepCard->SetUpAsOwned(m_revealedBooster, BoosterMenuCard::DisplayMode::Hand);
    }
    m_keepText->SetText(text);
}

// Makes the background as wide as the text, and places the icon of dust behind the text.
void BoosterPackOpen::FitToKeepText()
{
    constexpr float Padding = 18, TextToIcon = 32;

    const Rect bounds = m_keepText->GetEstimatedBounds();
    m_keepTextBackground->SetDimensions({bounds.Width() + 2 * Padding, m_keepTextBackground->GetDimensions().y});
    const Vector3 text = m_keepText->GetTransform().GetLocalPosition();
    m_keepBlueGemIcon->GetTransform().SetLocalPosition(text + Vector3(bounds.Width() + TextToIcon, 2, 0));
}

void BoosterPackOpen::HideInfo()
{
    CustomActivate(m_infoBox->GetObject(), false);
    MoveLocalTo(m_respinnNode->GetTransform(), BarBelowScreen, 0.25f, Ease::InExpo).OnComplete(this, [this] {
        m_respinnNode->SetActive(false);
    });
}

// Each pick before this one has removed a card.
int BoosterPackOpen::CountEarlierPicks() const { return PackCards::Slots - static_cast<int>(m_cards->GetCount()); }

// Shows the button for another pick, unless no card is left to pick or the catalogue has no price for it.
void BoosterPackOpen::OfferRepick()
{
    // The catalogue has a price of its own for each further pick.
    m_currentRepickProduct = CommerceMethods::GetBoosterPackRepickProduct(CountEarlierPicks());
    const bool isOffered = !m_tutorialMode && m_cards->GetCount() > 1 && m_currentRepickProduct;
    m_respinnButtonNode->SetActive(isOffered);
    if (isOffered) SetupPriceTag(*m_currentRepickProduct, *m_respinnPrice, *m_respinnCurrencyIcon);
    SetKeepBarInteractable(m_stage == Stage::Deciding);
}

void BoosterPackOpen::SetKeepBarInteractable(bool interactable)
{
    m_keepButton->SetInteractable(interactable);
    m_respinnButton->SetInteractable(interactable);
}

// ---- keeping ----

void BoosterPackOpen::OnKeepClicked()
{
    if (m_stage == Stage::Deciding && m_keepButton->IsInteractable()) Keep();
}

// Keeps the picked card, even if the player has left the view or closes the game. To keep a card is to buy it for its
// first price, which is 0: the pack has paid for it. The answer `NotDue` means that there is nothing to keep any more,
// such as after the backend has refunded the pack.
void BoosterPackOpen::Keep()
{
    const Product product = CommerceMethods::GetBoosterProduct(m_revealedBooster->boosterInternalName);
    const UnfinishedPack unfinished;
    if (!product) { // the catalogue no longer has the card
        unfinished.Delete();
        return OnKeepAnswered(Purchases::Answer::NotDue, /*product=*/{});
    }
    Enter(Stage::Keeping);
    AllowLeavingAfterTimeout();
    SetKeepBarInteractable(false);
    Purchases::Buy(*product, PriceOf(*product), /*count=*/1,
                   [view = Ref(this), unfinished, product, booster = m_revealedBooster](Purchases::Answer answer) {
                       const bool isBought = answer == Purchases::Answer::Bought;
                       if (isBought || answer == Purchases::Answer::NotDue) unfinished.Delete();
                       if (isBought) SellIfDuplicate(*product, *booster);
                       if (view) view->OnKeepAnswered(answer, *product);
                   });
}

void BoosterPackOpen::OnKeepAnswered(Purchases::Answer answer, const CommerceProduct& product)
{
    const bool isBought = answer == Purchases::Answer::Bought;
    const bool isOver = isBought || answer == Purchases::Answer::NotDue;
    Enter(isOver ? Stage::Kept : Stage::Deciding);
    if (isOver) m_showing.Stop();             // the cards that this sequence moves are about to be destroyed
    if (isBought) OnKeepCardClicked(product); // despite its name, this event says that the card is kept
    if (!IsShown()) {
        if (isOver) Reset(); // otherwise `FinishEarlierPack` tries again after the next login
    } else if (isBought) {
        StartSequence(AnimateOut());
    } else {
        m_mayLeave = true; // the next try may fail, too
        SetKeepBarInteractable(true);
        Explain(answer, product);
        if (isOver) Hide(); // there is nothing left to keep
    }
}

// Sells the card that was just kept if the player owned it before. The inventory counts the new copy already.
void BoosterPackOpen::SellIfDuplicate(const CommerceProduct& product, const Booster& booster)
{
    const CommercePrice* dust = DustPriceOf(product);
    if (dust && CountOwned(booster) > 1)
        CommerceMethods::ConsumeProduct(product, /*amountToConsume=*/1, dust->currency, /*receiver=*/nullptr);
}

Sequence BoosterPackOpen::AnimateOut()
{
    // While the view is still appearing, there are no cards.
    if (m_cards->GetPicked()) m_cards->SendPickedToCollection();
    HideInfo();
    co_await Seconds(0.5);
    Hide();
}

// ---- picking again, which names call "respinn" ----

void BoosterPackOpen::OnRespinnClicked()
{
    if (m_stage != Stage::Deciding || !m_respinnButton->IsInteractable() || m_viewController->IsDoubleClickPending())
        return;
    const Product product = m_currentRepickProduct;
    if (!Purchases::CanAfford(PriceOf(*product), /*count=*/1)) return OpenGemRefill();
    Audio::Post("THE_BOOK_REROLL");
    // Stores the pack without the picked card: the player gives it up, even if the game ends before the answer.
    OstrelConnector::Memo memo = UnfinishedPack().Save(*m_product, /*picked=*/nullptr);
    Enter(Stage::Paying);
    AllowLeavingAfterTimeout();
    SetKeepBarInteractable(false);
    const auto answered = [this, product](Purchases::Answer answer) { OnRepickAnswered(answer, *product); };
    Purchases::Buy(*product, PriceOf(*product), /*count=*/1, WhileAlive(this, answered), std::move(memo));
}

void BoosterPackOpen::OnRepickAnswered(Purchases::Answer answer, const CommerceProduct& product)
{
    const bool isBought = answer == Purchases::Answer::Bought;
    Enter(isBought ? Stage::Paid : Stage::Deciding);
    if (isBought) return ResumeOrReopen();
    if (!IsShown()) return Keep(); // the player has left, and gets the card that was picked before
    SetKeepBarInteractable(true);
    if (answer == Purchases::Answer::TooLittleMoney)
        OpenGemRefill();
    else
        Explain(answer, product);
}

Sequence BoosterPackOpen::DealAgain()
{
    HideInfo();
    co_await m_cards->DealAgain();
    Enter(Stage::Dealt);
}
