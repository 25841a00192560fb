#pragma once

#include "platform/objects/Component.h"
#include "tournaments/PrizeRow.h"

class ClickableItem;
class LayoutController;
class SlicedSprite;
class TextMesh;
struct Tournament;
struct TournamentTier;

// What a number of wins is worth: the prize for ending with it, and what is given for it once a year.
class TournamentPrizeLadderCell : public Component {
public:
    void SetUpCell(int32_t win, const Tournament& tournament, const TournamentTier& tier);

protected:
    void OnStart() override;

private:
    void ShowOneTimes(const TournamentRewards& rewards);
    void ShowInfo();

    Ref<TextMesh> m_winText;
    Ref<SceneObject> m_prizeEntry; // templates
    Ref<SceneObject> m_tileBackEntry;
    Ref<SceneObject> m_prizeEntryParent;
    Ref<LayoutController> m_fixedLayout;
    Ref<SceneObject> m_prizeEntryParentOneTime;
    Ref<LayoutController> m_fixedLayoutOneTime;
    Ref<SceneObject> m_oneTimes; // with their background
    Ref<SlicedSprite> m_normalBackground;
    Ref<ClickableItem> m_infoUiItem; // may be missing
    PrizeRow m_prizeCells;
    PrizeRow m_prizeOneTimes;
    int32_t m_win = 0;
    PUBLISH(TournamentPrizeLadderCell, Component, m_winText, m_prizeEntry, m_tileBackEntry, m_prizeEntryParent,
            m_fixedLayout, m_prizeEntryParentOneTime, m_fixedLayoutOneTime, m_oneTimes, m_normalBackground,
            m_infoUiItem)
};
