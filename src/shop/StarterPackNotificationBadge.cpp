/*
 * Shows a countdown badge on a tab button while the starter pack is on offer. `SetupWhenReady`
 * starts `Setup`, which fetches `m_product`, waits and activates `m_notificationContent`. From
 * then on `OnUpdate` refreshes the text and calls `DeactivateView` once the offer has ended or the
 * pack is bought. `OnUpdate` dereferences `m_product`, so the product has to be set before the
 * content becomes active.
 */
#include "shop/StarterPackNotificationBadge.h"

#include "menus/MenuScroller.h"
#include "menus/TabBarButton.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "services/commerce/CommerceHelper.h"
#include "services/player/UserMethods.h"
#include "shop/OfferCountdown.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(StarterPackNotificationBadge)

void StarterPackNotificationBadge::OnStart()
{
    CommerceMethods::OnCommerceDetailsRecieved().Add(this, &StarterPackNotificationBadge::SetupWhenReady);
    UserMethods::OnLogin().Add(this, [this](TarnwickUser&) { SetupWhenReady(); });
    LanguageProvider::Instance()->OnLanguageChanged.Add(this, [this] { m_updateTimer = 0; }); // writes the text anew
    SetupWhenReady();
}

void StarterPackNotificationBadge::SetupWhenReady()
{
    // The commerce details and the login can come in either order, so each event checks for both,
    // and the later one gets through. `m_initialized` keeps another login from starting `Setup`
    // again.
    if (m_initialized || !CommerceMethods::CommerceDetailsReceived() || !UserMethods::LoggedIn()) return;
    m_initialized = true;
    StartSequence(Setup());
}

Sequence StarterPackNotificationBadge::Setup()
{
    constexpr int ShopPage = 0;
    constexpr float AboveBadge = 25; // how far the tab's icon is lifted, to make room for the badge

    m_product = CommerceMethods::GetProductWithName(CommerceMethods::CommerceConfig().StarterPack);
    if (!m_product || !CommerceHelper::ShouldShowStarterPack(*m_product)) co_return;
    co_await Seconds(2);
    if (MenuScroller::Instance()->GetCurrentPage() == ShopPage) co_return; // the player sees the offer already
    // No `co_await` follows, so the rest of the setup is done before `OnUpdate` sees the active
    // badge.
    m_notificationContent->SetActive(true);
    GetComponentInParent<TabBarButton>()->SetRestLift(AboveBadge);
    m_showFirstTimeAnimation->Play(); // whenever the badge appears, despite its name
    m_glowEffect = SceneObject::Instantiate(*m_effectIndicatorTemplate, &m_positionOfEffectShopTab->GetObject());
    m_glowEffect->GetTransform().SetLocalPosition({0, 0, 0});
    SceneObjectExtensions::CustomActivate(*m_glowEffect, true);
    if (!CommerceHelper::HasShownStarterPack()) CommerceHelper::SetStarterPackTime(*m_product); // starts the countdown
}

void StarterPackNotificationBadge::DeactivateView()
{
    if (!m_notificationContent->IsActiveSelf()) return;
    m_notificationContent->SetActive(false);
    GetComponentInParent<TabBarButton>()->SetRestLift(0);
    if (m_glowEffect) m_glowEffect->Destroy();
    m_glowEffect = nullptr;
}

void StarterPackNotificationBadge::OnUpdate()
{
    // Runs down while the badge is hidden, too: from 0 it is at about -2 or lower after the wait
    // in `Setup`, so the first update with a visible badge writes the text at once.
    m_updateTimer -= Time::Delta();
    if (!m_notificationContent->IsActiveSelf() || m_updateTimer > 0) return;
    const OfferCountdown countdown = OfferCountdown::Now();
    m_updateTimer = countdown.refreshIn;
    // The second condition: the player has bought the starter pack.
    if (countdown.hasEnded || CommerceHelper::OwnsOnetimePurchaseForOfferBundle(*m_product)) return DeactivateView();
    m_countdownText->SetText(Text("ui.tournaments.ends_in.format", countdown.text));
}
