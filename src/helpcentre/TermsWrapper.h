#pragma once

#include "helpcentre/AbstractViewWrapper.h"
#include "platform/objects/Event.h"

#include <functional>

class ClickableItem;

namespace ZelCenterTool {

class PrivacyManager;

// The panel that asks the player to accept the terms of service. It can't be declined.
class TermsWrapper : public AbstractViewWrapper {
public:
    // Calls back with true once the terms are accepted. The callback replaces that of an earlier call.
    void Open(std::function<void(bool accepted)> callback);
    // Does the same for a player without an account, who is registered only after accepting.
    void OpenForNewPlayer(std::function<void(bool accepted)> callback) { Open(std::move(callback)); }
    static bool HasBeenAccepted();
    // Raised after every reply with the backend's settings, as long as the terms aren't accepted.
    Event<>& OnNeedsAccepting();

protected:
    void OnWake() override;

private:
    void Open() override;
    void OnOpenTermsButtonClick();
    void OnAcceptTermsButtonClick();

    Ref<ClickableItem> _openTermsButton;
    Ref<ClickableItem> _acceptTermsButton;
    Ref<PrivacyManager> _privacyManager;
    std::function<void(bool)> _acceptCallback;
    PUBLISH(TermsWrapper, AbstractViewWrapper, _openTermsButton, _acceptTermsButton, _privacyManager)
};

} // namespace ZelCenterTool
