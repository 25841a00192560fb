#pragma once

#include "platform/objects/Component.h"
#include "tournaments/PrizeRow.h"

class ClickableItem;
class LayoutController;
class ScrollRectWithBounce;
class TextMesh;
class TournamentPrizeLadderCell;
struct Tournament;
struct TournamentTier;

// Shows the rules of a tournament, and all prizes of one of its tiers.
class TournamentPrizeRuleList : public Component {
public:
    // Sets up the list of the current scene, and pushes its view.
    static void Open(const Tournament& tournament, const TournamentTier& tier);
    void SetUpPrizeLadder(const Tournament& tournament, const TournamentTier& tier);

protected:
    void OnStart() override;

private:
    void ShowTopPrize(const TournamentRewards& rewards);
    TournamentPrizeLadderCell& GetOrAddRow(int32_t win);

    Ref<TextMesh> m_rulesText;
    Ref<TextMesh> m_topPrizeText;

    // Templates.
    Ref<SceneObject> m_prizeEntry;
    Ref<SceneObject> m_tileBackEntry;
    Ref<SceneObject> m_firstRow; // for one win
    Ref<SceneObject> m_row;      // for each other number of wins

    Ref<SceneObject> m_prizeEntryParent;
    Ref<LayoutController> m_fixedLayout;
    Ref<ClickableItem> m_closeButton;
    Ref<ScrollRectWithBounce> m_scrollRect;
    Ref<SceneObject> m_scrollRectContent;
    float m_padding = 10;     // between rows
    float m_topPadding = 400; // above the first row
    PrizeRow m_topPrizeCells;
    std::vector<Ref<TournamentPrizeLadderCell>> m_prizeLadderCells; // one for each number of wins, from 1 on
    PUBLISH(TournamentPrizeRuleList, Component, m_rulesText, m_topPrizeText, m_prizeEntry, m_tileBackEntry, m_firstRow,
            m_row, m_prizeEntryParent, m_fixedLayout, m_closeButton, m_scrollRect, m_scrollRectContent, m_padding,
            m_topPadding)
};
