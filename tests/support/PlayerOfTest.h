#pragma once

#include "connector/Times.h"
#include "peers/LocalPeers.h"
#include "peers/backend/Configuration.h"
#include "peers/backend/MatchRewards.h"
#include "platform/device/RecordingDevice.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "services/Methods.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/EnergyMethods.h"
#include "services/commerce/ProductConfigMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "services/tournaments/TournamentMethods.h"

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>

// A player whose game has no screens: the test calls the services as the screens would. The game can be ended at any
// moment and started again with the same files, and so can the backend.
class PlayerOfTest : public Object {
public:
    using HttpExecutor = OstrelConnector::HttpExecutor;

    explicit PlayerOfTest(const std::string& device = "phone", uint32_t seed = 1) : m_device(device), m_seed(seed)
    {
        StartBackend();
        id = backend->GetPlayers().Create(device);
        backend->GetPlayers().WriteDocument(id, "private_client_read_write_type", R"({"TutorialPlayed":true})");
        StartGame();
    }

    // ---- the game and the backend ----

    // Replaces a running backend, as after a crash: the new backend knows only what is on disk.
    void StartBackend()
    {
        backend.reset();
        backend = std::make_shared<Backend>(Backend::Options{.settings = OstrelConnector::ConnectorSettings::Current(),
                                                             .database = m_files.DataFolder() / "backend.sqlite",
                                                             .clock = [this] { return now; }});
        if (world) Connect();
    }
    void EndGame()
    {
        if (Methods::QueueExecutor()) Methods::QueueExecutor()->Persistence = nullptr; // stores no more, as if killed
        world.reset();
    }
    void StartGame()
    {
        EndGame();
        world = std::make_unique<World>(WorldOptions{.dataFolder = m_files.DataFolder(), .randomSeed = ++m_seed});
        Time::SetUtcNow(now);
        LocalPeers::Join(backend);
        RecordingDevice::Current().id = m_device;
        SceneObject::Instantiate("menu_cameras");
        SceneObject::Instantiate("game_system").KeepAcrossScenes();
        Connect();
        bool isLoggedIn = false;
        UserMethods::OnLogin().Add(this, [&](TarnwickUser&) { isLoggedIn = true; });
        WaitUntil([&] { return isLoggedIn && CommerceMethods::commerceDetailsRecieved(); });
        UserMethods::OnLogin().Remove(this);
        FinishRequests();
    }
    // Set this function if the test needs a bad connection to the backend. It makes a new one at each start of the game
    // or the backend.
    std::function<std::shared_ptr<HttpExecutor>(std::shared_ptr<Backend>)> makeNetwork;

    // Runs one frame, however long. A request is sent in one frame, and its answer received in a later one.
    void PassSeconds(double seconds)
    {
        world->Step(seconds);
        now = Time::UtcNow();
    }
    void PassHours(double hours) { PassSeconds(hours * 3600); }
    void WaitUntil(const std::function<bool()>& condition)
    {
        for (int step = 0; !condition(); ++step) {
            if (step > 5000) throw std::runtime_error("what the test waits for hasn't happened within 5000 seconds");
            PassSeconds(1);
        }
    }
    // Runs until the queue of requests has been empty for 5 seconds.
    void FinishRequests()
    {
        for (int idleSeconds = 0; idleSeconds < 5;) {
            PassSeconds(1);
            idleSeconds = Methods::QueueExecutor()->GetRequestsOut() == 0 ? idleSeconds + 1 : 0;
        }
    }

    // ---- the player's actions ----

    void WinMatch() { PlayMatch(/*won=*/true); }
    // Does what the game and the match server do for a match, without playing it: takes the energy, gives the rewards,
    // and counts the match.
    void PlayMatch(bool won)
    {
        EnergyMethods::TryRegenerateEnergy();
        EnergyMethods::TryConsumeEnergyForSelection();
        EndStateForPlayerProtoT end;
        end.Status = won ? PlayerEndGameStatusProto::Won : PlayerEndGameStatusProto::Lost;
        const RewardFunction giveRewards = MakeRewardFunction(*backend);
        giveRewards({id, {}}, end);
        const auto player = UserMethods::Player();
        player->publicClientReadState = end.NewPublicClientReadState;
        UserMethods::PersistPlayer(player);
        CommerceMethods::LocalPredictCoinChange(end.GainedCoins);
        TWUserState& state = UserMethods::PlayerState();
        ++state.GamesPlayed;
        state.GamesWon += won;
        UserMethods::UpdatePlayerState();
    }

