#pragma once

#include "platform/objects/Component.h"

#include <cstdint>

class TextMesh;
namespace OstrelConnector {
struct CommerceWallet;
}

// Shows the player's dust, on screens where it is won or spent.
class DustBalance : public Component {
public:
    // Leaves the text as it is until the wallet is there.
    void UpdateDust();
    // Lets the number in `text` count to `score` within half a second. Neither needs to be about dust.
    void UpdateScore(TextMesh& text, int64_t score);

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnWalletRefreshed(const OstrelConnector::CommerceWallet& wallet, bool animate) { UpdateDust(); }

    Ref<TextMesh> m_balanceText;
    PUBLISH(DustBalance, Component, m_balanceText)
};
