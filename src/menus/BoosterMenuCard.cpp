#include "menus/BoosterMenuCard.h"

#include "boosters/cards/BoosterCardFrameRarityEffect.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/Booster.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(BoosterMenuCard)

void BoosterMenuCard::OnStart()
{
    m_uiItem->OnClick.Add(this, [this] { OnClickBooster(*this); });
    UpdateOrignalPosition();
    // `UpdateOriginalScale` may have been called already.
    const bool isScaleUnset = m_originalScale == Vector3(0);
    if (isScaleUnset) m_originalScale = GetTransform().GetLocalScale();
}

void BoosterMenuCard::SetUp(std::shared_ptr<const Booster> booster, bool isOwningBooster, DisplayMode displayMode,
                            int indexInHand, bool showPowerLevel, bool showNewBadge)
{
    m_image->SetSprite(booster->image);
    m_title->SetText(ToUpperCase(Text(booster->NameLocalisationKey())));
    m_isOwningBooster = isOwningBooster;
    m_booster = std::move(booster);
    m_indexInHand = indexInHand;
    ShowEmptyFrame(false);
    ResetBadge();
    // The power level of a card is the energy that a match with it costs.
    m_powerCost = EnergyConfigMethods::GetPowerLevelForBooster(m_booster->boosterInternalName);
    m_power->SetActive(showPowerLevel);
    if (showPowerLevel) m_powerText->SetText(std::to_string(m_powerCost));
    m_powerPlate->SetSprite(BoosterCardFrameRarityEffect::CostPlateOf(m_booster->rariry));
    SetDisplayMode(displayMode);
    ShowLevelLock();
    if (showNewBadge) SetUnlockBadgeIfNeeded(displayMode);
}

void BoosterMenuCard::SetUpWithoutBooster(RarityLevel rarity, std::string_view cardArt, bool forceGlow)
{
    m_title->GetObject().SetActive(false);
    ResetBadge();
    m_frameRarityEffect->SetRarity(rarity, forceGlow);
    if (!cardArt.empty()) m_image->SetSprite(cardArt);
}

void BoosterMenuCard::SetDisplayMode(DisplayMode mode)
{
    if (mode != DisplayMode::PopupNoBadge) { // that mode keeps the title and the frame as they are
        m_title->GetObject().SetActive(false);
        m_frameRarityEffect->SetRarity(m_booster->rariry);
        if (mode == DisplayMode::Popup) PlayFlashAnimation();
    }
    if (m_isOwningBooster)
        Saturate();
    else
        Desaturate();
}

void BoosterMenuCard::ShowLevelLock()
{
    if (!m_unlocksAtContent) return;
    const int level = GameConfigMethods::GetLevelForLockedContent(m_booster->boosterInternalName);
    const auto player = UserMethods::Player();
    const bool isLocked = !m_isOwningBooster && player && player->GetLevel() < level;
    m_unlocksAtContent->SetActive(isLocked);
    if (isLocked) m_unlocksAtLevelText->SetText(Text("tooltip.level_title") + " " + std::to_string(level));
}

// ---- appearance ----

// `Desaturate` and `Saturate` also change the frame; with a duration and a delay, they change only the picture.
void BoosterMenuCard::Desaturate()
{
    Desaturate(/*duration=*/0.75f, /*delay=*/0.2f);
    m_frameRarityEffect->DesaturateFrame();
}

void BoosterMenuCard::Saturate()
{
    Saturate(/*duration=*/0, /*delay=*/0);
    m_frameRarityEffect->SaturateFrame();
}

void BoosterMenuCard::SetGrey(float grey, float duration, float delay)
{
    KillTweens(*m_image);
    const Color tint(1, 1, 1, grey); // the shader takes the alpha of "_Tint" for the amount of grey
    if (duration + delay > 0)
        MaterialColorTo(*m_image, "_Tint", tint, duration).SetDelay(delay);
    else
        m_image->GetMaterial().SetColor("_Tint", tint);
}

void BoosterMenuCard::SetOwningBooster()
{
    m_isOwningBooster = true;
    Saturate();
}

void BoosterMenuCard::PlayFlashAnimation() { m_frameRarityEffect->PlayFlashAnimation(); }

// Marks an empty slot that waits for a card. `BoosterMenuHand` lets it wiggle.
void BoosterMenuCard::SetWiggleFrame()
{
    ShowEmptyFrame(true);
    m_frameRarityEffect->SetRarity(RarityLevel::Common);
}

void BoosterMenuCard::ShowEmptyFrame(bool empty)
{
    m_emptyFrame->SetActive(empty);
    m_image->SetEnabled(!empty);
    m_frame->SetActive(!empty);
}

// Hides the frame of an empty slot. The parameter changes nothing.
void BoosterMenuCard::SetLocked(bool) { m_emptyFrame->SetActive(false); }
void BoosterMenuCard::SetSelected(bool selected) { m_selectedCheckmark->SetActive(selected); }
void BoosterMenuCard::SetInvisible(bool invisible) { m_content->SetActive(!invisible); } // all except `m_emptyFrame`
// Whether `SetWiggleFrame` has marked an empty slot. Despite the names, `SetInvisible` has nothing to do with it.
bool BoosterMenuCard::IsInvisible() const { return !m_image->IsEnabled(); }

// ---- the badge of a new card ----

void BoosterMenuCard::SetUnlockBadgeIfNeeded(DisplayMode mode)
{
    if (!UserMethods::Player() || m_badgeVisible) return;
    // `PopupNoBadge` does show the badge, despite its name.
    if (mode == DisplayMode::Hand || mode == DisplayMode::Popup || mode == DisplayMode::Reveal) return;
    const auto& unlocked = UserMethods::PlayerState().NewlyUnlockedBoosters;
    if (std::ranges::find(unlocked, m_booster->boosterInternalName) == unlocked.end()) return;
    m_badgeVisible = true;
    SceneObjectExtensions::CustomActivate(*m_unlockedBadge, true);
}

void BoosterMenuCard::HideUnlockBadge()
{
    m_badgeVisible = false;
    std::erase(UserMethods::PlayerState().NewlyUnlockedBoosters, m_booster->boosterInternalName);
    UserMethods::UpdatePlayerState();
    SceneObjectExtensions::CustomActivate(*m_unlockedBadge, false);
}

void BoosterMenuCard::ResetBadge()
{
    m_badgeVisible = false;
    m_unlockedBadge->SetActive(false);
}

// ---- position and size at rest ----

void BoosterMenuCard::UpdateOriginalScale(float scale)
{
    m_originalScale = Vector3(scale, scale, 1);
    GetTransform().SetLocalScale(m_originalScale);
}

// Makes the current position the one at rest.
void BoosterMenuCard::UpdateOrignalPosition() { m_restPosition = GetTransform().GetLocalPosition(); }
