#pragma once

#include "platform/objects/Component.h"
#include "services/settings/OneTileGiftConfigMethods.h"

class ClickableItem;
class Sprite;
class TextMesh;
class TilebackLoader;
class ViewController;

// Offers a gift that all players get on a holiday: a tile back, gems or coins.
class GiftPopup : public Component {
public:
    // Also chooses the gift for `ShowGift`.
    bool IsGiftAvailable();
    void ShowGift();

protected:
    void OnStart() override;

private:
    void OnWillShow();
    void SetupLocalizedMessage();
    void Claim();
    void FinishClaim(bool isGranted);
    void MarkGiftAsClaimed() const;

    Ref<ViewController> m_viewController;
    Ref<ClickableItem> m_claimButton;
    Ref<SceneObject> m_tilebackNode;
    Ref<TilebackLoader> m_tileback;
    Ref<Sprite> m_currency; // shown instead of the tile back
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_text;
    Ref<TextMesh> m_tilebackTitle; // the name of the tile back, or the amount of gems or coins

    OneTimeGift m_oneTimeGift;
    bool m_isClaiming = false; // further clicks are ignored
    PUBLISH(GiftPopup, Component, m_viewController, m_claimButton, m_tilebackNode, m_tileback, m_currency, m_title,
            m_text, m_tilebackTitle)
};
