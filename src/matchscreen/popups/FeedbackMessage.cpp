/*
 * Shows one short text at a time, styled as an error or as information, and hides it after
 * `m_visibleFor`.
 */
#include "matchscreen/popups/FeedbackMessage.h"

#include "platform/drawing/TextMesh.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/LanguageProvider.h"

REGISTER_COMPONENT(FeedbackMessage)

void FeedbackMessage::ShowFeedbackMessage(std::string_view key, FeedbackType type, MessagePosition position)
{
    // A message that comes while another is visible is dropped, not queued.
    if (m_errorMessageVisible) return;
    m_errorMessageVisible = true;
    const bool isError = type == FeedbackType::Error;
    (isError ? m_titleError : m_titleInfo)->SetText(LanguageProvider::GetNamedTextImmediate(key));
    const Ref<SceneObject> message = isError ? m_errorAnim : m_infoAnim;
    message->GetTransform().SetLocalPosition(position == MessagePosition::Top ? m_upperInfoPosition
                                                                              : m_middleInfoPostion);
    SceneObjectExtensions::CustomActivate(*message, true);
    // Both styles share the flag, which is cleared only in the callback of the hiding.
    CallLater(m_visibleFor, [this, message] {
        SceneObjectExtensions::CustomActivate(*message, false, {}, [this] { m_errorMessageVisible = false; });
    });
}
