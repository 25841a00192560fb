/*
 * Turns what happens in the game into named events with keys and values for the backend's log. A
 * tracking function fills a `Keys`, often through the helpers at the top, and passes it to
 * `LogCustomEvent`, which drops the event or adds figures about the player and the connection
 * before sending it. The configured level, shared by them all, decides which events pass. Most
 * figures are read from the player's state at the moment of the call, so it matters whether the
 * caller reports before or after changing that state.
 */
#include "services/analytics/AnalyticsManager.h"

#include "platform/objects/WorldValue.h"
#include "platform/text/Join.h"
#include "realtime/connection/SocketTcpConnection.h"
#include "realtime/schema/end_state_generated.h"
#include "services/analytics/OstrelEvents.h"
#include "services/boosters/Booster.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/commerce/EnergyMethods.h"
#include "services/friends/FriendsMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/MatchFigures.h"
#include "services/player/MatchStakes.h"
#include "services/player/UserMethods.h"
#include "services/settings/RankingConfigMethods.h"
#include "words/MoveResultSimple.h"

#include <algorithm>

namespace {

using Keys = AnalyticsManager::Keys;
using Level = AnalyticsManager::EventLevel;

// Until `SetEventLevel` is called, events with the numbers 0 to 2 are sent and `Verbose` ones (3)
// are dropped.
const WorldValue<Level> s_eventLevel(Level::Interesting);

// Reads the stored note about the match, which is there even before the match begins.
bool IsTournamentMatch() { return MatchStakes::GetTournamentMatch() != TournamentMatch::None; }

// The id "42" becomes "tutorial_42" in the tutorial, so its matches can be told apart by the room
// alone. Use this for every `roomId`, or the events of one match won't fit together.
std::string RoomId(const std::string& gameId) { return (CommonHelper::IsTutorial() ? "tutorial_" : "") + gameId; }

// The key is sent even if the player has no tournament id, then with an empty text.
void AddTournamentId(Keys& keys) { keys.Add("tournamentId", UserMethods::PlayerState().TournamentUUID.value_or("")); }

void AddTournament(Keys& keys)
{
    AddTournamentId(keys);
    // What goes out as the name is the tier of the active tournament.
    keys.Add("tournamentName", UserMethods::PlayerState().ActiveTournamentTier);
}

// Adds the state of the run as it is now. Call it before anything resets the wins, losses or used
// boosters.
void AddTournamentRun(Keys& keys)
{
    AddTournament(keys);
    const TWUserState& state = UserMethods::PlayerState();
    keys.Add("wins", state.TournamentWins)
        .Add("losses", state.TournamentLosses)
        .Add("usedBoosters", Join(state.TournamentBoosterUsages))
        .Add("boosterCollection", BoosterHelper::GetAmountOfBoostersUserOwns());
}

// Assumes that the energy for the selection hasn't been drawn yet: with 10 energy and a cost of 3,
// it reports 7 as `currentEnergy`. `TrackOutOfEnergy` sends the same key without subtracting
// anything.
void AddEnergy(Keys& keys)
{
    const int32_t cost = EnergyMethods::EnergyDrawnForSelection();
    keys.Add("energyForSelection", cost)
        .Add("currentEnergy", UserMethods::PlayerState().currentEnergy - cost) // what would be left
        .Add("maxEnergy", EnergyConfigMethods::GetMaxEnergy());
}

} // namespace

// The number isn't checked. One below 0 stops all events, even `Critical` ones; one above 3 lets
// all levels through.
void AnalyticsManager::SetEventLevel(int32_t level) { *s_eventLevel = static_cast<EventLevel>(level); }

void AnalyticsManager::LogCustomEvent(const std::string& name, EventLevel level, EventLevel minimumLevel)
{
    LogCustomEvent(name, Keys(), level, minimumLevel);
}

// `keys` is a copy, so the keys added here don't show up in the caller's list. With the level at
// `Interesting` (2), an `Important` event (1) passes and a `Verbose` one (3) doesn't. Callers have
// built their keys by then, so a dropped event still costs that work.
void AnalyticsManager::LogCustomEvent(const std::string& name, Keys keys, EventLevel level, EventLevel minimumLevel)
{
    // The higher the level, the less important the event. `minimumLevel` is a second level, which the game never sets.
    if (*s_eventLevel < level || *s_eventLevel < minimumLevel) return;
    // Without a player the event is still sent, but lacks both the level and the trophies.
    if (const auto player = UserMethods::Player())
        keys.Add("level", player->GetLevel()).Add("trophies", UserMethods::PublicPlayerState().trophies);
    keys.Add("ipv6Only", OstrelRTP::SocketTcpConnection::IsIpv6Only());
    OstrelEvents::LogCustomEvent(name, keys.Values());
}

