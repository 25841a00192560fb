#pragma once

#include "connector/Commerce.h"
#include "platform/objects/Event.h"
#include "platform/objects/WorldValue.h"
#include "services/boosters/BoosterEnums.h"
#include "services/commerce/Purchases.h"
#include "services/tournaments/TournamentConfig.h"
#include "services/tournaments/TournamentData.h"
#include "services/tournaments/TournamentReward.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

struct Booster;

// The player's run in a tournament, which is stored in their document: entering, prizes, and the cards that it uses up.
class TournamentMethods {
public:
    using Product = std::shared_ptr<const OstrelConnector::CommerceProduct>;
    // Gets null if there is no reward, and also if the backend later refuses one that was already shown.
    using BundleReceiver = std::function<void(const std::shared_ptr<OstrelConnector::CommerceConsumeBundleResponse>&)>;
    using Tournaments = std::vector<std::shared_ptr<const Tournament>>;

    // Whether the player has won the last match of the run. Isn't stored when the game ends.
    static inline const WorldValue<bool> m_previousTournamentGameWasWon;

    // ---- the configuration ----

    static void Init();
    static std::optional<TournamentConfig> GetConfig();                   // parses the document anew
    static std::shared_ptr<const TournamentConfig> GetTournamentConfig(); // null while the server's settings have none
    static Tournaments GetAllTournaments();

    // The run as an earlier version of the game has stored it; null if there is none.
    static std::shared_ptr<TournamentData> GetCachedTournament();
    static void SaveTournamentData(const std::shared_ptr<TournamentData>& record);

    // ---- a run ----

    static void TryingToJoinTier(const TournamentTier& tier); // only raises the event
    static Event<const TournamentTier&>& OnTryingToJoinTournament();
    static void EnterTournament(const TournamentTier& tier);
    // Pays for the run that has just begun. The run ends again only if the player turns out to have too little money.
    static void PayFee(const OstrelConnector::CommerceProduct& fee);
    // The currency of a fee that couldn't be paid, until the player has been told.
    static std::optional<int32_t> GetUnpaidFee();
    static void ForgetUnpaidFee();
    // Raised when the backend has refused a fee, a prize or a recharged card: the run has ended, has been restored, or
    // the card is used up again.
    static Event<>& OnRunChanged();
    static void ResetTournament(); // ends the run; the caller saves the player's document

    // Ends the run and claims its prize. The receiver is called before this returns or, if the prize contains random
    // cards, when the backend has answered. Returns false if there was no prize.
    static bool ClaimTournament(const TournamentTier& tier, BundleReceiver receiverBundle);
    // Claims rewards that are given once a year, and marks them as claimed. The run goes on. Always returns true.
    static bool ClaimOneTimeRewardTournament(TournamentRewards& productsToClaim, const TournamentTier& tier,
                                             BundleReceiver receiverBundle);
    // Whether the rewards contain random cards, which only the backend's answer names. Looks at unclaimed rewards or,
    // with `ignoreClaimed`, at all.
    static bool ShouldWaitForResponse(const TournamentRewards& rewards, bool ignoreClaimed);
    // Returns what the player gets. Without a response, these are the contents of the bundles. With one, they are the
    // products in the response, and the tile backs in `productsToClaim` that the player doesn't own yet.
    static std::shared_ptr<OstrelConnector::CommerceConsumeBundleResponse>
    PredictResponseProducts(const TournamentRewards& productsToClaim, const std::vector<Product>& bundlesToPurchase,
                            std::shared_ptr<OstrelConnector::CommerceConsumeBundleResponse> responseFromServer);
    // Notes the run's wins if they are the player's record of the year in this tier. With `updateState`, also saves the
    // player's document.
    static void UpdateHighestWinTournament(const TournamentTier& tier, bool updateState);
    // Schedules reminders of tournaments that begin, and of the end of the tournament that the player takes part in.
    static void SheduleTournamentNotifications();

    // ---- the cards of a run ----

    // Cards beyond the start set can be played once in a run, until they are recharged.
    static bool IsBoosterLocked(const Booster& booster);
    static void SetBoosterAsConsumed(const Booster& booster);
    static Product GetProductForBooster(RarityLevel rarity);
    static int32_t CostOfRecharge(RarityLevel rarity);
    static bool CanAffordRechargePurchase(const Booster& booster);
    // The card can be played again at once, and is used up again if the backend refuses.
    static void BuyRechargeProduct(const Booster& booster, Purchases::Receiver receiver);
};
