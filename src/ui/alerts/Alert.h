#pragma once

#include "platform/objects/Singleton.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class FixedLayout;
class GenericButton;
class SlicedSprite;
class TextMesh;
class ViewController;

// The game's one message box, with a button for each action. Titles and messages are passed as localised texts, the
// titles of buttons as keys of texts.
//
//     Alert::Instance()->ShowSimpleError(title, message);
class Alert : public Singleton<Alert> {
public:
    enum class AlertButtonType { None = 0, Primary = 1, Secondary = 2 };
    enum class AlertButtonActionType { Close = 1, SystemAction = 2, ExternalLink = 3 };

    struct AlertAction {
        AlertButtonActionType actionType = AlertButtonActionType::Close;
        AlertButtonType buttonType = AlertButtonType::None;
        std::string buttonTitle; // a text's key
        std::string externalLink;
    };

    // Opens the alert once no other view is being shown or hidden. With `shadeDismissal`, a tap beside the alert closes
    // it. Here the message comes before the title, unlike in the functions below.
    void Show(std::string_view message, std::string_view title, const std::vector<AlertAction>& actions,
              bool shadeDismissal);
    void ShowSimpleError(std::string_view title, std::string_view content, bool shadeDismissal = true);
    // Calls back with the answer, or never if the alert is closed without one.
    void ShowYesNoAlert(std::string_view title, std::string_view content, bool shadeDismissal,
                        std::function<void(AlertButtonType)> callback);
    void ShowAlertOneLinkButton(std::string_view title, std::string_view content, std::string_view buttonTitleKey,
                                std::string_view link);

protected:
    void OnStart() override;

private:
    void OnClickButton(const AlertAction& action);
    void PushWhenIdle();
    void Resize();
    void OnShown();

    Ref<TextMesh> m_titleText;
    Ref<TextMesh> m_contentText;
    Ref<SlicedSprite> m_frameSprite;
    Ref<Transform> m_buttonWrapperTransform;
    Ref<GenericButton> m_genericButton; // a template
    Ref<FixedLayout> m_fixedLayout;
    Ref<ViewController> m_viewController;
    float m_padding = 0; // the frame has room for three of these
    std::function<void(AlertButtonType)> OnCloseCallback;
    RunningSequence m_waitingPush;
    PUBLISH(Alert, Singleton<Alert>, m_titleText, m_contentText, m_frameSprite, m_buttonWrapperTransform,
            m_genericButton, m_fixedLayout, m_viewController, m_padding)
};
