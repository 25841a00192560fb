#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <cstdint>
#include <memory>

class BoosterCardEffects;
class BoxCollider;
class ClickableItem;
class DraggableObject;
class ExecutableBooster;
class GamePlayer;
class LocalLerpToPosition;
class LockedBoosterEffect;
class Sprite;
class VelocityAngler;
struct Booster;

// `InRack`: the card can be played. `Activated`: it was played.
enum class BoosterCardState : int32_t { InRack = 0, Activated = 1 };

// A booster card on the match screen. The player taps or holds it to read what it does, and drags it onto the board to
// play it. A `BoosterCardManager` arranges the cards of a hand.
class BoosterCard : public Component {
public:
    Event<BoosterCard&> BoosterActivated; // dropped on the board
    Event<BoosterCard&> BoosterCanceled;  // dropped elsewhere; it has to return to its place

    void SetUp(std::shared_ptr<ExecutableBooster> record, GamePlayer& player);

    const std::shared_ptr<ExecutableBooster>& GetExecutableBooster() const { return m_executableBooster; }
    void SetExecutableBooster(std::shared_ptr<ExecutableBooster> record) { m_executableBooster = std::move(record); }
    const std::shared_ptr<const Booster>& GetBooster() const { return m_booster; }
    BoosterCardEffects& GetCardEffect() const { return *m_cardEffects; }
    BoxCollider* GetCardCollider() const { return m_collider.Get(); }
    bool IsLocalPlayer() const;

    // ---- played, locked, playable again ----

    bool IsActivated() const { return m_state == BoosterCardState::Activated; }
    // Mark the card as played, or as playable again. Neither runs the booster or stops it.
    void SetBoosterAsActivated();
    void SetBoosterNotActivated();
    bool IsLocked() const { return m_locked; }
    // `delay`: seconds until the card that causes the lock can be seen. This card turns grey a second after that.
    void LockBooster(bool lock, float delay = 0);
    // Locks the card until the turn with that index begins.
    void LockUntil(int32_t turn, float delay = 0);
    // Shows the padlock of a locked card.
    void ActivateBoosterModifier();

    // ---- its place in the hand, in the hand's local space ----

    // Where the card rests in the fan, at scale 1. Whatever moves the card must bring it back there.
    void SetCardRestPosition(Vector3 position) { m_cardRestPosition = position; }
    Vector3 GetCardRestPosition() const { return m_cardRestPosition; }
    Vector3 GetCardRestRotation() const { return m_cardRestRotation; }
    // Sets the card's place in the fan and moves it there. A card that is picked up or being played follows later.
    void ArrangeCard(Vector3 position, Vector3 rotation, float delay, float duration);
    // Ends the card's own movement, before something else moves it.
    void StopMoving();
    // False while the card is hidden, appearing or being played.
    bool IsInFan() const;
    void FlipFace(bool faceDown, float duration);
    bool IsFaceDown() const { return m_isFaceDown; }
    // Returns the local scale that gives the card this size, where 1 is the size of a card in the local player's hand.
    // The other player's hand has a scale of its own.
    float LocalScaleForSize(float size) const;
    // Adds `offset` to the sorting order of every part of the card.
    void SetSortingOrder(int offset);

    // ---- effects ----

    // Burns the card, which then returns to the hand.
    void PlayActivationEffect(float delay);
    // Burns the card, which then disappears.
    void DiscardBooster();
    // Let a new card appear in the middle of the screen, at `x`.
    void PlayMaterializeEffect(float delay, float x);
    void PlayMaterializeOpponentEffect(float delay, float x);
    // Turns over a card of the other player that flies to the middle of the screen, marks it as played and burns it.
    void RevealCard();

    // ---- its tooltip ----

    void ShowToolTip();
    // Puts the card back into its place. Called when its tooltip is hidden.
    void HideToolTipOnCard();

    // ---- touches ----

    bool IsBeingDragged() const;
    // Whether the player is dragging the card or reading its tooltip. Afterwards it goes back to its place by itself.
    bool IsPickedUp() const { return m_tooltipVisibleOnCard || IsBeingDragged(); }

private:
    void CardClicked();
    void OnDragCardStart();
    void OnDragCardUpdate(Vector3 position);
    void OnDragCardEnd();
    bool IsCardOverBoard(Vector3 position) const;
    void MoveWith(Vector3 finger);
    bool CanBePlayed() const;
    void ExplainRefusal() const;
    void ActivateBooster();
    void SetInRack();
    Vector3 RaisedPosition() const;
    void AnimateCardNudge();
    void AnimateCardDown();
    void Appear(float x);
    void OnEffectComplete(BoosterCard&) { m_isOutsideFan = false; }

    Ref<Sprite> m_meshRender; // the picture
    Ref<ClickableItem> m_uiItem;
    Ref<DraggableObject> m_draggable;
    Ref<LocalLerpToPosition> m_lerpController; // lets the card follow the finger
    Vector3 m_dragOffset{0, 0, 0};             // of the card from the finger
    Ref<Transform> m_flipNode;                 // rotates to show the card's face or back
    Ref<BoosterCardEffects> m_cardEffects;
    Ref<BoxCollider> m_collider;
    Ref<VelocityAngler> m_velocityAngler;
    Ref<LockedBoosterEffect> m_lockNodeTemplate;
    float m_scaleValue = 1.33f;      // size of a raised or dragged card, relative to one in the hand
    float m_holdDelayToolTip = 0.2f; // seconds until a card that is held shows its tooltip

    std::shared_ptr<ExecutableBooster> m_executableBooster;
    std::shared_ptr<const Booster> m_booster;
    Ref<GamePlayer> m_player;
    BoosterCardState m_state = BoosterCardState::InRack;
    bool m_locked = false;
    Ref<LockedBoosterEffect> m_lockNode;
    bool m_isFaceDown = false;
    Vector3 m_cardRestPosition{0, 0, 0};
    Vector3 m_cardRestRotation{0, 0, 0};
    bool m_tooltipVisibleOnCard = false;
    bool m_isCardAnimating = false; // while it is raised to show its tooltip, or lowered again
    bool m_isOutsideFan = false;    // while it appears or is being played

    bool m_isDragging = false; // the finger has moved the card, so lifting it is no tap
    bool m_dropedOverBoard = false;
    bool m_dragStartValid = false; // whether `m_dragStartPosition` is that of the current drag
    Vector3 m_dragStartPosition{0, 0, 0};
    double m_time = 0; // when the touch began, in seconds
    PUBLISH(BoosterCard, Component, m_meshRender, m_uiItem, m_draggable, m_lerpController, m_dragOffset, m_flipNode,
            m_cardEffects, m_collider, m_velocityAngler, m_lockNodeTemplate, m_scaleValue, m_holdDelayToolTip)
};
