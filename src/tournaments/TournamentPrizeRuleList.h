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

// The rules of a tournament, and all that can be won in it. Set it up, then push `ViewNames::TournamentPrizeLadder`.
class TournamentPrizeRuleList : public Component {
public:
    void SetUpPrizeLadder(const Tournament& tournament, const TournamentTier& tier);
    // Sets up the list of the current scene, and pushes it.
    static void Open(const Tournament& tournament, const TournamentTier& tier);

protected:
    void OnStart() override;

private:
    void ShowTopPrize(const TournamentRewards& rewards);
    TournamentPrizeLadderCell& GetRow(int32_t win);

    Ref<TextMesh> m_rulesText;
    Ref<TextMesh> m_topPrizeText;
    Ref<SceneObject> m_prizeEntry; // templates
    Ref<SceneObject> m_tileBackEntry;
    Ref<SceneObject> m_firstRow;
    Ref<SceneObject> m_row;
    Ref<SceneObject> m_prizeEntryParent;
    Ref<LayoutController> m_fixedLayout;
    Ref<ClickableItem> m_closeButton;
    Ref<ScrollRectWithBounce> m_scrollRect;
    Ref<SceneObject> m_scrollRectContent;
    float m_padding = 10;
    float m_topPadding = 400;
    PrizeRow m_topPrizeCells;
    std::vector<Ref<TournamentPrizeLadderCell>> m_prizeLadderCells; // from the first win on
    PUBLISH(TournamentPrizeRuleList, Component, m_rulesText, m_topPrizeText, m_prizeEntry, m_tileBackEntry, m_firstRow,
            m_row, m_prizeEntryParent, m_fixedLayout, m_closeButton, m_scrollRect, m_scrollRectContent, m_padding,
            m_topPadding)
};
