#pragma once

#include "platform/json/Record.h"

#include <string>
#include <vector>

// The document "CommerceConfig1" of the server's settings: the names and prefixes by which the game recognises its
// products.
struct CommerceConfig {
    using List = std::vector<std::string>;

    std::string BoosterPrefix = "b_";
    std::string DailyQuestPrefix = "daily_quest_";
    std::string DailyTutorialQuest = "quest_tutorial_gems";
    std::string DailyTutorialQuestFinal = "quest_tutorial_gems"; // the reward for the tutorial's challenge
    std::string CoinPackPrefix = "coin_pack_";
    std::string GemPackPrefix = "gem_pack_";
    std::string SmallRandomCardPrefix = "bundle_all_"; // bundles of cards that the backend draws
    std::string BigRandomCardPrefix = "bundle_rare_";  // the same, with better cards
    std::string TilebackPrefix = "TileBack_";
    std::string PremiumCardPackPickerPrefix = "booster_pack_premium_picker";  // a pack from which players pick a card
    std::string PremiumCardPackRepickPrefix = "booster_pack_premium_repick_"; // another pick from the same pack
    std::string LevelUpProductStoreKey = "level_up_gems"; // a single one; the game gives all in the list below
    List LevelUpProductsStoreKey = {"level_up_gems", "level_up_coins"}; // the reward for a new level
    std::string TournamentRareCardPrefix = "TournamentRareCard_";
    std::string TournamenBundlesPrefix = "TournamentReward_";
    List TournamentBoosterRechargeIds = {"TournamentRecharge_common", "TournamentRecharge_rare",
                                         "TournamentRecharge_epic"}; // by rarity
    // Not used by this version of the game.
    List RechargeBoosterProducts = {"BoosterRecharge1Minute", "BoosterRecharge5Minutes", "BoosterRecharge15Minutes",
                                    "BoosterRecharge60Minutes"};
    // Offered to players who have too few gems.
    List RefillGemsProducts = {"gem_pack_1", "gem_pack_2", "gem_pack_3"};
    std::string RefillMissingEnergy = "Refill_one_energy"; // its price is that of one unit of energy
    std::string RefillAllMissingEnergy = "Refill_all_energy";
    std::string RefillAllMissingEnergyPart = "Refill_all_energy_part"; // makes up the rest of a full refill's price
    List StartBoosters = {"first_aid", "new_hand", "freeze_time"};     // every player has them
    std::string AdsFreeProductName = "AdFree";
    std::string AddEnergyProductName = "AddEnergy";
    std::string InviteFriendRewardPrefix = "InviteFriendsReward_";
    std::string UnlimitedEnergySmall = "Unlimited_energy_small";
    std::string UnlimitedEnergyBig = "Unlimited_energy_big";
    std::string StarterPack = "StarterPack";
    std::string StarterPackOneTime = "StarterPack_Onetime";
    FIELDS(CommerceConfig, BoosterPrefix, DailyQuestPrefix, DailyTutorialQuest, DailyTutorialQuestFinal, CoinPackPrefix,
           GemPackPrefix, SmallRandomCardPrefix, BigRandomCardPrefix, TilebackPrefix, PremiumCardPackPickerPrefix,
           PremiumCardPackRepickPrefix, LevelUpProductStoreKey, LevelUpProductsStoreKey, TournamentRareCardPrefix,
           TournamenBundlesPrefix, TournamentBoosterRechargeIds, RechargeBoosterProducts, RefillGemsProducts,
           RefillMissingEnergy, RefillAllMissingEnergy, RefillAllMissingEnergyPart, StartBoosters, AdsFreeProductName,
           AddEnergyProductName, InviteFriendRewardPrefix, UnlimitedEnergySmall, UnlimitedEnergyBig, StarterPack,
           StarterPackOneTime)
};
