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

// The cell of a card in a list: its name, and in a tournament whether it can be played again, and for which price.
class BoosterListNode : public Component {
public:
    Event<BoosterMenuCard&> OnClickInfo;

    void Setup(BoosterSelectType selectType, BoosterMenuCard& boosterCard, std::string_view backgroundSprite,
               bool hideInfoButton);
    void SetTitle(std::string_view key);
    void HideRecharge(); // and the info button
    void UpdateRecharge(std::string_view boosterId);
    template <class Subscriber, class Class>
    void AddListenerIfNotAdded(Subscriber* subscriber, void (Class::*handler)(BoosterMenuCard&))
    {
        OnClickInfo.Remove(subscriber, handler);
        OnClickInfo.Add(subscriber, handler);
    }

    // Puts the card in its place.
    void Hold(BoosterMenuCard& card) const;

protected:
    void OnStart() override;

private:
    void ShowTournament();
    void ScaleDownUntilFitsOnTwoRows(std::string_view boosterName, float scaleX, int tries);

    Ref<Transform> m_cardPlace;
    Ref<TextMesh> m_boosterName;
    float m_nameWidth = 160;
    Ref<SceneObject> m_recharge; // this and the next ones may be missing
    Ref<TextMesh> m_rechagePrice;
    Ref<TextMesh> m_rechargeTitle;
    Ref<SceneObject> m_infinitySymbol;
    Ref<ClickableItem> m_uiItem;
    Ref<Sprite> m_background;

    BoosterSelectType m_selectType = BoosterSelectType::Classic;
    Ref<BoosterMenuCard> m_boosterCard;
    std::string m_boosterId;
    RarityLevel m_rarity = RarityLevel::Common;
    PUBLISH(BoosterListNode, Component, m_cardPlace, m_boosterName, m_nameWidth, m_recharge, m_rechagePrice,
            m_rechargeTitle, m_infinitySymbol, m_uiItem, m_background)
};
