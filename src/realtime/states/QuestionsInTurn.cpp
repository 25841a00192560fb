/*
 * Asks one question at a time, and keeps the one that is on its way at the front until it is
 * answered.
 */
#include "realtime/states/QuestionsInTurn.h"

#include "platform/objects/WorldValue.h"

namespace OstrelRTP {
namespace {

const WorldValue<QuestionsInTurn> s_questions;

} // namespace

QuestionsInTurn& QuestionsInTurn::Current() { return *s_questions; }

void QuestionsInTurn::Add(Question question)
{
    m_questions.push_back(std::move(question));
    // A size of 1 means that nothing was on its way; otherwise `AskNext` gets to this question
    // later.
    if (m_questions.size() == 1) m_questions.front().ask();
}

void QuestionsInTurn::AskNext()
{
    m_questions.pop_front();
    std::erase_if(m_questions, [](const Question& question) { return question.isWanted && !question.isWanted(); });
    if (!m_questions.empty()) m_questions.front().ask();
}

} // namespace OstrelRTP
