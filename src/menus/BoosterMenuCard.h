#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "services/boosters/BoosterEnums.h"

#include <memory>
#include <string_view>
#include <utility>

class BoosterCardFrameRarityEffect;
class ClickableItem;
class SceneObject;
class Sprite;
class TextMesh;
struct Booster;

// A booster card as the menus show it: what it costs, and whether the player owns it, has just unlocked it or has
// chosen it.
class BoosterMenuCard : public Component {
public:
    // Where the card is shown. Only `List` and, despite its name, `PopupNoBadge` mark new cards. `PopupNoBadge` also
    // keeps the title and the frame as they are.
    enum class DisplayMode { Hand = 0, List = 1, Popup = 2, Reveal = 3, PopupNoBadge = 4 };

    Event<BoosterMenuCard&> OnClickBooster;

    // `isOwningBooster`: whether the player owns the card; otherwise it is grey. `indexInHand`: -1 outside of a hand.
    // `showPowerLevel`: whether the card shows the energy that it costs. `showNewBadge`: whether a new card is marked,
    // if `displayMode` marks new cards at all.
    void SetUp(std::shared_ptr<const Booster> booster, bool isOwningBooster, DisplayMode displayMode, int indexInHand,
               bool showPowerLevel, bool showNewBadge);
    // For a card that the player owns. Shows neither its cost nor whether it is new.
    void SetUpAsOwned(std::shared_ptr<const Booster> booster, DisplayMode displayMode, int indexInHand = -1)
    {
        SetUp(std::move(booster), /*isOwningBooster=*/true, displayMode, indexInHand, /*showPowerLevel=*/false,
              /*showNewBadge=*/false);
    }
    // For a card of which only the rarity is known. `cardArt`: the name of the picture's sprite; if empty, the picture
    // stays. `forceGlow`: the frame glows, whatever the rarity is.
    void SetUpWithoutBooster(RarityLevel rarity, std::string_view cardArt, bool forceGlow);
    // Only sets the index; the caller hides the card.
    void SetUpAsEmptyInHand(int index) { m_indexInHand = index; }
    void SetDisplayMode(DisplayMode mode);

    const std::shared_ptr<const Booster>& GetBooster() const { return m_booster; }
    int GetPowerCost() const { return m_powerCost; }
    int GetIndexInHand() const { return m_indexInHand; }
    void SetIndexInHand(int index) { m_indexInHand = index; }

    // ---- appearance ----

    // Make the picture and the frame grey, or coloured again.
    void Desaturate();
    void Saturate();
    // Despite the same names, these two leave the frame as it is. Times are in seconds.
    void Desaturate(float duration, float delay) { SetGrey(1, duration, delay); }
    void Saturate(float duration, float delay) { SetGrey(0, duration, delay); }
    void SetOwningBooster(); // the player has just got the card, or got it back
    void PlayFlashAnimation();
    // Marks an empty slot that waits for a card.
    void SetWiggleFrame();
    void SetSelected(bool selected);
    void SetInvisible(bool invisible); // hides everything except the frame of an empty slot
    // Whether `SetWiggleFrame` has marked an empty slot. Despite the names, `SetInvisible` has nothing to do with it.
    bool IsInvisible() const;
    // Hides the frame of an empty slot. `locked` changes nothing.
    void SetLocked(bool locked);

    // ---- the badge of a new card ----

    void SetUnlockBadgeIfNeeded(DisplayMode mode);
    bool NewBadgeVisible() const { return m_badgeVisible; }
    // Also notes in the player's data that the card isn't new any more.
    void HideUnlockBadge();

    // ---- position and size at rest, for effects that move the card ----

    Vector3 GetRestPosition() const { return m_restPosition; }
    Vector3 GetOriginalScale() const { return m_originalScale; }
    void UpdateOriginalScale(float scale); // also scales the card at once
    // Makes the current position the one at rest.
    void UpdateOrignalPosition();

    // ---- listeners, which change whenever a pool hands out the card again ----

    void RemoveListeners() { OnClickBooster.Clear(); }
    template <class Subscriber, class Class>
    void AddListenerIfNotAdded(Subscriber* subscriber, void (Class::*handler)(BoosterMenuCard&))
    {
        OnClickBooster.Remove(subscriber, handler);
        OnClickBooster.Add(subscriber, handler);
    }

protected:
    void OnStart() override;

private:
    void ShowEmptyFrame(bool empty);
    void ShowLevelLock();
    void ResetBadge();
    void SetGrey(float grey, float duration, float delay);

    Ref<Sprite> m_image;
    Ref<TextMesh> m_title;
    Ref<ClickableItem> m_uiItem;
    Ref<TextMesh> m_powerText; // the energy that the card costs
    Ref<SceneObject> m_power;  // holds `m_powerText` and `m_powerPlate`
    Ref<Sprite> m_powerPlate;
    Ref<BoosterCardFrameRarityEffect> m_frameRarityEffect;
    Ref<SceneObject> m_unlockedBadge;
    Ref<SceneObject> m_unlocksAtContent; // says which level unlocks the card; may be missing
    Ref<TextMesh> m_unlocksAtLevelText;
    Ref<SceneObject> m_frame;
    Ref<SceneObject> m_emptyFrame;
    Ref<SceneObject> m_selectedCheckmark;
    Ref<SceneObject> m_content; // everything except the frame of an empty slot

    bool m_isOwningBooster = false;
    std::shared_ptr<const Booster> m_booster; // null until the card is set up
    bool m_badgeVisible = false;
    int m_indexInHand = -1; // -1: not in a hand
    int m_powerCost = 0;
    Vector3 m_restPosition{0, 0, 0};
    Vector3 m_originalScale{0, 0, 0}; // 0: not set yet
    PUBLISH(BoosterMenuCard, Component, m_image, m_title, m_uiItem, m_powerText, m_power, m_powerPlate,
            m_frameRarityEffect, m_unlockedBadge, m_unlocksAtContent, m_unlocksAtLevelText, m_frame, m_emptyFrame,
            m_selectedCheckmark, m_content)
};