// ---- matches ----

void AnalyticsManager::TrackStartGame(const MatchFigures& figures)
{
    // Asked once, so that the tournament's keys and the choice of the hand below agree.
    const bool isTournament = IsTournamentMatch();
    Keys keys;
    if (isTournament) AddTournamentRun(keys);
    // Tournaments and classic matches have separate selections; the wrong type would report cards
    // that aren't in this match.
    keys.Add("selectedBoosters", Join(BoosterHelper::GetSelectedHand(isTournament ? BoosterSelectType::Tournament
                                                                                  : BoosterSelectType::Classic)))
        .Add("roomId", RoomId(figures.gameId))
        .Add("isAgainstBot", !figures.botProfile.empty())
        .Add("isTutorial", CommonHelper::IsTutorial());
    // An empty profile means that the opponent is no bot. `isAgainstBot` is sent in both cases,
    // the profile only for a bot.
    if (!figures.botProfile.empty()) keys.Add("botProfile", figures.botProfile);
    // An id of 0 counts as unknown, and its key is left out rather than sent as 0.
    if (figures.playerUserId) keys.Add("playerUserId", figures.playerUserId);
    if (figures.opponentUserId) keys.Add("opponentUserId", figures.opponentUserId);
    keys.Add("isFirstPlayer", figures.isFirstPlayer)
        .Add("isAgainstFriend", FriendsMethods::GetUserFromFriendList(figures.opponentUserId) != nullptr);
    LogCustomEvent("StartGame", keys, Level::Important);
    if (CommonHelper::IsTutorial()) StoreDayOfFirstMatch(); // the tutorial is every player's first match
}

// The turn comes from the parameter here, not from `figures.turn` as in `TrackPlayedBooster`.
void AnalyticsManager::TrackSubmitTurn(const MatchFigures& figures, const MoveResultSimple* move, int turn,
                                       int64_t timeLeft, bool timeRanOut)
{
    Keys keys;
    if (IsTournamentMatch()) AddTournamentId(keys);
    keys.Add("timeLeft", timeLeft)
        .Add("roomId", RoomId(figures.gameId))
        .Add("turn", turn)
        .Add("score", figures.score)
        .Add("hand", figures.hand)
        .Add("timeRanOut", timeRanOut);
    // After a pass both keys are missing, which differs from a word that scored 0.
    if (move) keys.Add("scoreThisTurn", move->GetScore()).Add("playedWord", move->GetWord());
    // This depends on the configured level, not on that of the event: at `Interesting` the turn is
    // sent without the board, at `Verbose` with it.
    if (*s_eventLevel == Level::Verbose) keys.Add("board", figures.board);
    LogCustomEvent("SubmitTurn", keys, Level::Interesting);
}

void AnalyticsManager::TrackSubmitIncorrectWord(const std::string& gameId, int turn, int64_t timeLeft,
                                                SubmitFailedReason reason)
{
    const bool isTutorial = CommonHelper::IsTutorial();
    Keys keys;
    keys.Add("timeLeft", timeLeft)
        .Add("turn", turn)
        .Add("failedReason", EnumeratorName(reason))
        .Add("roomId", RoomId(gameId));
    // The stored note about a tournament is ignored in the tutorial, whose matches belong to none.
    if (!isTutorial && IsTournamentMatch()) AddTournamentId(keys);
    // Failed attempts in the tutorial pass at the default level. Those in other matches need the
    // level `Verbose`.
    LogCustomEvent("TriedSubmit", keys, isTutorial ? Level::Interesting : Level::Verbose);
}

void AnalyticsManager::TrackPlayedBooster(const MatchFigures& figures, const Booster& booster)
{
    Keys keys;
    if (IsTournamentMatch()) AddTournamentId(keys);
    keys.Add("roomId", RoomId(figures.gameId))
        .Add("turn", figures.turn)
        .Add("score", figures.score)
        .Add("hand", figures.hand)
        .Add("boosterId", booster.boosterInternalName);
    if (*s_eventLevel == Level::Verbose) keys.Add("board", figures.board);
    LogCustomEvent("PlayedBooster", keys, Level::Important);
}