    // Returns false if the player can't afford the product. The shown balance changes at once. Without a currency, pays
    // the product's first price.
    bool Buy(const std::string& name, const char* currency = nullptr, int32_t count = 1)
    {
        const auto product = CommerceMethods::GetProductWithName(name);
        const std::string paidWith = currency ? currency : product->prices.front().GetCurrencyId();
        if (!CommerceMethods::CanAffordProduct(*product, paidWith, count)) return false;
        for (const CommercePrice& price : product->prices)
            if (price.GetCurrencyId() == paidWith) CommerceMethods::LocalPredictionOfCurrency({price}, -count);
        if (count == 1)
            CommerceMethods::PurchaseProduct2(*product, paidWith, /*receiver=*/nullptr, CommerceMethods::SyncWallets);
        else
            CommerceMethods::PurchaseProductMultiple(*product, paidWith, count, /*receiver=*/nullptr,
                                                     CommerceMethods::SyncWallets);
        return true;
    }
    // Claims a reward: a bundle that costs nothing.
    void Claim(const std::string& bundle)
    {
        const auto product = CommerceMethods::GetProductWithName(bundle);
        CommerceMethods::PurchaseAndConsumeBundleProduct(*product, product->prices.front().GetCurrencyId(),
                                                         /*receiver=*/nullptr, CommerceMethods::SyncWallets);
    }

    // Buys the pack and picks one of the cards in it: a card that the player doesn't have yet, or else one that is sold
    // at once.
    void OpenPack(const CommerceProduct& pack)
    {
        CommerceMethods::PurchaseProduct2(
            pack, pack.prices.front().GetCurrencyId(),
            [this, config = pack.config.value_or("")](const auto& reply, const auto&) {
                if (reply)
                    PickCard(
                        BoosterHelper::GetBoosterSelection(ProductConfigMethods::GetSelectionRulesForPack(config)));
            },
            CommerceMethods::SyncWallets);
    }

    int64_t GetBackendBalance(int32_t currency) { return backend->GetPlayers().GetBooks().GetBalance(id, currency); }
    int32_t CountCards() { return BoosterHelper::GetAmountOfBoostersUserOwns(); }

    int64_t now = 1'767'225'600'000; // milliseconds since 1970: the first day of 2026
    bool picksBlindly = false;       // takes the first card of a pack, new or not: people see only the backs
    std::shared_ptr<Backend> backend;
    std::unique_ptr<World> world;
    int64_t id = 0;

private:
    void Connect()
    {
        LocalPeers::Join(backend);
        std::shared_ptr<HttpExecutor>& executor = Methods::QueueExecutor()->Executor;
        LocalPeers::Current().Connect(executor);
        if (makeNetwork) executor = makeNetwork(backend);
    }
    void PickCard(const BoosterHelper::Definitions& cards)
    {
        auto card = cards.front();
        for (const auto& other : cards)
            if (!picksBlindly && !BoosterHelper::IsUserOwningBooster(other->boosterInternalName)) card = other;
        const bool isSpare = BoosterHelper::IsUserOwningBooster(card->boosterInternalName);
        const auto product = CommerceMethods::GetBoosterProduct(card->boosterInternalName);
        CommerceMethods::PurchaseProduct2(
            *product, product->prices.front().GetCurrencyId(),
            [product, isSpare](const auto& reply, const auto&) {
                if (reply && isSpare)
                    CommerceMethods::ConsumeProduct(*product, /*amountToConsume=*/1, Dust, /*receiver=*/nullptr);
            },
            CommerceMethods::SyncWallets);
    }

    World m_files; // only for its folder, in which the game and the backend keep their files
    const std::string m_device;
    uint32_t m_seed;
};
