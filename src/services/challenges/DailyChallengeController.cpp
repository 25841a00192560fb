/*
 * Takes each slot of the player's document through a cycle: `Begin` fills it, matches or a new
 * profile picture add to its amount, and the purchase of its reward leads through
 * `OnProductPurchased` to `End`, which empties it and starts a pause. The name of the last short
 * challenge is kept in the preferences, and steers the choice of the next. Code that changes slots
 * calls `DailyChallengesUpdated` afterwards. Where no later step of the caller is relied on,
 * `UpdatePlayerState` and the event `OnDailyChallengeUpdated` follow.
 */
#include "services/challenges/DailyChallengeController.h"

#include "connector/Times.h"
#include "platform/files/Preferences.h"
#include "platform/log/Debug.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "realtime/schema/end_state_generated.h"
#include "services/RtpHost.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/ProductConfigMethods.h"
#include "services/notifications/NotificationScheduler.h"
#include "services/player/CommonHelper.h"
#include "services/player/MatchFigures.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(DailyChallengeController)

namespace {

constexpr const char* m_previousChallengeKey = "previousChallenge"; // preference: the last short challenge's name
constexpr int32_t ShortChallenge = 0, LongChallenge = 1;            // slots of the player's document
constexpr int32_t UploadedPicture = 1; // the value of `avatarId2` that shows a picture of the user's own

std::string PreviousChallenge() { return Preferences::Current().Get(m_previousChallengeKey, ""); }

// Choosing the user's own picture isn't enough: without an address for it, the player counts as
// having none.
bool HasPicture()
{
    const auto player = UserMethods::Player();
    return player && player->avatarId2 == UploadedPicture && !player->applicationAvatarUrl.value_or("").empty();
}

// How far a match brings a challenge with this objective.
int32_t GetProgressOfMatch(const DailyChallenge::Objective& objective, const MatchFigures& match)
{
    using Quest = DailyChallenge::Quest;
    switch (objective.GetQuest()) {
    case Quest::WinGame:
        return match.score >= match.opponentScore ? 1 : 0; // a draw counts as won
    case Quest::PlayGame:
    case Quest::TutorialGame:
    case Quest::PlayTournamentGames: // `IsForCurrentGameType` has ruled out other matches
    case Quest::PlayFriendGame:
        return 1;
    case Quest::PlayTile:
        return match.tilesOnBoard;
    case Quest::ActivateBoosters:
        return static_cast<int32_t>(match.playedBoosters.size());
    case Quest::UseBoosterWithName:
        return static_cast<int32_t>(std::ranges::count(match.playedBoosters, objective.m_stringValue));
    case Quest::TotalScoreAbove:
        // Counts matches, not points, and the score must be above the value: with `m_value` 300, a
        // score of 300 adds 0 and 301 adds 1.
        return match.score > objective.m_value ? 1 : 0;
    // `SelectProfilePicture` ends up here, because no match advances it;
    // `OnPlayerChangedProfilePicture` does.
    default:
        return 0;
    }
}

bool IsForCurrentGameType(const DailyChallenge& challenge)
{
    const OstrelRTP::RtpHost* host = OstrelRTP::RtpHost::Instance();
    // Without a host the type is `None`, so the match counts for no challenge. Tournament and
    // friend matches count only for the quests made for them, and those quests ignore classic
    // matches.
    switch (host ? host->CurrentGameType : OstrelRTP::GameType::None) {
    case OstrelRTP::GameType::Classic:
        return challenge.GetObjective().GetQuest() != DailyChallenge::Quest::PlayTournamentGames &&
               challenge.GetObjective().GetQuest() != DailyChallenge::Quest::PlayFriendGame;
    case OstrelRTP::GameType::Tournament:
        return challenge.GetObjective().GetQuest() == DailyChallenge::Quest::PlayTournamentGames;
    case OstrelRTP::GameType::Friend:
        return challenge.GetObjective().GetQuest() == DailyChallenge::Quest::PlayFriendGame;
    default:
        return false;
    }
}

// The slot must hold a challenge. `GamesPlayed` rises even if the match brings no progress.
void AddMatch(DailyChallengeProgress& progress, const MatchFigures& match)
{
    progress.CompletedAmountOnChallenge += GetProgressOfMatch(progress.ChallengeConfig->GetObjective(), match);
    ++progress.GamesPlayed;
}

} // namespace

void DailyChallengeController::OnStart()
{
    Singleton::OnStart();
    // The arrival of the reward, not the reaching of the target, is what ends a challenge.
    CommerceMethods::OnProductPurchased().Add(this, &DailyChallengeController::OnProductPurchased);
    CommerceMethods::OnCommerceDetailsRecieved().Add(this, &DailyChallengeController::ShortenPauses);
    if (NotificationScheduler* scheduler = NotificationScheduler::Instance())
        scheduler->notificationEvent.Add(this, &DailyChallengeController::ScheduleChallengeNotification);
}

