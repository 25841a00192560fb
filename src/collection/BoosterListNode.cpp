/*
 * Fills one cell of a card list with a background, a name and, in a tournament, the sign or price
 * that suits the card. Setup stores the card with its id and rarity; ShowTournament and
 * UpdateRecharge work from these. The owner of the cell calls AttachCard and SetTitle itself.
 * Setup may run again for another card, and NoSelection then leaves the sign and price untouched.
 */
#include "collection/BoosterListNode.h"

#include "menus/BoosterMenuCard.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/BoosterLoader.h"
#include "services/tournaments/TournamentMethods.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(BoosterListNode)

namespace {

constexpr float TextScale = 0.8f;

void SetVisible(const Ref<SceneObject>& part, bool visible)
{
    if (part) part->SetActive(visible);
}

} // namespace

void BoosterListNode::OnStart()
{
    // The card is looked up at the click, so a cell that was set up again reports its current
    // card. Setup must have run before that.
    if (m_uiItem) m_uiItem->OnClick.Add(this, [this] { OnClickInfo(*m_boosterCard); });
}

void BoosterListNode::AttachCard(BoosterMenuCard& card) const
{
    card.GetObject().SetParent(&m_cardPlace->GetObject(), KeptTransform::Local);
    card.GetTransform().SetLocalPosition({0, 0, -1});
    card.GetTransform().SetLocalEulerAngles({0, 0, 0});
    card.UpdateOrignalPosition(); // effects that move the card bring it back here
}

void BoosterListNode::Setup(BoosterSelectType selectType, BoosterMenuCard& boosterCard,
                            std::string_view backgroundSprite, bool hideInfoButton)
{
    m_selectType = selectType;
    m_boosterCard = boosterCard;
    // ShowTournament reads the card, id and rarity, so they are stored before the branch below.
    m_boosterId = boosterCard.GetBooster()->boosterInternalName;
    m_rarity = boosterCard.GetBooster()->rariry;
    if (m_uiItem) m_uiItem->GetObject().SetActive(!hideInfoButton);
    m_background->SetSprite(backgroundSprite);
    if (selectType == BoosterSelectType::Tournament) return ShowTournament();
    if (selectType == BoosterSelectType::NoSelection) return; // the cell stays as in its template
    SetVisible(m_infinitySymbol, false);
    SetVisible(m_recharge, false);
}

void BoosterListNode::ShowTournament()
{
    const bool isUnlimited = BoosterLoader::Instance()->IsStartBooster(m_boosterId);
    // A start booster is never asked for its lock, so the sign and the price can't show together.
    const bool isLocked = !isUnlimited && TournamentMethods::IsBoosterLocked(*m_boosterCard->GetBooster());
    SetVisible(m_infinitySymbol, isUnlimited);
    SetVisible(m_recharge, isLocked);
    if (!isLocked || !m_recharge) return;
    m_rechagePrice->SetText(std::to_string(TournamentMethods::CostOfRecharge(m_rarity)));
    m_rechargeTitle->SetText(Text("tournament.unlock.booster"));
}

void BoosterListNode::HideRecharge()
{
    SetVisible(m_recharge, false);
    if (m_uiItem) m_uiItem->GetObject().SetActive(false); // the info button
}

// Hides the price if this cell shows the card that was recharged.
void BoosterListNode::UpdateRecharge(std::string_view boosterId)
{
    if (m_boosterId == boosterId) SetVisible(m_recharge, false);
}

// Fits the name into two lines: a long first word is broken at its hyphen, or the text is made narrower.
void BoosterListNode::SetTitle(std::string_view key)
{
    std::string name = ToUpperCase(Text(key));
    const std::string firstWord = name.substr(0, name.find(' '));
    m_boosterName->SetWrapWidth(0); // measures unwrapped lines
    m_boosterName->SetScale({TextScale, TextScale, 1});
    const auto measure = [&](std::string_view text) { return m_boosterName->GetEstimatedBounds(text).Width(); };
    float width = measure(firstWord);
    const size_t hyphen = firstWord.find('-');
    if (width >= m_nameWidth && hyphen != std::string::npos) {
        width = measure(firstWord.substr(0, hyphen));
        // The first word begins the name, so its index fits both. The hyphen stays on the upper
        // line.
        name.insert(hyphen + 1, "\n");
    }
    // Makes a long word narrower, and a little more than it needs.
    const float scale = width >= m_nameWidth ? TextScale - (1 - m_nameWidth / width) - 0.01f : TextScale;
    // With room for 160 and a word 200 wide, x becomes 0.8 - (1 - 0.8) - 0.01 = 0.59. The height
    // stays at 0.8.
    m_boosterName->SetScale({scale, TextScale, 1});
    m_boosterName->SetWrapWidth(m_nameWidth);
    m_boosterName->SetText(name);
    constexpr float FirstScale = 0.75f;
    constexpr int MaxTries = 30;
    // Further words can still wrap onto a third line. The search then starts anew at 0.75,
    // whatever scale was found above.
    if (m_boosterName->GetLineCount() > 2) ScaleDownUntilFitsOnTwoRows(name, FirstScale, MaxTries);
}

void BoosterListNode::ScaleDownUntilFitsOnTwoRows(std::string_view boosterName, float scaleX, int tries)
{
    constexpr float Step = 0.03f;

    m_boosterName->SetText(boosterName);
    m_boosterName->SetScale({scaleX, TextScale, 1});
    // Goes from 0.75 to 0.72, 0.69 and so on until two lines are enough. The limit on tries ends
    // the loop for a name that never fits.
    while (tries-- > 0 && m_boosterName->GetLineCount() > 2)
        m_boosterName->SetScale({scaleX -= Step, TextScale, 1});
}
