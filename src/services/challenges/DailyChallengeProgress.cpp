/*
 * Converts a slot to and from its stored text. Only the challenge's name is stored, so each slot
 * built from text or values looks its config up through the controller.
 */
#include "services/challenges/DailyChallengeProgress.h"

#include "platform/json/Record.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/player/CommonHelper.h"

#include <algorithm>

namespace {

// Cuts the part up to the next colon off the text, and returns it.
std::string_view CutPart(std::string_view& text)
{
    const std::string_view part = text.substr(0, text.find(':'));
    // "a:5:2" leaves "5:2". Without a colon the whole text is the part, and the minimum keeps the
    // cut within its length.
    text.remove_prefix(std::min(text.size(), part.size() + 1));
    return part;
}

// Like `CutPart`, for a number; 0 if there is none.
template <class T>
T CutNumber(std::string_view& text)
{
    return ReadJson<T>(CutPart(text)).value_or(0);
}

} // namespace

DailyChallengeProgress::DailyChallengeProgress(std::string_view stored)
{
    const std::string_view name = CutPart(stored);
    // Cut in separate statements, because the order in which a call's arguments are evaluated
    // isn't fixed.
    const auto timestampEnd = CutNumber<int64_t>(stored);
    const auto completedAmount = CutNumber<int32_t>(stored);
    *this = DailyChallengeProgress(std::string(name), timestampEnd, completedAmount, CutNumber<int32_t>(stored));
}

DailyChallengeProgress::DailyChallengeProgress(std::string name, int64_t timestampEnd, int32_t completedAmount,
                                               int32_t gamesPlayed)
    : ActiveChallenge(std::move(name)),
      DailyChallengeTimestampEnd(timestampEnd),
      CompletedAmountOnChallenge(completedAmount),
      GamesPlayed(gamesPlayed)
{
    // An unknown name leaves the config null but is kept, so `ParseToString` writes it back.
    if (const auto* controller = DailyChallengeController::Instance())
        ChallengeConfig = controller->GetChallengeWithName(ActiveChallenge);
}

std::string DailyChallengeProgress::ParseToString() const
{
    return ActiveChallenge + ":" + std::to_string(DailyChallengeTimestampEnd) + ":" +
           std::to_string(CompletedAmountOnChallenge) + ":" + std::to_string(GamesPlayed);
}

bool DailyChallengeProgress::IsCountDownFinished() const
{
    // A slot that was never used has the end 0, and is ready at once.
    return CommonHelper::GetCurrentServerTicks() > DailyChallengeTimestampEnd;
}
