/*
 * Keeps a text in step with the player's dust, rewriting it when the component is enabled, the
 * wallet is refreshed or a game config arrives.
 */
#include "menus/DustBalance.h"

#include "menus/CountingText.h"
#include "platform/drawing/TextMesh.h"
#include "services/commerce/CommerceMethods.h"
#include "services/settings/GameConfigMethods.h"

REGISTER_COMPONENT(DustBalance)

void DustBalance::OnStart() { GameConfigMethods::OnGameConfigReceive().Add(this, &DustBalance::UpdateDust); }

void DustBalance::OnEnable()
{
    // Catches up on refreshes missed while disabled, when the wallet handler is not registered.
    UpdateDust();
    CommerceMethods::DustWalletRefreshedEvent().Add(this, &DustBalance::OnWalletRefreshed);
}

void DustBalance::OnDisable()
{
    CommerceMethods::DustWalletRefreshedEvent().Remove(this, &DustBalance::OnWalletRefreshed);
}

void DustBalance::UpdateDust()
{
    if (CommerceMethods::DustWalletAvailable())
        m_balanceText->SetText(std::to_string(CommerceMethods::AvailableDust()));
}

void DustBalance::UpdateScore(TextMesh& text, int64_t score) { StartSequence(CountTo(text, score)); }