// ---- the next challenge ----

DailyChallengeController::Challenge DailyChallengeController::GetChallengeWithName(std::string_view name) const
{
    // An empty slot has an empty name, and gets its null `ChallengeConfig` from here.
    if (name.empty()) return nullptr;
    for (const auto* list : {&m_allChallenges, &m_stagedQuestsAfterTutorial}) {
        const auto found = std::ranges::find(
            *list, name, [](const Challenge& challenge) -> std::string_view { return challenge->name; });
        if (found != list->end()) return *found;
    }
    // These two may be unset, so they are checked for null. The entries of the lists above are
    // used unchecked, and must not be null.
    for (const Challenge& challenge : {m_tutorialQuest, m_longDailyChallengeQuest})
        if (challenge && challenge->name == name) return challenge;
    return nullptr;
}

// Stores nothing, so two calls can return different random challenges; only `Begin` settles on
// one. Each index but 0 gets the long challenge, which has no conditions and simply repeats.
DailyChallengeController::Challenge DailyChallengeController::GetNewChallenge(int32_t challengeIndex) const
{
    if (challengeIndex != ShortChallenge) return m_longDailyChallengeQuest;
    return CommonHelper::IsTutorial() ? m_tutorialQuest : GetValidChallenge();
}

void DailyChallengeController::Begin(int32_t challengeIndex)
{
    TWUserState& state = UserMethods::PlayerState();
    DailyChallengeProgress& progress = state.GetDailyChallenge(challengeIndex);
    progress.ChallengeConfig = GetNewChallenge(challengeIndex);
    // If no challenge suits the player, name and config both stay empty, and the slot still counts
    // as empty.
    progress.ActiveChallenge = progress.ChallengeConfig ? progress.ChallengeConfig->name : "";
    // The slot may still count for a challenge that an update of the game has removed.
    progress.CompletedAmountOnChallenge = progress.GamesPlayed = 0;
    state.DailyChallengesUpdated();
}

DailyChallengeController::Challenge DailyChallengeController::GetValidChallenge() const
{
    const std::string previous = PreviousChallenge();
    const auto& staged = m_stagedQuestsAfterTutorial;
    const auto last = std::ranges::find(staged, previous, [](const Challenge& quest) { return quest->name; });
    // With the stages A, B, C, a previous A leads to B, while C, or a name that isn't in the list,
    // leads on to the random choice. Stages aren't checked with `IsConditionsValid`.
    if (last != staged.end() && last + 1 != staged.end()) return *(last + 1); // the staged challenges come in order

    std::vector<Challenge> valid = m_allChallenges;
    std::erase_if(valid, [&](const Challenge& challenge) { return !IsConditionsValid(*challenge); });
    std::vector<Challenge> others = valid;
    std::erase_if(others, [&](const Challenge& challenge) { return challenge->name == previous; });
    // With A, B and C valid and B the previous one, the draw is between A and C. If only B is
    // valid, `others` is empty and B comes again.
    if (!others.empty()) return Random::Pick(others);
    return valid.empty() ? nullptr : valid.front(); // rather the previous challenge again than none
}

// Keeps out challenges that the player couldn't work on now: a card they don't own, a picture they
// already have, or tournaments that their level hasn't unlocked.
bool DailyChallengeController::IsConditionsValid(const DailyChallenge& challenge) const
{
    const DailyChallenge::Objective& objective = challenge.GetObjective();
    const auto player = UserMethods::Player();
    switch (objective.GetQuest()) {
    case DailyChallenge::Quest::UseBoosterWithName:
        return BoosterHelper::IsUserOwningBooster(objective.m_stringValue);
    case DailyChallenge::Quest::SelectProfilePicture:
        return !HasPicture();
    case DailyChallenge::Quest::PlayTournamentGames:
        return player && player->GetLevel() >= GameConfigMethods::GetGameConfig().tournamentUnlockedAtLevel;
    default:
        return true;
    }
}

// ---- progress ----

