#pragma once

#include "platform/objects/Component.h"
#include "services/settings/OneTileGiftConfigMethods.h"

class ClickableItem;
class Sprite;
class TextMesh;
class TilebackLoader;
class ViewController;

// A gift for everybody, at the feasts of the year: a tile back, gems or coins.
class GiftPopup : public Component {
public:
    // Keeps the gift that the popup then shows.
    bool IsGiftAvailable();
    void ShowGift();

protected:
    void OnStart() override;

private:
    void OnWillShow();
    void SetupLocalizedMessage();
    void Claim();
    void Claimed(bool isGranted);
    void Remember() const;

    Ref<ViewController> m_viewController;
    Ref<ClickableItem> m_claimButton;
    Ref<SceneObject> m_tilebackNode;
    Ref<TilebackLoader> m_tileback;
    Ref<Sprite> m_currency; // in place of the tile back
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_text;
    Ref<TextMesh> m_tilebackTitle; // or the amount

    OneTimeGift m_oneTimeGift;
    bool m_isClaiming = false;
    PUBLISH(GiftPopup, Component, m_viewController, m_claimButton, m_tilebackNode, m_tileback, m_currency, m_title,
            m_text, m_tilebackTitle)
};
