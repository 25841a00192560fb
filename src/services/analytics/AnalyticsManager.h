#pragma once

#include "connector/Request.h"
#include "platform/device/MarketingServices.h"
#include "platform/objects/Singleton.h"

#include <cstdint>
#include <initializer_list>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

class MoveResultSimple;
struct Booster;
struct MatchFigures;
enum class BoosterSelectType : int32_t;
enum class PlayerEndGameStatusProto : int8_t;

namespace OstrelConnector {
struct ItemWithProduct;
}

// How far a new player has come in the tutorial. Tiler is the guide and the first opponent.
enum class TutorialTrackingStep : int32_t {
    Unknown = 0,
    Step_1_MainMenuVisible = 1,
    Step_2_PlayerClickedPlay = 2,
    Step_3_GameLoaded = 3,
    Step_4_TilerShowsGhostedTilesHello = 4,
    Step_5_Submit_Hello = 5,
    Step_6_TilerPlacedMango = 6,
    Step_7_PlayerShouldMakeRemix = 7,
    Step_8_TilerPlaceHome = 8,
    Step_9_RevealFirstAid = 9,
    Step_10_ActivateFirstAid = 10,
    Step_11_TilerSubmitWordTurn6 = 11,
    Step_12_RevealNewHand = 12,
    Step_13_ActivateNewHand = 13,
    Step_14_PlayerSubmitWordOnItsOwn = 14,
    Step_15_TilerSubmitTurn8 = 15,
    Step_16_RevealFreezeTime = 16,
    Step_17_PlayerSubmitWordLastRound = 17,
    Step_18_TilerSubmitWordLastRound = 18,
    Step_20_Select_Username = 25, // 25 is right; there is no step 19
    // Steps that not every player takes.
    Conditional_PlayerRunningOutOfTime = 200,
    Conditional_Skip_Tutorial = 201,
};
ENUMERATORS(TutorialTrackingStep, Unknown, Step_1_MainMenuVisible, Step_2_PlayerClickedPlay, Step_3_GameLoaded,
            Step_4_TilerShowsGhostedTilesHello, Step_5_Submit_Hello, Step_6_TilerPlacedMango,
            Step_7_PlayerShouldMakeRemix, Step_8_TilerPlaceHome, Step_9_RevealFirstAid, Step_10_ActivateFirstAid,
            Step_11_TilerSubmitWordTurn6, Step_12_RevealNewHand, Step_13_ActivateNewHand,
            Step_14_PlayerSubmitWordOnItsOwn, Step_15_TilerSubmitTurn8, Step_16_RevealFreezeTime,
            Step_17_PlayerSubmitWordLastRound, Step_18_TilerSubmitWordLastRound, Step_20_Select_Username,
            Conditional_PlayerRunningOutOfTime, Conditional_Skip_Tutorial)

enum class AdCategory : int32_t { interstitials = 0, videos = 1 };
ENUMERATORS(AdCategory, interstitials, videos)

enum class AddFriendMethod : int32_t { Search = 0, RecentOpponent = 1 };
ENUMERATORS(AddFriendMethod, Search, RecentOpponent)

// Why the popup that offers energy was closed. "TopUp" is the energy missing for the selected cards, "RefillAll" a full
// bar; the rest of the name says what the player paid with.
enum class OutOfEnergyClosedReason : int32_t {
    TopUpCoins = 0,
    TopUpGems = 1,
    TopUpAd = 2,
    RefillAllCoins = 3,
    RefillAllGems = 4,
    OutOfCoins = 5, // too few coins or gems
    Cancel = 6,     // never sent, like `CancelGems`
    CancelGems = 7,
};
ENUMERATORS(OutOfEnergyClosedReason, TopUpCoins, TopUpGems, TopUpAd, RefillAllCoins, RefillAllGems, OutOfCoins, Cancel,
            CancelGems)

// The player's answer when asked whether the game may send notifications.
enum class PermissionAcceptState : int32_t {
    Accept = 0,
    DeclineNative = 1, // in the device's own dialog; never sent
    Decline = 2,
};
ENUMERATORS(PermissionAcceptState, Accept, DeclineNative, Decline)

// How the player has closed the popup that asks for a rating of the game.
enum class RateUsDialogClicked : int32_t {
    ClosedByClickingOutside = 0,
    LaterClicked = 1,
    LaterInFeedbackClicked = 2, // "later" when asked what could be better
    GooglePlayRating = 3,
    AppStoreRating = 4,
    DidSendFeedback = 5,
};
ENUMERATORS(RateUsDialogClicked, ClosedByClickingOutside, LaterClicked, LaterInFeedbackClicked, GooglePlayRating,
            AppStoreRating, DidSendFeedback)

// The tokens that the attribution service has issued for its events. An event without one isn't reported.
struct AttributionTokens {
    std::string revenueEventToken;
    std::string addFriendsEventToken;
    std::string inviteFriendsEventToken;
    std::string matchCompleteEventToken;
    std::string played3GamesEventToken;
    std::string played5GamesEventToken;
    std::string played10GamesEventToken;
    std::string played30GamesEventToken;
    std::string played10GamesFirstDayEventToken;
    std::string adClickedEventToken;
    FIELDS(AttributionTokens, revenueEventToken, addFriendsEventToken, inviteFriendsEventToken, matchCompleteEventToken,
           played3GamesEventToken, played5GamesEventToken, played10GamesEventToken, played30GamesEventToken,
           played10GamesFirstDayEventToken, adClickedEventToken)
};

