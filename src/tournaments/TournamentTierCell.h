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

// Shows a tier of a tournament: its highest prize, and what it costs to enter. For the tier of the player's run, shows
// their wins and losses, too.
class TournamentTierCell : public Component {
public:
    Event<const TournamentTier&> OnTournamentTierEnter;
    // Raised instead of `OnTournamentTierEnter` if the button no longer shows what entering costs: the player's run may
    // have ended on another device, or the last day to enter has passed.
    Event<> OnOutdated;

    void SetupCell(std::shared_ptr<const Tournament> tournament, const TournamentTier& tier);
    float GetHeight() const { return m_height; }

protected:
    void OnStart() override;

private:
    void Enter();
    std::optional<int64_t> GetFee() const; // empty if the player's run is in this tier
    void ShowName();
    void ShowFee(bool isLocked); // locked while the player's run is in another tier
    void SetButtonAsFreeEntry(bool isLocked);
    void SetButtonEntryFree(int64_t amount, int32_t currency); // shows the fee, despite its name
    void ShowPrizes();
    void ShowRun();

    Ref<Sprite> m_lantern; // optional
    Ref<TextMesh> m_name;  // optional
    Ref<TextMesh> m_entryFeeText;
    Ref<Sprite> m_currencySprite;
    Ref<TextMesh> m_entryFeeTextDisabled;
    Ref<Sprite> m_currencySpriteDisabled;
    Ref<ButtonStateDisplay> m_buttonState;
    Ref<ClickableItem> m_infoButton; // optional
    Ref<ClickableItem> m_enterButton;
    Ref<SceneObject> m_prizeEntry; // template of a prize
    Ref<SceneObject> m_prizeEntryParent;
    Ref<LayoutController> m_fixedLayout;
    Ref<TextMesh> m_centeredTitle; // shown instead of the fee if entering is free, or the player's run is in this tier
    Ref<TextMesh> m_disabledCenterTitle; // shown instead of `m_centeredTitle` while the button is disabled
    Ref<SceneObject> m_priceLabel;
    Ref<SceneObject> m_disabledPrice;
    std::vector<Ref<Sprite>> m_spritesToColorCode;
    bool m_dontChangeColors = false; // keeps the template's colours

    // Only in the template for the tier of the player's run.
    Ref<SceneObject> m_lossMark; // template of a place for a loss; its first child is shown once the match is lost
    Ref<TextMesh> m_currentWin;
    Ref<TextMesh> m_winsWord; // optional
    Ref<FixedLayout> m_lossLayout;

    std::vector<ScaleHelper> m_specialScales; // of the prizes' pictures that need another size than the template's
    float m_height = 170;

    std::shared_ptr<const Tournament> m_tournament;
    const TournamentTier* m_tier = nullptr; // part of `m_tournament`
    std::optional<int64_t> m_shownFee;      // the fee that the button shows
    PUBLISH(TournamentTierCell, Component, m_lantern, m_name, m_entryFeeText, m_currencySprite, m_entryFeeTextDisabled,
            m_currencySpriteDisabled, m_buttonState, m_infoButton, m_enterButton, m_prizeEntry, m_prizeEntryParent,
            m_fixedLayout, m_centeredTitle, m_disabledCenterTitle, m_priceLabel, m_disabledPrice, m_spritesToColorCode,
            m_dontChangeColors, m_lossMark, m_currentWin, m_winsWord, m_lossLayout, m_specialScales, m_height)
};
