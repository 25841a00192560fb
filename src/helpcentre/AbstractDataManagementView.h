#pragma once

#include "helpcentre/PrivacyManager.h"
#include "platform/objects/Component.h"

class ClickableItem;
class SlicedSprite;
class Sprite;
class TextMesh;

namespace ZelCenterTool {

// A view of the privacy panel for one kind of request about the player's data. Whenever it is shown, it first shows the
// latest state that is known of the request, then asks the backend for the current one.
class AbstractDataManagementView : public Component {
public:
    virtual void Open();
    void Close();

protected:
    void OnWake() override;
    void OnEnable() override;

    virtual void ShowDefault() = 0;
    virtual void OnDataRequestStatusResponse(const PrivacyResponseModel& answer) = 0;
    // Asks the backend, whose answer goes to `OnDataRequestStatusResponse`.
    void GetLatestDataRequestStatus();

    // Shows a line of text, in place of the progress.
    void ShowStatus(const std::string& text, Color color);
    // Shows how far a request is, as a framed text with an icon, in place of the status.
    void ShowProgress(const std::string& text, std::string_view icon, Color color);

    Ref<PrivacyManager> _privacyManager;
    Ref<ClickableItem> _closeViewButton;
    Color _calm; // the colours of texts
    Color _warning;
    Color _error;

private:
    Ref<TextMesh> _status;
    Ref<SceneObject> _progress;
    Ref<TextMesh> _progressText;
    Ref<Sprite> _progressIcon;
    Ref<SlicedSprite> _progressGround;
    int m_latestQuery = 0; // answers to earlier queries are ignored
    PUBLISH(AbstractDataManagementView, Component, _privacyManager, _closeViewButton, _calm, _warning, _error, _status,
            _progress, _progressText, _progressIcon, _progressGround)
};

} // namespace ZelCenterTool
