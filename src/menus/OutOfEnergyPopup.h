#pragma once

#include "menus/OutOfEnergyCell.h"
#include "platform/objects/Singleton.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/commerce/Purchases.h"

#include <cstdint>

class EnergyBar;
class TextMesh;
class ViewController;

// Offers energy to a player whose hand costs more than they have: just what is missing, for coins or for a video, or a
// full bar. A player who has too few coins for what is missing can pay the rest with gems.
class OutOfEnergyPopup : public Singleton<OutOfEnergyPopup> {
public:
    ViewController& GetViewController() const { return *m_outOfEnergy; }

protected:
    void OnStart() override;

private:
    // The energy that the player lacks for the hand, and what it costs. It is sold in units of `product`.
    struct MissingEnergy {
        MissingEnergy();
        int64_t PriceInCoins() const { return count * price.amount; }
        int64_t MissingCoins() const { return PriceInCoins() - CommerceMethods::AvailableCoins(); }

        Purchases::Product product;    // null if it can't be bought
        CommercePrice price, gemPrice; // of one unit
        int32_t energy = 0;
        int32_t count = 0;           // units needed to bring `energy`
        int32_t affordableCount = 0; // units that the player has enough coins for
        int32_t gemCount = 0;        // units to be paid with gems; each replaces some of the missing coins
    };

    // ---- offers ----

    void OnWillShow();
    void ShowVideoCell();
    void OnWillHide();
    void SetupForMissingCoins(const MissingEnergy& missing);
    void PresentGemCell(OutOfEnergyCell& keptCell, OutOfEnergyCell& hiddenCell);
    void UnDimGraphics();

    // ---- purchases ----

    bool AcceptsClicks() const;
    bool CloseIfEnergyIsBack();
    void OnRefillMissingEnergy();
    void OnRefillRewardedAd();
    void OnRewardVideoSuccess();
    void OnRefillAllMissingEnergy();
    void OnRefillWithGems();
    void BuyUnits(const MissingEnergy& missing, const CommercePrice& price, int32_t count, int32_t energy);
    Purchases::Receiver RefusalExplainer(int32_t currency);
    void CloseAfterRefill(OutOfEnergyCell& cell, int bolts, OutOfEnergyClosedReason reason);
    Sequence AnimateAddedEnergyAndClose(OutOfEnergyCell& purchasedFromCell, int amountOfParticles);
    void OfferShop(int32_t currency);

    Ref<OutOfEnergyCell> m_refillMissingCell;
    Ref<OutOfEnergyCell> m_refillRewardedAd; // shown instead of `m_refillMissingCell` if there is a video
    Ref<OutOfEnergyCell> m_refillAllCell;
    Ref<OutOfEnergyCell> m_refillGemsCell; // shown once the coins don't suffice
    Ref<SceneObject> m_bestValue;          // a label on `m_refillAllCell`, hidden if there is a video
    Ref<TextMesh> m_titleText;
    Ref<ViewController> m_outOfEnergy; // this popup
    Ref<EnergyBar> m_energyBar;        // lies above the popup while that is open

    Ref<OutOfEnergyCell> currentDimmedCell; // the offer that gems complete; null if there is none
    bool m_buttonClicked = false;           // an offer that the player has tapped is being carried out
    RunningSequence m_closing;              // the animation after a purchase, which closes the popup
    PUBLISH(OutOfEnergyPopup, Singleton<OutOfEnergyPopup>, m_refillMissingCell, m_refillRewardedAd, m_refillAllCell,
            m_refillGemsCell, m_bestValue, m_titleText, m_outOfEnergy, m_energyBar)
};
