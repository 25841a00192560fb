#pragma once

#include "helpcentre/PrivacyManager.h"
#include "platform/objects/Component.h"

class ClickableItem;
class SlicedSprite;
class Sprite;
class TextMesh;

namespace ZelCenterTool {

// A sheet of the privacy panel. It begins with what the backend said last, and asks again whenever it is shown.
class AbstractDataManagementView : public Component {
public:
    virtual void Open();
    void Close();

protected:
    void OnWake() override;
    void OnEnable() override;

    virtual void ShowDefault() = 0;
    virtual void OnDataRequestStatusResponse(const PrivacyResponseModel& answer) = 0;
    void GetLatestDataRequestStatus();

    // Shows a line of text.
    void ShowStatus(const std::string& text, Color color);
    // Shows a request that is under way, with an icon.
    void ShowProgress(const std::string& text, std::string_view icon, Color color);

    Ref<PrivacyManager> _privacyManager;
    Ref<ClickableItem> _closeViewButton;
    Color _calm;
    Color _warning;
    Color _error;

private:
    Ref<TextMesh> _status;
    Ref<SceneObject> _progress;
    Ref<TextMesh> _progressText;
    Ref<Sprite> _progressIcon;
    Ref<SlicedSprite> _progressGround;
    int m_asked = 0; // only the last question's answer counts
    PUBLISH(AbstractDataManagementView, Component, _privacyManager, _closeViewButton, _calm, _warning, _error, _status,
            _progress, _progressText, _progressIcon, _progressGround)
};

} // namespace ZelCenterTool