void DailyChallengeController::OnGameOver(const MatchFigures& match, PlayerEndGameStatusProto status)
{
    TWUserState& state = UserMethods::PlayerState();
    // This comes before the checks of status and game type, so neither can hold up the tutorial.
    // While its challenge is active, no other slot counts the match.
    if (DailyChallengeProgress* tutorial = GetActiveTutorialChallenge()) {
        AddMatch(*tutorial, match); // the tutorial's match counts whatever its result
        return state.DailyChallengesUpdated();
    }
    if (status == PlayerEndGameStatusProto::Resigned || status == PlayerEndGameStatusProto::Left)
        return Debug::Log("status " + std::string(EnumNamePlayerEndGameStatusProto(status))); // the match doesn't count
    auto* slots = state.GetActiveDailyChallenges();
    if (!slots) return;
    // Completed challenges go on counting until their reward arrives, so an amount can exceed its
    // target.
    for (DailyChallengeProgress& progress : *slots)
        if (progress.ChallengeConfig && IsForCurrentGameType(*progress.ChallengeConfig)) AddMatch(progress, match);
    state.DailyChallengesUpdated();
}

void DailyChallengeController::OnPlayerChangedProfilePicture()
{
    auto* slots = UserMethods::PlayerState().GetActiveDailyChallenges();
    // The picture must already be in the player's data when this is called, or nothing is counted.
    if (!slots || !HasPicture()) return;
    for (DailyChallengeProgress& progress : *slots)
        if (progress.ChallengeConfig &&
            progress.ChallengeConfig->GetObjective().GetQuest() == DailyChallenge::Quest::SelectProfilePicture)
            ++progress.CompletedAmountOnChallenge;
    UserMethods::PlayerState().DailyChallengesUpdated();
    UserMethods::UpdatePlayerState();
    OnDailyChallengeUpdated();
}

// Asks for the target anew each time, so a changed setting also affects a challenge that is
// already running. An empty slot is never completed.
bool DailyChallengeController::IsQuestCompleted(const DailyChallengeProgress& progress)
{
    return progress.ChallengeConfig && progress.CompletedAmountOnChallenge >= progress.ChallengeConfig->GetTarget();
}

bool DailyChallengeController::IsActiveChallengeTutorial(const DailyChallengeProgress& progress) const
{
    return m_tutorialQuest && progress.ActiveChallenge == m_tutorialQuest->name;
}

// The result points into the player's own slots, so writing through it changes them.
DailyChallengeProgress* DailyChallengeController::GetActiveTutorialChallenge() const
{
    auto* slots = UserMethods::PlayerState().GetActiveDailyChallenges();
    if (!slots) return nullptr;
    const auto found = std::ranges::find_if(
        *slots, [this](const DailyChallengeProgress& progress) { return IsActiveChallengeTutorial(progress); });
    return found == slots->end() ? nullptr : &*found;
}

// ---- the end of a challenge ----

void DailyChallengeController::End(int32_t challengeIndex)
{
    const DailyChallengeProgress& progress = UserMethods::PlayerState().GetDailyChallenge(challengeIndex);
    if (!IsQuestCompleted(progress)) return; // another answer to the same claim has ended it
    // Has to be asked before the reset, which clears the name that it compares. `progress` refers
    // to the slot itself, not to a copy.
    const bool wasTutorial = IsActiveChallengeTutorial(progress);
    ResetChallenge(challengeIndex);
    // Fills the slot that was just emptied, so that the first stage doesn't wait for the pause to
    // end.
    if (wasTutorial) SetFirstStagedQuest();
    UserMethods::UpdatePlayerState();
    Claimed(); // only raises `OnDailyChallengeUpdated`
}

// A reward is a product. Purchases of an earlier run of the game are reported here, too.
void DailyChallengeController::OnProductPurchased(const CommerceProduct& product)
{
    const bool isLong = product.name == ProductConfigMethods::GetLongDailyQuestRewardProductName();
    const bool isShort = product.name == ProductConfigMethods::GetDailyQuestRewardProductName() ||
                         product.name == CommerceMethods::CommerceConfig().DailyTutorialQuestFinal;
    // For other products `slots` stays null, and nothing happens. The tutorial's reward ends the
    // challenge in the short slot.
    const auto* slots = isLong || isShort ? UserMethods::PlayerState().GetActiveDailyChallenges() : nullptr;
    const int32_t index = isLong ? LongChallenge : ShortChallenge;
    if (slots && index < std::ssize(*slots)) End(index);
}

void DailyChallengeController::ResetChallenge(int32_t challengeIndex)
{
    TWUserState& state = UserMethods::PlayerState();
    DailyChallengeProgress& progress = state.GetDailyChallenge(challengeIndex);
    // The next short challenge depends on the previous one, which mustn't be the long challenge.
    if (challengeIndex == ShortChallenge) SetPreviousDailyChallenge(progress.ActiveChallenge);
    // The empty name makes the constructor leave `ChallengeConfig` null, which marks the slot as
    // empty. It also wipes the old name, which therefore has to be remembered first.
    progress = DailyChallengeProgress("", EndOfPause(challengeIndex), /*completedAmount=*/0, /*gamesPlayed=*/0);
    state.DailyChallengesUpdated();
}

