#pragma once

#include "platform/objects/Component.h"

class SceneObject;
class ScrollRectWithBounce;
class ViewController;

// Shows the developers' messages to the player.
class InboxView : public Component {
protected:
    void OnWake() override;

private:
    void OnViewWillShow();
    void OnViewHidden(); // removes the messages

    Ref<ScrollRectWithBounce> m_scrollView;
    Ref<ViewController> m_viewController;
    Ref<SceneObject> m_messageTemplate;
    Ref<SceneObject> m_messageImageTemplate; // for messages with a picture
    Ref<SceneObject> m_messageTransform;     // the parent of all messages
    Ref<SceneObject> m_empty;                // shown if there are no messages
    float m_paddingCells = 15;
    PUBLISH(InboxView, Component, m_scrollView, m_viewController, m_messageTemplate, m_messageImageTemplate,
            m_messageTransform, m_empty, m_paddingCells)
};