void AnalyticsManager::TrackCompleteGame(const MatchFigures& figures, PlayerEndGameStatusProto endStatus)
{
    Keys keys;
    if (IsTournamentMatch()) AddTournament(keys);
    // With 10 turns at most, a match that ends with `turn` at 11 is reported as 10, while one that
    // ends early in turn 6 stays 6.
    keys.Add("roomId", RoomId(figures.gameId))
        .Add("turn", std::min(figures.turn, figures.maxTurns)) // after the last turn, `turn` is one more
        .Add("score", figures.score)
        .Add("endGameType", std::string(EnumNamePlayerEndGameStatusProto(endStatus)))
        .Add("isFirstPlayer", figures.isFirstPlayer);
    LogCustomEvent("CompleteGame", keys, Level::Important);
    // Doesn't depend on the event level: the marketing services hear of the match even if the log
    // doesn't.
    ReportMatchToMarketingServices(endStatus);
}

// Sends the name and the number of the step. They can differ: `Step_20_Select_Username` goes out
// as 25.
void AnalyticsManager::TrackTutorialFunnel(TutorialTrackingStep step)
{
    LogCustomEvent("TutorialFunnel",
                   Keys().Add("tutorialStep", EnumeratorName(step)).Add("step", static_cast<int32_t>(step)),
                   Level::Important);
}

// The league is worked out from the current trophies, so call this once they have been updated.
// `LogCustomEvent` adds the trophies themselves.
void AnalyticsManager::TrackRankChanged()
{
    const int32_t trophies = UserMethods::PublicPlayerState().trophies;
    const int32_t league = RankingConfigMethods::GetRankingForTrophyCount(trophies).leagueId;
    LogCustomEvent("RankChanged", Keys().Add("leagueId", league), Level::Important);
}

// ---- cards and energy ----

void AnalyticsManager::TrackBackFromBoosterSelectView(BoosterSelectType selectType)
{
    Keys keys;
    keys.Add("selectType", EnumeratorName(selectType));
    // For other types the event carries nothing but `selectType`.
    if (selectType == BoosterSelectType::Classic) {
        AddEnergy(keys);
        std::vector<std::string> names;
        for (const auto& booster : BoosterHelper::GetSelectedBoosters(selectType)) // the hand as last saved
            names.push_back(booster->boosterInternalName);
        keys.Add("selectedBoosters", Join(names));
    }
    LogCustomEvent("BackFromBoosterSelect", keys, Level::Important);
}

// The player has clicked Play, but the selected cards can't be played.
void AnalyticsManager::TriedClickingPlay(BoosterSelectType selectType)
{
    LogCustomEvent("TriedClickingPlay",
                   Keys().Add("selectedBoosters", Join(BoosterHelper::GetSelectedHand(selectType))), Level::Important);
}

void AnalyticsManager::TrackConsumeEnergy()
{
    // The cost comes from the current selection, so report before the selection changes.
    Keys keys;
    AddEnergy(keys);
    keys.Add("selectedBoosters", Join(BoosterHelper::GetSelectedHand(BoosterSelectType::Classic)));
    LogCustomEvent("ConsumeEnergy", keys, Level::Important);
}

void AnalyticsManager::TrackOutOfEnergy()
{
    LogCustomEvent("OutOfEnergy",
                   Keys()
                       .Add("currentEnergy", UserMethods::PlayerState().currentEnergy)
                       .Add("missingEnergy", EnergyMethods::AdditionalEnergyNeededForSelection()),
                   Level::Important);
}

// The energy is read when this is called. Whether it includes what the player has just bought
// depends on whether the state has been updated by then.
void AnalyticsManager::TrackOutOfEnergyClosed(OutOfEnergyClosedReason reason)
{
    LogCustomEvent("OutOfEnergyClosed",
                   Keys()
                       .Add("closedReason", EnumeratorName(reason))
                       .Add("currentEnergy", UserMethods::PlayerState().currentEnergy)
                       .Add("missingEnergy", EnergyMethods::AdditionalEnergyNeededForSelection())
                       .Add("maxEnergy", EnergyConfigMethods::GetMaxEnergy()),
                   Level::Important);
}

// The keys start with capitals, unlike those of most events, and have to be looked up in that
// spelling.
void AnalyticsManager::TrackCardPick(int cardIndex, int respinIndex, const std::string& pack)
{
    LogCustomEvent("CardPick", Keys().Add("Card", cardIndex).Add("Respin", respinIndex).Add("Pack", pack),
                   Level::Interesting);
}

// Dropped at the default level, though the lookup of the booster is still made.
void AnalyticsManager::TrackViewedBooster(const Booster& booster)
{
    const std::string& name = booster.boosterInternalName;
    LogCustomEvent("ViewedBooster",
                   Keys().Add("boosterId", name).Add("isUnlocked", BoosterHelper::IsUserOwningBooster(name)),
                   Level::Verbose);
}

// ---- tournaments ----