// Reports what players do. There is a function for each event. Events go to the backend's log, and a few also to the
// attribution and social services, if the device has them.
class AnalyticsManager : public Singleton<AnalyticsManager> {
public:
    // How important an event is. Events whose number is above the configured level aren't sent.
    enum class EventLevel : int32_t { Critical = 0, Important = 1, Interesting = 2, Verbose = 3 };
    // Why a word wasn't accepted.
    enum class SubmitFailedReason : int32_t { NoTiles = 0, NotOnStart = 1, NotInLine = 2, IncorrectWord = 3 };

    // Names and values, in the order in which they are sent.
    class Keys {
    public:
        Keys() = default;
        Keys(std::initializer_list<std::pair<std::string, std::string>> values) : m_values(values) {}

        template <class T>
        Keys& Add(std::string key, const T& value)
        {
            if constexpr (std::is_arithmetic_v<T>)
                m_values.emplace_back(std::move(key), OstrelConnector::InvariantText(value));
            else
                m_values.emplace_back(std::move(key), value);
            return *this;
        }
        const std::vector<std::pair<std::string, std::string>>& Values() const { return m_values; }

    private:
        std::vector<std::pair<std::string, std::string>> m_values;
    };

    // Called with the configured level when the game starts. A later configuration doesn't change it.
    static void SetEventLevel(int32_t level);
    // Both add the player's trophies and level in the game to the event. They send it only if the configured
    // `EventLevel` includes both `level` and `minimumLevel`.
    static void LogCustomEvent(const std::string& name, EventLevel level,
                               EventLevel minimumLevel = EventLevel::Critical);
    static void LogCustomEvent(const std::string& name, Keys keys, EventLevel level,
                               EventLevel minimumLevel = EventLevel::Critical);

    // ---- matches ----

    static void TrackStartGame(const MatchFigures& figures);
    // `move` is null if the player has passed. `timeLeft` is in milliseconds.
    static void TrackSubmitTurn(const MatchFigures& figures, const MoveResultSimple* move, int turn, int64_t timeLeft,
                                bool timeRanOut);
    static void TrackSubmitIncorrectWord(const std::string& gameId, int turn, int64_t timeLeft,
                                         SubmitFailedReason reason);
    static void TrackPlayedBooster(const MatchFigures& figures, const Booster& booster);
    static void TrackCompleteGame(const MatchFigures& figures, PlayerEndGameStatusProto endStatus);
    static void TrackTutorialFunnel(TutorialTrackingStep step);
    static void TrackRankChanged();

    // ---- cards and energy ----

    static void TrackBackFromBoosterSelectView(BoosterSelectType selectType);
    // The player has clicked Play, but the selected cards can't be played.
    static void TriedClickingPlay(BoosterSelectType selectType);
    static void TrackConsumeEnergy();
    static void TrackOutOfEnergy();
    static void TrackOutOfEnergyClosed(OutOfEnergyClosedReason reason);
    // `respinIndex` is how many cards the player has picked from the pack before.
    static void TrackCardPick(int cardIndex, int respinIndex, const std::string& pack);
    static void TrackViewedBooster(const Booster& booster);

    // ---- tournaments ----

    static void TrackEnterTournament();
    static void TrackClaimTournament();
    static void TrackTournamentRechargeBooster(const std::string& boosterId);

    // ---- friends ----

    static void TrackAddFriend(AddFriendMethod method, int64_t friendUserId);
    static void TrackInviteFriend(const std::string& shareMethod); // the device's name for it; may be empty

    // ---- rewards, dialogs and advertisements ----

    // The player has claimed the reward of a daily challenge, or the daily reward.
    static void TrackChallengeClaim(const std::vector<OstrelConnector::ItemWithProduct>& rewards,
                                    const std::string& challengeId, int gamesPlayed);
    static void TrackChallengeRemove(); // the player has removed a daily challenge
    static void TrackRateUsDialog(int stars, RateUsDialogClicked closeReason, const std::string& feedback);
    // `dialog` is the name of the preference that stores the answer.
    static void TrackNotificationDialog(const std::string& dialog, PermissionAcceptState acceptState);
    static void TrackAdEvent(AdCategory category, const std::string& info, bool generatedRevenue, EventLevel level);
    static void TrackAdClickedAttribution(AdCategory category);
    // Called when the player has bought something in a store, for real money.
    static void TrackRevenueEvent(const Revenue& price);

protected:
    void OnWake() override;
    void OnStart() override;
    void OnPause(bool paused) override;

private:
    // ---- reports to the marketing services, in AnalyticsManagerMarketing.cpp ----

    static const AttributionTokens& Tokens();
    static void TrackAttribution(const std::string& token, const AttributionService::Parameters& parameters = {});
    static void ReportMatchToMarketingServices(PlayerEndGameStatusProto endStatus);
    static void StoreDayOfFirstMatch();
    static void TrackPlay10GamesFirstDay();

    std::string m_attributionAppTokenAndroid;
    std::string m_attributionAppTokenAmazon;
    AttributionTokens m_tokens;
    // Replace `m_tokens` in builds for Amazon, except for `played10GamesFirstDayEventToken` and `adClickedEventToken`.
    AttributionTokens m_amazonTokens;
    PUBLISH(AnalyticsManager, Singleton<AnalyticsManager>, m_attributionAppTokenAndroid, m_attributionAppTokenAmazon,
            m_tokens, m_amazonTokens)
};

ENUMERATORS(AnalyticsManager::SubmitFailedReason, NoTiles, NotOnStart, NotInLine, IncorrectWord)
