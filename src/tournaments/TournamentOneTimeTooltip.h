#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "services/tournaments/TournamentReward.h"

class ButtonStateDisplay;
class ClickableItem;
class SlicedSprite;
class Sprite;
class TextMesh;
class TilebackLoader;

// The bubble above a chest of the run, which shows what is in the chest. It either has a button to collect the
// contents, or closes at the next touch.
class TournamentOneTimeTooltip : public Component {
public:
    Event<> OnCollectClicked;

    // `position` is the chest's, relative to the bubble's parent. With `claimOneTime`, the bubble has the button.
    void ShowOneTimeReward(const TournamentRewards& oneTimes, Vector3 position, bool animate, bool claimOneTime);
    void Hide(bool animate = true);
    bool IsVisible() const { return visible; }

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override { visible = m_isAnimating = false; }

private:
    void PointAt(float chestX);
    void CreatePrizeEntry(const TournamentReward& reward, bool isOneOfMany);
    void ShowTileBack(const TournamentReward& reward, bool isOneOfMany);

    // If the chest contains one thing, the group for its kind is shown: money, a tile back or a card.
    Ref<SceneObject> m_onePrizeCurrency;
    Ref<Sprite> m_oneCurrencySprite;
    Ref<TextMesh> m_oneCurrencyAmount;
    Ref<SceneObject> m_onePrizeTileBack;
    Ref<TilebackLoader> m_oneTileLoader;
    Ref<SceneObject> m_onePrizeCard;
    Ref<Sprite> m_oneCardSprite;
    Ref<TextMesh> m_oneCardDescription;
    // If the chest contains several things, this group is shown. It has room for a tile back and one other prize.
    Ref<SceneObject> m_multiplePrizes;
    Ref<Sprite> m_multipleSprite;
    Ref<TextMesh> m_multipleDescription;
    Ref<TilebackLoader> m_multipleTile;
    Ref<TextMesh> m_multipleTileDescription;
    Ref<ButtonStateDisplay> m_collectButton;
    Ref<ClickableItem> m_collect;
    Ref<SlicedSprite> m_background; // only its width is used, to keep the bubble on the page
    Ref<Transform> m_tip;           // the bubble's pointer
    Ref<SlicedSprite> m_plate;      // the visible background; taller with the button
    Ref<Transform> m_prizes;
    bool visible = false;
    bool m_isAnimating = false;
    bool m_claimMode = true; // whether the button is shown
    PUBLISH(TournamentOneTimeTooltip, Component, m_onePrizeCurrency, m_oneCurrencySprite, m_oneCurrencyAmount,
            m_onePrizeTileBack, m_oneTileLoader, m_onePrizeCard, m_oneCardSprite, m_oneCardDescription,
            m_multiplePrizes, m_multipleSprite, m_multipleDescription, m_multipleTile, m_multipleTileDescription,
            m_collectButton, m_collect, m_background, m_tip, m_plate, m_prizes)
};