// The end, in ticks, of a pause that begins now: with `overrideDaily` the next midnight, else some hours from now.
int64_t DailyChallengeController::EndOfPause(int32_t challengeIndex)
{
    const GameConfig& config = GameConfigMethods::GetGameConfig();
    const int64_t now = CommonHelper::GetCurrentServerTime();
    int32_t hours = config.hoursUntilNextDailyChallenge;
    // Slots beyond the end of the list use its last entry: {4, 24} gives slot 0 four hours and
    // slot 1 a day, while {6} gives both six. Without a list, the single setting applies.
    if (const auto& list = config.hoursUntilNextDailyChallengeList; list && !list->empty())
        hours = (*list)[std::min(static_cast<size_t>(challengeIndex), list->size() - 1)];
    // The division drops the part of the day that has passed, so the midnight is that of UTC. At
    // exactly midnight, the pause lasts a whole day.
    return Times::TicksFromUnix(config.overrideDaily ? (now / Times::MillisecondsPerDay + 1) * Times::MillisecondsPerDay
                                                     : now + hours * Times::MillisecondsPerHour);
}

// If the device's clock was ahead when a pause began, the pause may end months from now. Called after a login, when the
// backend's time is known.
void DailyChallengeController::ShortenPauses()
{
    if (CommonHelper::IsTutorial() || UserMethods::PlayerState().GetActiveChallengeCount() == 0)
        return; // there is no pause to shorten
    auto* slots = UserMethods::PlayerState().GetActiveDailyChallenges();
    bool hasChanged = false;
    for (int32_t i = 0; slots && i < std::ssize(*slots); ++i) {
        int64_t& end = (*slots)[i].DailyChallengeTimestampEnd;
        // No pause that began earlier should end later than one that begins now. With six hours at
        // 10:00, an end at 15:00 stays, and one next month becomes 16:00. A shortened setting
        // therefore cuts running pauses, too.
        const int64_t latest = EndOfPause(i);
        hasChanged |= end > latest;
        end = std::min(end, latest);
    }
    if (!hasChanged) return;
    UserMethods::PlayerState().DailyChallengesUpdated();
    UserMethods::UpdatePlayerState();
    OnDailyChallengeUpdated();
}

void DailyChallengeController::SetPreviousDailyChallenge(const std::string& name)
{
    // An empty slot mustn't erase the remembered name, or the staged challenges would lose their
    // place.
    if (name.empty()) return;
    Preferences::Current().Set(m_previousChallengeKey, name);
    Preferences::Current().Save();
}

void DailyChallengeController::SetFirstStagedQuest()
{
    // Without stages the slot stays in its pause. The name of this first stage is remembered when
    // it is reset, which then leads `GetValidChallenge` to the second.
    if (!m_stagedQuestsAfterTutorial.empty())
        UserMethods::PlayerState().SetDailyChallenge(ShortChallenge, m_stagedQuestsAfterTutorial.front());
}

// Only fills up the amounts. The slots stay occupied until the rewards arrive and `End` runs.
void DailyChallengeController::DebugCompleteChallenge()
{
    auto* slots = UserMethods::PlayerState().GetActiveDailyChallenges();
    if (!slots) return;
    for (DailyChallengeProgress& progress : *slots)
        if (progress.ChallengeConfig) progress.CompletedAmountOnChallenge = progress.ChallengeConfig->GetTarget();
    UserMethods::PlayerState().DailyChallengesUpdated();
    UserMethods::UpdatePlayerState();
    OnDailyChallengeUpdated();
}

// Schedules a reminder for each slot: to finish its challenge, or that the next challenge can begin. Leaves out a
// reminder that would come less than an hour after the one before.
void DailyChallengeController::ScheduleChallengeNotification()
{
    const auto* slots = UserMethods::PlayerState().GetActiveDailyChallenges();
    if (!slots) return;
    int64_t latest = 0; // the time of the last reminder
    for (const DailyChallengeProgress& progress : *slots) {
        const bool isRunning = progress.ChallengeConfig != nullptr;
        const int64_t time =
            isRunning ? Time::UtcNow() + Times::MillisecondsPerDay
                      : Times::UnixFromTicks(progress.DailyChallengeTimestampEnd) + Times::MillisecondsPerMinute;
        // Two running challenges both give a time one day from now, so only the first gets a
        // reminder. A pause that ended over a minute ago gets none.
        if (time - latest <= Times::MillisecondsPerHour || time <= Time::UtcNow()) continue;
        latest = time;
        NotificationScheduler::ScheduleLocalNotification(
            time, "Tarnwick", Text(isRunning ? "notification.finish_challenge" : "notification.new_challenge"),
            NotificationScheduler::Vibrate, NotificationScheduler::NoSound);
    }
}
