#include "peers/KnownPlayer.h"

#include "connector/CommerceRequests.h"
#include "connector/ConnectorSettings.h"
#include "connector/Encryption.h"
#include "connector/FilePersistence.h"
#include "connector/QueueExecutor.h"
#include "peers/backend/Backend.h"
#include "peers/backend/MatchRewards.h"
#include "platform/device/Device.h"
#include "platform/files/Preferences.h"
#include "platform/objects/World.h"
#include "services/OwnBackend.h"
#include "services/player/TWUserState.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

constexpr const char* Reason = "brought_back"; // of the bookings that restore the balances

// The game's unanswered requests, as `QueueExecutor` stores them.
struct UnansweredRequests {
    std::vector<std::shared_ptr<RawRequest>> Requests;
    FIELDS(UnansweredRequests, Requests)
};

void RestoreRecord(Backend& backend, TarnwickUser user, const TWUserState& progress)
{
    Players& players = backend.GetPlayers();
    user.applicationAvatarUrl.reset(); // the picture itself was in the lost database
    players.Update(user.userId, user);
    if (user.session) players.AddSession(user.userId, *user.session);
    for (const Item& item : user.inventory.value_or(std::vector<Item>()))
        players.GetBooks().AddToInventory(user.userId, item.name, item.count);
    // Marks the introduction matches as rewarded, so that the player isn't rewarded for them again. The experience that
    // this adds is overwritten by the document below, which has all of the player's experience.
    RewardIntroMatches(backend, user.userId, WriteJson(progress));
    players.WriteDocument(user.userId, Players::PublicReadDocument, user.publicClientReadState.value_or("{}"));
}

void RestoreMoney(Books& books, int64_t player, IPersistence& files, int64_t now)
{
    for (const char* key : {"coinWallet", "gemsWallet", "dustWallet"})
        if (const auto wallet = files.Get<CommerceWallet>(key); wallet && wallet->userId == player)
            books.Book(player, wallet->currency, wallet->amount, Reason, now);

    // The game has already taken the price of its unanswered purchases from these balances. It sends the purchases
    // again, and the backend then takes the price, too. So the price is added here, or the player would pay twice.
    const auto unanswered = files.Get<UnansweredRequests>(
        QueueExecutor::PersistedRequestPrefixKey + std::to_string(player), std::make_shared<UnansweredRequests>());
    for (const auto& request : unanswered->Requests) {
        if (request->URI != RequestPurchase2::Api.uri &&
            request->URI != RequestPurchaseAndConsumeBundleProduct::Api.uri)
            continue;
        RequestPurchase2 purchase; // reads requests of both kinds: they have the same members
        purchase.ReadRecord(*JsonValue::Parse(request->GetJson()));
        for (const CommercePrice& price : purchase.product.prices)
            if (price.GetCurrencyId() == purchase.currency) // the price that the player has chosen to pay
                books.Book(player, price.currency, price.amount * std::max(1, purchase.numberOfProducts), Reason, now);
    }
}

} // namespace

void KnownPlayer::RestoreIn(Backend& backend)
{
    const std::lock_guard guard(backend.Lock());
    Players& players = backend.GetPlayers();
    if (players.HasHadPlayers()) return;

    const auto files =
        PersistenceFactory::Create((World::Current().DataFolder() / "kestrin").string(),
                                   Encryption::StringToByteArray(ConnectorSettings::Current().sharedKey));
    const auto user = files->Get<TarnwickUser>("player"); // of the last login, which may have been at another backend
    const int64_t player = Preferences::Current().Get(OwnBackend::PlayerIdKey, user ? user->userId : 0);
    if (player == 0) return;
    players.GetDatabase().RunInTransaction([&] {
        players.CreateWithId(player, Device::Current().GetId());
        if (user && user->userId == player)
            RestoreRecord(backend, *user, *files->Get("playerState", std::make_shared<TWUserState>()));
        RestoreMoney(players.GetBooks(), player, *files, backend.Now());
    });
}
