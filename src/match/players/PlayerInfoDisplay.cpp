/*
 * Lets the score on display follow the player's real score with a short count. `UpdateScore`, and
 * each delay of `AddPointsLater` once it has run out, start `IncrementScore`, which counts from
 * the number on display to a new target. `m_latestCount` lets only the newest of these sequences
 * go on writing the score, and `m_delayedPoints` is what the target leaves out for now. `OnStart`
 * has to find the player first: until then, `UpdateScore` and `UpdatePendingScore` do nothing.
 */
#include "match/players/PlayerInfoDisplay.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "profile/ProfileImage.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/widgets/AnimateDetailAlpha.h"
#include "words/Points.h"

#include <cstdlib>
#include <string>

REGISTER_COMPONENT(PlayerInfoDisplay)

using SceneObjectExtensions::CustomActivate;
using SceneObjectExtensions::IsActivated;

namespace {

constexpr float CountTime = 0.3f;
constexpr int CountSteps = 5;

} // namespace

void PlayerInfoDisplay::OnStart()
{
    GameFlow& match = *GameFlow::Instance();
    m_player = m_localPlayer ? match.GetLocalPlayer() : match.GetOpponentPlayer();
    m_profileImage->SetProfileImage(m_player->GetUser());
    SetLit(false);
    match.OnTurnBegin.Add(this, &PlayerInfoDisplay::OnTurnBegin);
}

void PlayerInfoDisplay::OnTurnBegin(const Turn& turn) { SetLit(!m_player->IsTurnFinished()); }

void PlayerInfoDisplay::SetLit(bool isLit)
{
    ColorArea(isLit ? Color() : m_dimColor); // `Color()` is white
    if (m_litPanel && IsActivated(*m_litPanel) != isLit) CustomActivate(*m_litPanel, isLit);
}

void PlayerInfoDisplay::ColorArea(Color color) { m_scoreText->SetColor(color); }

void PlayerInfoDisplay::UpdatePendingScore()
{
    if (!m_localPlayer || !m_player) return;
    const bool hasWord = m_player->HasValidWord();
    m_scorePendingText->SetText(hasWord ? "+" + std::to_string(m_player->GetPendingScore()) : "");
    // The fade-out at the start of a count switches this object off, so the next pending word has
    // to switch it on again.
    if (hasWord) m_scorePendingText->GetObject().SetActive(true);
    m_scorePendingAlpha->SetAlpha(hasWord ? 1 : 0);
}

void PlayerInfoDisplay::UpdateScore()
{
    if (m_player) StartSequence(IncrementScore(m_player->GetScore(), CountTime, CountSteps));
}

void PlayerInfoDisplay::AddPointsLater(int32_t points, float delay)
{
    m_delayedPoints = Points::Sum(m_delayedPoints, points);
    CallLater(delay, [this, points] {
        // The score with all delayed points: `IncrementScore` subtracts those that still have to wait.
        const int32_t score = Points::Sum(m_targetScore, m_delayedPoints);
        // With a target of 20 and with 5 and 3 points waiting, `score` is 28. When the 5 are due,
        // 3 stay in `m_delayedPoints`, and `IncrementScore` counts to 25. `score` has to be taken
        // before this subtraction, or the 5 would be lost.
        m_delayedPoints = Points::Difference(m_delayedPoints, points);
        StartSequence(IncrementScore(score, CountTime, CountSteps));
    });
}

Sequence PlayerInfoDisplay::IncrementScore(int32_t score, float duration, int increments)
{
    const int count = ++m_latestCount; // a later call ends this one
    score = Points::Difference(score, m_delayedPoints);
    m_targetScore = score;
    const auto shown = [this] { return std::atoi(m_scoreText->GetText().c_str()); };
    if (shown() == score) co_await NextFrame(); // then goes on: the effects are played even if no points were added

    CustomActivate(*m_scoreIncEffect, true);
    // Starts from the text on display, so that a count that cuts another one short goes on without
    // a jump. Text without a number reads as 0.
    int32_t running = shown();
    const int32_t added = Points::Difference(score, running);
    m_scorePendingText->SetText((added < 0 ? "" : "+") + std::to_string(added));
    m_scorePendingText->GetObject().SetActive(true);
    m_scorePendingAlpha->SetAlpha(1);
    CustomActivate(m_scorePendingText->GetObject(), false); // lets the added points fade out

    for (int i = 0; i < increments && count == m_latestCount; ++i) {
        // The division drops the remainder: 13 points in 5 steps add 2 each, 10 in all, and the
        // line after the loop supplies the missing 3.
        running = Points::Sum(running, added / increments);
        m_scoreText->SetText(std::to_string(running));
        co_await Seconds(duration / static_cast<float>(increments));
    }
    if (count == m_latestCount) m_scoreText->SetText(std::to_string(score));
}

void PlayerInfoDisplay::ShowProfilePicture()
{
    m_profileImage->Show();
    if (m_emoteIcon) ScaleTo(m_emoteIcon->GetTransform(), 1, /*duration=*/1, Ease::OutElastic).SetDelay(1);
}
