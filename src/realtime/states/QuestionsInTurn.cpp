#include "realtime/states/QuestionsInTurn.h"

#include "platform/objects/WorldValue.h"

namespace OstrelRTP {
namespace {

const WorldValue<QuestionsInTurn> s_questions;

} // namespace

QuestionsInTurn& QuestionsInTurn::Current() { return *s_questions; }

void QuestionsInTurn::Add(std::function<void()> question)
{
    m_questions.push_back(std::move(question));
    if (m_questions.size() == 1) m_questions.front()();
}

void QuestionsInTurn::AskNext()
{
    m_questions.pop_front();
    if (!m_questions.empty()) m_questions.front()();
}

} // namespace OstrelRTP
