#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "services/boosters/BoosterEnums.h"

#include <memory>
#include <string_view>

class BoosterCardFrameRarityEffect;
class ClickableItem;
class SceneObject;
class Sprite;
class TextMesh;
struct Booster;

// A booster card as the menus show it: what it costs, whether the player has it, has just got it or has chosen it.
class BoosterMenuCard : public Component {
public:
    enum class DisplayMode { Hand = 0, List = 1, Popup = 2, Reveal = 3, PopupNoBadge = 4 };

    Event<BoosterMenuCard&> OnClickBooster;

    // `indexInHand`: -1 outside of a hand. `showPowerLevel`: whether the card shows the energy that it costs.
    void SetUp(std::shared_ptr<const Booster> booster, bool isOwningBooster, DisplayMode displayMode, int indexInHand,
               bool showPowerLevel, bool showNewBadge);
    // A card that isn't known yet. `cardArt`: the name of a sprite; empty leaves the picture.
    void SetUpWithoutBooster(RarityLevel rarity, std::string_view cardArt, bool forceGlow);
    void SetUpAsEmptyInHand(int index) { m_indexInHand = index; }
    void SetDisplayMode(DisplayMode mode);

    const std::shared_ptr<const Booster>& GetBooster() const { return m_booster; }
    int GetPowerCost() const { return m_powerCost; }
    int GetIndexInHand() const { return m_indexInHand; }
    void SetIndexInHand(int index) { m_indexInHand = index; }

    // ---- how it looks ----

    void Desaturate(); // with its frame
    void Saturate();
    void Desaturate(float duration, float delay) { SetGrey(1, duration, delay); }
    void Saturate(float duration, float delay) { SetGrey(0, duration, delay); }
    void SetOwningBooster();
    void PlayFlashAnimation();
    // Marks an empty slot that waits for a card.
    void SetWiggleFrame();
    void SetSelected(bool selected);
    void SetInvisible(bool invisible);
    bool IsInvisible() const;
    void SetLocked(bool locked); // in a slot that can't be chosen now

    // ---- the mark of a card that the player hasn't looked at ----

    void SetUnlockBadgeIfNeeded(DisplayMode mode);
    bool NewBadgeVisible() const { return m_badgeVisible; }
    void HideUnlockBadge(); // for good

    // ---- its place, for those that lift it out of a list ----

    Vector3 GetRestPosition() const { return m_restPosition; }
    Vector3 GetOriginalScale() const { return m_originalScale; }
    void UpdateOriginalScale(float scale);
    void UpdateOrignalPosition();

    // Cards of a pool get new listeners each time.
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
    Ref<TextMesh> m_powerText;
    Ref<SceneObject> m_power;
    Ref<Sprite> m_powerPlate;
    Ref<BoosterCardFrameRarityEffect> m_frameRarityEffect;
    Ref<SceneObject> m_unlockedBadge;
    Ref<SceneObject> m_unlocksAtContent; // may be missing
    Ref<TextMesh> m_unlocksAtLevelText;
    Ref<SceneObject> m_frame;
    Ref<SceneObject> m_emptyFrame;
    Ref<SceneObject> m_selectedCheckmark;
    Ref<SceneObject> m_content; // all but the frame of an empty slot

    bool m_isOwningBooster = false;
    std::shared_ptr<const Booster> m_booster; // none in an empty slot
    bool m_badgeVisible = false;
    int m_indexInHand = -1;
    int m_powerCost = 0;
    Vector3 m_restPosition{0, 0, 0};
    Vector3 m_originalScale{0, 0, 0}; // 0: not set yet
    PUBLISH(BoosterMenuCard, Component, m_image, m_title, m_uiItem, m_powerText, m_power, m_powerPlate,
            m_frameRarityEffect, m_unlockedBadge, m_unlocksAtContent, m_unlocksAtLevelText, m_frame, m_emptyFrame,
            m_selectedCheckmark, m_content)
};
