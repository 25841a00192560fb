#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/boosters/BoosterHelper.h"

#include <string>
#include <string_view>

class BoosterMenuCard;
class ClickableItem;
class SceneObject;
class Sprite;
class TextMesh;

// The cell of a card in a list. Below the card it shows the card's name; in a tournament also the price for playing a
// used card again, or a sign on cards that can be played without limit.
class BoosterListNode : public Component {
public:
    Event<BoosterMenuCard&> OnClickInfo;

    void Setup(BoosterSelectType selectType, BoosterMenuCard& boosterCard, std::string_view backgroundSprite,
               bool hideInfoButton);
    void SetTitle(std::string_view key);
    void HideRecharge(); // also hides the info button
    // Call this on all cells when a card was recharged: the cell of that card then hides the price of the recharge.
    void UpdateRecharge(std::string_view boosterId);
    template <class Subscriber, class Class>
    void AddListenerIfNotAdded(Subscriber* subscriber, void (Class::*handler)(BoosterMenuCard&))
    {
        OnClickInfo.Remove(subscriber, handler);
        OnClickInfo.Add(subscriber, handler);
    }

    // Makes the card a child of this cell.
    void AttachCard(BoosterMenuCard& card) const;

protected:
    void OnStart() override;

private:
    void ShowTournament();
    void ScaleDownUntilFitsOnTwoRows(std::string_view boosterName, float scaleX, int tries);

    Ref<Transform> m_cardPlace; // the parent of the card
    Ref<TextMesh> m_boosterName;
    float m_nameWidth = 160;     // of the room for the name
    Ref<SceneObject> m_recharge; // shows the next two texts; all three may be missing
    Ref<TextMesh> m_rechagePrice;
    Ref<TextMesh> m_rechargeTitle;
    Ref<SceneObject> m_infinitySymbol; // marks cards that can be played without limit; may be missing
    Ref<ClickableItem> m_uiItem;       // the info button; may be missing
    Ref<Sprite> m_background;

    BoosterSelectType m_selectType = BoosterSelectType::Classic;
    Ref<BoosterMenuCard> m_boosterCard;
    std::string m_boosterId;
    RarityLevel m_rarity = RarityLevel::Common;
    PUBLISH(BoosterListNode, Component, m_cardPlace, m_boosterName, m_nameWidth, m_recharge, m_rechagePrice,
            m_rechargeTitle, m_infinitySymbol, m_uiItem, m_background)
};
