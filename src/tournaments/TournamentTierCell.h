#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/tournaments/TournamentConfig.h"
#include "services/tournaments/TournamentReward.h"

#include <memory>
#include <optional>
#include <vector>

class ButtonStateDisplay;
class ClickableItem;
class FixedLayout;
class LayoutController;
class Sprite;
class TextMesh;

// One ladder of prizes: what can be won in it at the most, and what it costs to enter. The player's own also tells how
// far they have come.
class TournamentTierCell : public Component {
public:
    Event<const TournamentTier&> OnTournamentTierEnter;
    // Raised instead if the button no longer shows what entering costs: the run may have ended on another device, or
    // the last day to enter has passed.
    Event<> OnOutdated;

    void SetupCell(std::shared_ptr<const Tournament> tournament, const TournamentTier& tier);
    float GetHeight() const { return m_height; }

protected:
    void OnStart() override;

private:
    void Enter();
    std::optional<int64_t> GetFee() const;
    void ShowName();
    void ShowFee(bool isLocked);
    void SetButtonAsFreeEntry(bool isLocked);
    void SetButtonEntryFree(int64_t amount, int32_t currency);
    void ShowPrizes();
    void ShowRun();

    Ref<Sprite> m_lantern; // these two may be missing
    Ref<TextMesh> m_name;
    Ref<TextMesh> m_entryFeeText;
    Ref<Sprite> m_currencySprite;
    Ref<TextMesh> m_entryFeeTextDisabled;
    Ref<Sprite> m_currencySpriteDisabled;
    Ref<ButtonStateDisplay> m_buttonState;
    Ref<ClickableItem> m_infoButton; // may be missing
    Ref<ClickableItem> m_enterButton;
    Ref<SceneObject> m_prizeEntry; // a template
    Ref<SceneObject> m_prizeEntryParent;
    Ref<LayoutController> m_fixedLayout;
    Ref<TextMesh> m_centeredTitle;
    Ref<TextMesh> m_disabledCenterTitle;
    Ref<SceneObject> m_priceLabel;
    Ref<SceneObject> m_disabledPrice;
    std::vector<Ref<Sprite>> m_spritesToColorCode;
    bool m_dontChangeColors = false;
    Ref<SceneObject> m_lossMark; // a template; this and what follows only in the player's own
    Ref<TextMesh> m_currentWin;
    Ref<TextMesh> m_winsWord; // may be missing
    Ref<FixedLayout> m_lossLayout;
    std::vector<ScaleHelper> m_specialScales;
    float m_height = 170;

    std::shared_ptr<const Tournament> m_tournament;
    const TournamentTier* m_tier = nullptr; // of that tournament
    std::optional<int64_t> m_shownFee;
    PUBLISH(TournamentTierCell, Component, m_lantern, m_name, m_entryFeeText, m_currencySprite, m_entryFeeTextDisabled,
            m_currencySpriteDisabled, m_buttonState, m_infoButton, m_enterButton, m_prizeEntry, m_prizeEntryParent,
            m_fixedLayout, m_centeredTitle, m_disabledCenterTitle, m_priceLabel, m_disabledPrice, m_spritesToColorCode,
            m_dontChangeColors, m_lossMark, m_currentWin, m_winsWord, m_lossLayout, m_specialScales, m_height)
};