void AnalyticsManager::TrackEnterTournament()
{
    Keys keys;
    AddTournament(keys);
    LogCustomEvent("EnterTournament", keys, Level::Important);
}

// The figures of the run come from the player's state, so this has to be called before claiming
// clears them.
void AnalyticsManager::TrackClaimTournament()
{
    Keys keys;
    AddTournamentRun(keys);
    LogCustomEvent("ClaimTournament", keys, Level::Important);
}

void AnalyticsManager::TrackTournamentRechargeBooster(const std::string& boosterId)
{
    Keys keys;
    AddTournamentRun(keys);
    keys.Add("boosterId", boosterId);
    LogCustomEvent("TournamentRechargeBooster", keys, Level::Important);
}

// ---- friends, rewards, dialogs and advertisements ----

void AnalyticsManager::TrackAddFriend(AddFriendMethod method, int64_t friendUserId)
{
    // The reports to both services ignore the event level. The friend's id and the method go only
    // to the log.
    TrackAttribution(Tokens().addFriendsEventToken);
    SocialKit::Current().LogEvent("AddFriend", {});
    LogCustomEvent("AddFriend", Keys().Add("friendUserID", friendUserId).Add("addMethod", EnumeratorName(method)),
                   Level::Important);
}

void AnalyticsManager::TrackInviteFriend(const std::string& shareMethod)
{
    TrackAttribution(Tokens().inviteFriendsEventToken);
    SocialKit::Current().LogEvent("InviteFriend", {});
    Keys keys;
    if (!shareMethod.empty()) keys.Add("shareMethod", shareMethod);
    LogCustomEvent("InviteFriend", keys, Level::Important);
}

// Reports the reward of a daily challenge, or the daily reward.
void AnalyticsManager::TrackChallengeClaim(const std::vector<OstrelConnector::ItemWithProduct>& rewards,
                                           const std::string& challengeId, int gamesPlayed)
{
    std::vector<std::string> names;
    int64_t gems = 0, coins = 0, energy = 0;
    for (const OstrelConnector::ItemWithProduct& reward : rewards) {
        // A reward without a product is left out of the names as well as the sums.
        if (!reward.product) continue;
        const OstrelConnector::CommerceProduct& product = *reward.product;
        names.push_back(product.name);
        // Energy is recognized by the start of the product's name and counted by `count`; coins
        // and gems are counted by the amount in the product's wallet. Energy is tested first, so
        // such a product never counts as a currency. `HasAmount` has to come before `walletAmount`
        // is used. Energy with a count of 5 and a product of 100 coins give energy 5, coins 100
        // and gems 0. Other products appear only in `products`.
        if (product.name.starts_with(CommerceMethods::CommerceConfig().AddEnergyProductName))
            energy += reward.count;
        else if (product.HasAmount() && product.walletAmount->GetCurrencyId() == CommerceMethods::CoinsCurrencyID)
            coins += product.Amount();
        else if (product.HasAmount() && product.walletAmount->GetCurrencyId() == CommerceMethods::GemsCurrencyID)
            gems += product.Amount();
    }
    LogCustomEvent("ChallengeClaim",
                   Keys()
                       .Add("products", Join(names))
                       .Add("challengeId", challengeId)
                       .Add("gamesPlayed", gamesPlayed)
                       .Add("gems", gems)
                       .Add("coins", coins)
                       .Add("energy", energy),
                   Level::Important);
}

void AnalyticsManager::TrackChallengeRemove() { LogCustomEvent("ChallengeRemove", Level::Important); }

void AnalyticsManager::TrackRateUsDialog(int stars, RateUsDialogClicked closeReason, const std::string& feedback)
{
    LogCustomEvent("RateUsDialog",
                   Keys().Add("star", stars).Add("closeReason", EnumeratorName(closeReason)).Add("feedback", feedback),
                   Level::Important);
}

void AnalyticsManager::TrackNotificationDialog(const std::string& dialog, PermissionAcceptState acceptState)
{
    LogCustomEvent("NotificationDialog",
                   Keys().Add("dialogName", dialog).Add("acceptState", EnumeratorName(acceptState)), Level::Important);
}

// The caller chooses the level here. Clicks are reported to the attribution service separately, by
// `TrackAdClickedAttribution`.
void AnalyticsManager::TrackAdEvent(AdCategory category, const std::string& info, bool generatedRevenue,
                                    EventLevel level)
{
    LogCustomEvent(
        "ShowAd",
        Keys().Add("ad_class", EnumeratorName(category)).Add("ad_info", info).Add("generated_rev", generatedRevenue),
        level);
}
