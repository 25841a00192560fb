#pragma once

#include "menus/BoosterMenuCard.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class BoosterListNode;
class FixedLayout;
class SlicedSprite;
class TextMesh;

// A section of the list of cards: a heading with cards below it. The cards come from a pool, and return there when the
// section gets new ones.
class BoosterSectionCell : public Component {
public:
    using Boosters = std::vector<std::shared_ptr<const Booster>>;

    Event<BoosterMenuCard&> OnClickCell;

    // `duplicatesVisible`: whether the panel that sells duplicates is shown. The section of the owned cards then leaves
    // room for it.
    void SetUpCell(const Boosters& boosters, std::string_view headerTitle, bool duplicatesVisible);
    // Returns the cards, not their cells.
    const std::vector<Ref<BoosterMenuCard>>& GetAllBoosterCells() const { return m_boosters; }
    float GetHeight() const { return m_height; }

private:
    void ReturnCards();
    void AddCard(const std::shared_ptr<const Booster>& booster);
    void OnCellClicked(BoosterMenuCard& card) { OnClickCell(card); }

    Ref<FixedLayout> m_fixedLayout;
    Ref<SlicedSprite> m_background;
    Ref<TextMesh> m_headerTitle;
    float m_header = 90; // height of the heading
    float m_bottomPadding = 10;
    float m_backgroundExtraPadding = 10; // how much higher the background is than the cards
    Ref<SceneObject> m_cardTemplate;
    Ref<SceneObject> m_rowTemplate; // the cell of one card
    float m_cardScale = 0.5f;
    Vector3 m_boosterLayoutPosition{0, -90, 0}; // of `m_fixedLayout`, if no duplicates are for sale
    bool m_boostersUserOwnsSection = false;     // whether this is the section of the owned cards
    std::string m_graySpriteName = "grey_cell_alone_gradient_background";
    std::string m_greenSpriteName = "green_cell_alone_gradient_background";
    float m_heightOfDuplicates = 150; // of the panel that sells duplicates

    std::vector<Ref<BoosterMenuCard>> m_boosters;
    std::vector<Ref<BoosterListNode>> m_cells; // one for each card
    float m_height = 0;
    PUBLISH(BoosterSectionCell, Component, m_fixedLayout, m_background, m_headerTitle, m_header, m_bottomPadding,
            m_backgroundExtraPadding, m_cardTemplate, m_rowTemplate, m_cardScale, m_boosterLayoutPosition,
            m_boostersUserOwnsSection, m_graySpriteName, m_greenSpriteName, m_heightOfDuplicates)
};
