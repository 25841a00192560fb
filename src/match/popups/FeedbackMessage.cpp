#include "match/popups/FeedbackMessage.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/Text.h"

#include <utility>

REGISTER_COMPONENT(FeedbackMessage)

using SceneObjectExtensions::CustomActivate;

void FeedbackMessage::OnStart()
{
    Singleton::OnStart();
    m_errorAnim->SetActive(false);
    m_infoAnim->SetActive(false);
}

void FeedbackMessage::ShowFeedbackMessage(std::string_view key, FeedbackType type, MessagePosition position)
{
    if (std::exchange(m_errorMessageVisible, true)) return;
    const bool isError = type == FeedbackType::Error;
    m_Anim = isError ? m_errorAnim : m_infoAnim;
    TextMesh& title = isError ? *m_titleError : *m_titleInfo;
    title.SetText(ToUpperCase(Text(key, "\n")));
    m_Anim->GetTransform().SetLocalPosition(position == MessagePosition::Top ? m_upperInfoPosition
                                                                             : m_middleInfoPostion);
    StartSequence(Show());
}

Sequence FeedbackMessage::Show()
{
    CustomActivate(*m_Anim, true, 0);
    co_await Seconds(m_visibleFor);
    CustomActivate(*m_Anim, false, {}, [this] { m_errorMessageVisible = false; });
}
