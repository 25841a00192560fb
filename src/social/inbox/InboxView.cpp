/*
 * Builds the list of messages whenever the view is about to show, and destroys it when the view is
 * hidden. Each message is instantiated from one of two templates, filled, and placed below the one
 * before it.
 */
#include "social/inbox/InboxView.h"

#include "platform/objects/SceneObject.h"
#include "services/settings/InboxConfigMethods.h"
#include "social/inbox/InboxMessage.h"
#include "ui/navigation/ViewController.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

#include <algorithm>

REGISTER_COMPONENT(InboxView)

void InboxView::OnWake()
{
    m_viewController->OnWillShow.Add(this, &InboxView::OnViewWillShow);
    m_viewController->OnHidden.Add(this, &InboxView::OnViewHidden);
}

void InboxView::OnViewWillShow()
{
    OnViewHidden(); // removes the messages, if any are still there
    m_scrollView->ScrollToTop();
    float y = 0;
    const auto messages = InboxConfigMethods::GetAllValidMessageForPlayer();
    for (const InboxMessageConfig& config : messages) {
        SceneObject& object = SceneObject::Instantiate(config.useImage ? *m_messageImageTemplate : *m_messageTemplate,
                                                       m_messageTransform.Get());
        InboxMessage& message = *object.GetComponent<InboxMessage>();
        // Must run before GetHeight, which returns 0 until then. Heights of 200 and 100 with a
        // padding of 15 put the messages at 0 and -215, and y ends at 330.
        message.SetupMessage(config);
        object.GetTransform().SetLocalPosition({0, -y, 0});
        y += message.GetHeight() + m_paddingCells;
    }
    m_empty->SetActive(messages.empty());
    m_scrollView->SetContentLength(std::max(y, m_scrollView->GetVisibleAreaLength()));
}

void InboxView::OnViewHidden()
{
    // Counts down, so the remaining indices stay valid even if a destroyed child leaves the list
    // at once.
    for (size_t i = m_messageTransform->GetChildCount(); i-- > 0;)
        m_messageTransform->GetChild(i).Destroy();
}
