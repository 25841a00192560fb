/*
 * Runs the search for an opponent, from the request to the host until an opponent is found or an
 * error ends it. StartMatchMaking sends the player's data and subscribes to the host; from then on
 * OnProcessStateChanged receives the lifecycle and picks the handler. The hand kept in
 * selectedBoosters links the steps: it goes out with the request, then helps to choose a bot and
 * is logged with errors. Errors leave the view, except a pause, which starts a new search.
 */
#include "matchscreen/screens/PreGameView.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Join.h"
#include "realtime/room/RoomServerInfoModel.h"
#include "realtime/schema/end_state_generated.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/boosters/BoosterHelper.h"
#include "services/boosters/BoosterLoader.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/player/MatchStakes.h"
#include "services/player/UserMethods.h"
#include "services/settings/RankingConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/alerts/Alert.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/texts/Text.h"

using OstrelRTP::ProcessState;
using OstrelRTP::RtpHost;
using OstrelRTP::RtpLifeCycleHandler;
using OstrelRTP::StateErrorType;

// HandleError calls this again after a pause, so the hand, trophies and other values are read
// afresh for each search.
void PreGameView::StartMatchMaking()
{
    // Must come before the parameters are built, which join this hand into one string. The member
    // keeps it for OpponentFound and TrackStateError.
    selectedBoosters = FillAndGetHand();
    RtpHost::MatchingParameters parameters{
        {"trophies", std::to_string(UserMethods::PublicPlayerState().trophies)},
        {"level", std::to_string(UserMethods::Player()->GetLevel())},
        {"language", std::string(EnumeratorName(LanguageSelection::GetAppLanguage()))},
        {"boosters", Join(selectedBoosters)},
        {"tileBackId", std::to_string(UserMethods::PlayerState().TileBackId)}};
    // The key exists only for tournaments; other matches leave it out instead of sending "false".
    if (IsTournament()) parameters["doNotGiveWinRewardCoins"] = "true";
    RtpHost& host = *RtpHost::Instance();
    host.StartNewMatchingLifecycle(std::move(parameters));
    host.OnProcessStateChanged.Add(this, &PreGameView::OnProcessStateChanged);
}

// Returns the cards that the player has chosen. Empty places of a classic hand are filled from the start set, and stay
// filled until the game ends or the player chooses others.
std::vector<std::string> PreGameView::FillAndGetHand()
{
    // The tournament hand is returned as it is, with any empty places.
    if (IsTournament()) return BoosterHelper::GetSelectedHand(BoosterSelectType::Tournament);
    const BoosterLoader& loader = *BoosterLoader::Instance();
    // Taken by reference, so the cards filled in below are written into the helper's own hand; the
    // caller gets a copy.
    std::vector<std::string>& hand = BoosterHelper::GetSelectedHand(BoosterSelectType::Classic);
    for (size_t i = 0; i < hand.size(); ++i) {
        if (!hand[i].empty()) continue;
        // Picks a card that isn't in the hand yet, if there is one.
        auto booster = loader.GetRandomBoosterFromStartSet(loader.GetBoostersWithNames(hand));
        // The fallback takes the start card with the same index, even if the hand has it already:
        // with hand[2] empty and nothing left to pick, it is GetStartBoosters().at(2). The start
        // cards must reach that index, because `at` throws otherwise.
        if (!booster) booster = loader.GetStartBoosters().at(i);
        hand[i] = booster->boosterInternalName;
    }
    return hand;
}

void PreGameView::StopListening()
{
    if (RtpHost* host = RtpHost::Instance())
        host->OnProcessStateChanged.Remove(this, &PreGameView::OnProcessStateChanged);
}

void PreGameView::OnProcessStateChanged(RtpLifeCycleHandler& lifeCycle)
{
    switch (lifeCycle.GetProcessState()) {
    case ProcessState::ConnectedToRoom:
        return OpponentFound(lifeCycle);
    case ProcessState::Ended: // before the match has opened
        return ShowGenericServerError();
    case ProcessState::Error:
        return HandleError(lifeCycle);
    default:
        return;
    }
}

void PreGameView::OpponentFound(RtpLifeCycleHandler& lifeCycle)
{
    SceneObjectExtensions::CustomActivate(*m_cancelButton, false);
    AnimateTileOpponentFound();
    // A bot is recognised by its id alone. Its user must be set before GetOpponent is read below,
    // since the trophy change is computed from that user.
    if (lifeCycle.GetOpponentId() == OstrelRTP::RoomServerInfoModel::BotOpponentId) {
        AIBehaviourManager& bots = *AIBehaviourManager::Instance();
        bots.ResetAIBehaviour();
        lifeCycle.SetOpponent(bots.GetSelectedAIBehaviour(selectedBoosters).GetAITarnwickUser());
    }

    // Stores the trophies that leaving the match costs. If the game is closed during the match, the next start
    // takes them off.
    const auto opponent = std::dynamic_pointer_cast<TarnwickUser>(lifeCycle.GetOpponent());
    // An opponent of another type, or none, casts to null; then no stakes are stored.
    if (!opponent) return;
    MatchStakes::SetTrophyChange(RankingConfigMethods::GetTrophyChange(*opponent, PlayerEndGameStatusProto::Left));
    MatchStakes::Save();
}

void PreGameView::HandleError(const RtpLifeCycleHandler& lifeCycle)
{
    const auto error = lifeCycle.GetStateErrorDescription();
    // Without a description the type falls back to UnSpecified, which ends in the generic error.
    const StateErrorType type = error ? error->type : StateErrorType::UnSpecified;
    if (type == StateErrorType::ApplicationPaused) { // the game was in the background: searches again
        // Unsubscribes first because StartMatchMaking adds the listener again. This path returns
        // before TrackStateError, so a pause is neither logged nor shown.
        StopListening();
        return StartMatchMaking();
    }
    TrackStateError(lifeCycle);
    if (type == StateErrorType::StateTimeout)
        AlertMessage(Text("alert.match_making.bad_connection.title"),
                     Text("alert.match_making.bad_connection.description"));
    else if (type == StateErrorType::ServiceDown)
        AlertMessage(Text("alert.match_making.server_down.title"),
                     Text("alert.match_making.server_down.description", Text("alert.google_play_store")));
    else
        ShowGenericServerError();
}

void PreGameView::TrackStateError(const RtpLifeCycleHandler& lifeCycle) const
{
    const auto error = lifeCycle.GetStateErrorDescription().value_or(OstrelRTP::StateErrorDescription());
    AnalyticsManager::Keys keys{{"StateErrorType", std::string(EnumeratorName(error.type))},
                                {"Message", error.message},
                                {"StateErrorReference", error.stateErrorReference.value_or("")}};
    if (const auto previous = lifeCycle.GetPreviousState()) keys.Add("PreviousStateName", *previous);
    keys.Add("language", EnumeratorName(LanguageSelection::GetAppLanguage())).Add("boosters", Join(selectedBoosters));
    if (IsTournament()) keys.Add("doNotGiveWinRewardCoins", std::string("true"));
    keys.Add("tileBackId", UserMethods::PlayerState().TileBackId);
    AnalyticsManager::LogCustomEvent("RtpLifeCycleErrorAtMatching", keys, AnalyticsManager::EventLevel::Important);
}

void PreGameView::ShowGenericServerError()
{
    AlertMessage(Text("alert.server_error_title"), Text("alert.server_error_description"));
}

// Leaves the view and shows the error.
void PreGameView::AlertMessage(const std::string& title, const std::string& message)
{
    LeaveView();
    Alert::Instance()->ShowSimpleError(title, message);
    CallCancelledCallback();
}
