#pragma once

#include "platform/objects/Component.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class BoosterMenuCard;
class BoosterSectionCell;
class CardInfoPopup;
class ScrollRectWithBounce;
class SellAllDuplicates;
class TextMesh;
struct Booster;

// The page with all cards: first those that the player owns, then those that can be found, then those of later levels.
class BoosterView : public Component {
public:
    ScrollRectWithBounce& GetScrollRect() const { return *m_scrollArea; }
    BoosterMenuCard* GetCardInListWithName(std::string_view boosterName) const; // null if the list lacks the card
    void ShowCardDescription(BoosterMenuCard& card); // closes the popup instead if it is open

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    using Boosters = std::vector<std::shared_ptr<const Booster>>;

    void Refresh();
    Sequence RefreshWhenPossible();
    void RefreshList();
    std::map<int, Boosters> SortIntoSections() const;
    std::string HeaderOf(int section, size_t cards) const;
    BoosterSectionCell& GetOrAddSection(size_t index);
    void ShowRarityLegend();

    Ref<SceneObject> m_sectionTemplate;
    Ref<BoosterSectionCell> m_allBoostersTransform; // the section of the owned cards
    Ref<ScrollRectWithBounce> m_scrollArea;         // moves `m_scrollViewContent`
    Ref<CardInfoPopup> m_cardDescriptionPopup;
    Ref<SceneObject> m_scrollViewContent;
    Ref<TextMesh> m_boosterRarityDescription;
    Ref<SellAllDuplicates> m_sellAllDuplicates;
    float m_topHeader = 100; // the free height above the first section

    std::vector<Ref<BoosterSectionCell>> m_boosterGridPool; // the sections below the owned cards
    int32_t m_cardsOwned = 0;                               // as of the last time when the list was filled
    RunningSequence m_refresh;
    PUBLISH(BoosterView, Component, m_sectionTemplate, m_allBoostersTransform, m_scrollArea, m_cardDescriptionPopup,
            m_scrollViewContent, m_boosterRarityDescription, m_sellAllDuplicates, m_topHeader)
};
