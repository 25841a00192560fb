#pragma once

#include "platform/objects/Component.h"
#include "tournaments/PrizeRow.h"

class ClickableItem;
class LayoutController;
class SlicedSprite;
class TextMesh;
struct Tournament;
struct TournamentTier;

// A row of the list of prizes: shows the prize of a run that ends with a certain number of wins, and the one-time
// rewards that each player gets once a year for reaching that number.
class TournamentPrizeLadderCell : public Component {
public:
    void SetUpCell(int32_t win, const Tournament& tournament, const TournamentTier& tier);

protected:
    void OnStart() override;

private:
    void ShowOneTimes(const TournamentRewards& rewards);
    void ShowInfo();

    Ref<TextMesh> m_winText;
    Ref<SceneObject> m_prizeEntry;    // template
    Ref<SceneObject> m_tileBackEntry; // template
    Ref<SceneObject> m_prizeEntryParent;
    Ref<LayoutController> m_fixedLayout;
    Ref<SceneObject> m_prizeEntryParentOneTime;
    Ref<LayoutController> m_fixedLayoutOneTime;
    Ref<SceneObject> m_oneTimes; // the one-time rewards and their background; optional
    Ref<SlicedSprite> m_normalBackground;
    Ref<ClickableItem> m_infoUiItem; // optional
    PrizeRow m_prizeCells;
    PrizeRow m_prizeOneTimes;
    int32_t m_win = 0; // the number of wins that brings these prizes
    PUBLISH(TournamentPrizeLadderCell, Component, m_winText, m_prizeEntry, m_tileBackEntry, m_prizeEntryParent,
            m_fixedLayout, m_prizeEntryParentOneTime, m_fixedLayoutOneTime, m_oneTimes, m_normalBackground,
            m_infoUiItem)
};
