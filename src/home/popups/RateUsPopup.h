#pragma once

#include "platform/objects/Component.h"
#include "services/analytics/AnalyticsManager.h"

#include <cstdint>
#include <vector>

class ClickableItem;
class SlicedSprite;
class TextInputTW;
class TextMesh;
class ViewController;

// Asks players after a good match how they like the game. Those who give four or five stars are led to the app store,
// the others can write an e-mail to the developers.
class RateUsPopup : public Component {
public:
    // Whether to ask now. `forceShow` also opens the popup, whatever the result is.
    bool IsRateUsDialogValid(bool forceShow = false);
    void ShowRateUs(); // opens the popup, and notes in the player's data that they were asked
    // `popupShownCount`: how often the player was asked already.
    static int32_t HoursBeforeNextPopup(int32_t popupShownCount);

protected:
    void OnStart() override;

private:
    void PushAfterDelay();
    void OnWillShow();
    void OnWillHide();
    void StarPressed(int star);
    void ShowPanel(const SceneObject& panel);
    void GrowFrameAndShow(const SceneObject& panel);
    void SetFrameHeight(float height);

    void SubmitAppStoreReviewClicked();
    void EnterFeedbackClicked();
    void SubmitFeedbackClicked();
    void Close(RateUsDialogClicked reason);
    static void SaveResponse(int32_t response);

    Ref<ViewController> m_viewController;
    Ref<TextInputTW> m_feedbackInput;
    Ref<ClickableItem> m_laterButton, m_submitAppstoreFeedbackButton, m_enterFeedbackButton;
    Ref<ClickableItem> m_submitFeedbackButton, m_laterFeedbackButton;
    Ref<SceneObject> m_starsView, m_feedbackView, m_thankYouView;
    Ref<TextMesh> m_title;
    std::vector<Ref<ClickableItem>> m_starList;
    Ref<SlicedSprite> m_frame;
    Ref<Transform> m_head;   // at the upper edge of the frame
    float m_frameHeight = 0; // in the template, where it fits the stars

    int m_currentSelection = -1; // index of the last selected star; -1: none yet
    RateUsDialogClicked closeReason = RateUsDialogClicked::ClosedByClickingOutside; // for analytics
    PUBLISH(RateUsPopup, Component, m_viewController, m_feedbackInput, m_laterButton, m_submitAppstoreFeedbackButton,
            m_enterFeedbackButton, m_submitFeedbackButton, m_laterFeedbackButton, m_starsView, m_feedbackView,
            m_thankYouView, m_title, m_starList, m_frame, m_head)
};
