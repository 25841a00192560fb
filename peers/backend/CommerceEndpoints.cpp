#include "peers/backend/CommerceEndpoints.h"

#include "connector/CommerceRequests.h"
#include "peers/backend/Backend.h"
#include "peers/backend/Configuration.h"
#include "peers/backend/Packs.h"
#include "peers/backend/Shop.h"
#include "platform/log/Debug.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

using Wallets = std::vector<std::shared_ptr<CommerceWallet>>;

std::shared_ptr<CommerceWallet> ReadWallet(BackendCall& call, int32_t currency)
{
    auto wallet = std::make_shared<CommerceWallet>();
    wallet->userId = call.userId;
    wallet->currency = currency;
    wallet->amount = call.players.GetBooks().GetBalance(call.userId, currency);
    return wallet;
}

Wallets ReadWallets(BackendCall& call, std::vector<int32_t> currencies)
{
    std::ranges::sort(currencies);
    const auto repeated = std::ranges::unique(currencies);
    currencies.erase(repeated.begin(), repeated.end());
    Wallets wallets;
    for (const int32_t currency : currencies)
        wallets.push_back(ReadWallet(call, currency));
    return wallets;
}

// Fills in the player's inventory and the balances of these currencies.
void FillIn(WalletAndInventoryUpdateResponse& response, BackendCall& call, const std::vector<int32_t>& currencies)
{
    response.newInventory = call.players.GetBooks().GetInventory(call.userId);
    response.newBalances = ReadWallets(call, currencies);
}

// The three functions `Refresh` bring a stored answer up to date: the player may have bought or sold something since.
void Refresh(Wallets& wallets, BackendCall& call)
{
    for (std::shared_ptr<CommerceWallet>& wallet : wallets)
        wallet = ReadWallet(call, wallet->currency);
}
void Refresh(Purchase2Response& response, BackendCall& call)
{
    response.user = call.players.ReadFull(call.userId);
    Refresh(response.wallets, call);
}
void Refresh(WalletAndInventoryUpdateResponse& response, BackendCall& call)
{
    response.newInventory = call.players.GetBooks().GetInventory(call.userId);
    if (response.newBalances) Refresh(*response.newBalances, call);
}

// Adds an endpoint for requests that change what the player owns. Each request is carried out completely or not at all,
// and only once: if the client repeats it, because the answer was lost, it gets the stored answer, with the present
// balances.
template <class TRequest, class Function>
void AnswerOnce(Backend& backend, Function answer)
{
    backend.Answer<TRequest>([&backend, answer](const TRequest& request, BackendCall& call) {
        Books& books = call.players.GetBooks();
        const std::string id = request.GetRequestId(); // the same when the client repeats the request
        const std::string earlier = id.empty() ? "" : books.FindAnswer(call.userId, id);
        if (!earlier.empty()) {
            const auto response = ReadJson<std::shared_ptr<typename TRequest::ResponseType>>(earlier).value();
            Refresh(*response, call);
            return response;
        }
        std::shared_ptr<typename TRequest::ResponseType> response;
        books.GetDatabase().RunInTransaction([&] {
            const auto configuration = backend.GetConfiguration();
            Shop shop(*configuration, call);
            response = std::make_shared<typename TRequest::ResponseType>(answer(request, call, shop));
            if (!id.empty()) books.StoreAnswer(call.userId, id, WriteJson(*response), call.now);
        });
        return response;
    });
}

} // namespace

void AddCommerceEndpoints(Backend& backend)
{
    Packs::CreateTables(backend.GetPlayers().GetDatabase());
    backend.Answer<RequestCommerceDetails>([&backend](const RequestCommerceDetails&, BackendCall& call) {
        CommerceDetails details;
        details.products = backend.GetConfiguration()->catalogue->GetProducts();
        return details;
    });
    backend.Answer<RequestGetBalance>([](const RequestGetBalance& request, BackendCall& call) {
        // The game asks for its balances after each login. Refunds that are due are made now, so that it learns of
        // them.
        call.players.GetDatabase().RunInTransaction(
            [&] { Packs(call.players.GetBooks()).RefundExpired(call.userId, call.now); });
        return ReadWallet(call, ReadJson<int32_t>(request.currency).value_or(0));
    });
    backend.Answer<RequestGetMultipleBalances>([](const RequestGetMultipleBalances& request, BackendCall& call) {
        GetMultipleBalancesResponse response;
        response.wallet = ReadWallets(call, request.currencies);
        return response;
    });

    AnswerOnce<RequestPurchase2>(backend, [](const RequestPurchase2& request, BackendCall& call, Shop& shop) {
        shop.Buy(request.product.name, request.currency, request.numberOfProducts);
        Purchase2Response response;
        response.user = call.players.ReadFull(call.userId);
        response.wallets = ReadWallets(call, request.currencies.value_or(std::vector<int32_t>()));
        return response;
    });
    AnswerOnce<RequestPurchaseAndConsumeBundleProduct>(
        backend, [](const RequestPurchaseAndConsumeBundleProduct& request, BackendCall& call, Shop& shop) {
            CommerceConsumeBundleResponse response;
            response.awardedProducts = shop.BuyAndOpen(request.product.name, request.currency, request.numberOfProducts,
                                                       request.productBlacklist.value_or(std::vector<std::string>()));
            // If the client asks for balances, it also gets those that the bundle's contents have changed.
            std::vector<int32_t> currencies = request.currencies.value_or(std::vector<int32_t>());
            for (const ItemWithProduct& award : response.awardedProducts)
                if (request.currencies && award.product->walletAmount)
                    currencies.push_back(award.product->walletAmount->currency);
            FillIn(response, call, currencies);
            if (!request.currencies) response.newBalances.reset(); // rather than an empty list
            return response;
        });
    AnswerOnce<RequestConsumeBundleProduct>(
        backend, [](const RequestConsumeBundleProduct& request, BackendCall& call, Shop& shop) {
            CommerceConsumeBundleResponse response;
            response.awardedProducts =
                shop.OpenOwned(request.productName, request.productBlacklist.value_or(std::vector<std::string>()));
            FillIn(response, call, {Coins, Gems, Dust});
            return response;
        });
    // To consume a product, other than a bundle, is to sell it.
    AnswerOnce<RequestConsumeProduct>(backend, [](const RequestConsumeProduct& request, BackendCall& call, Shop& shop) {
        shop.Sell(request.productName, request.currency, request.numberOfProducts);
        WalletAndInventoryUpdateResponse response;
        FillIn(response, call, {request.currency});
        return response;
    });
    AnswerOnce<RequestConsumeProductBatch>(
        backend, [](const RequestConsumeProductBatch& request, BackendCall& call, Shop& shop) {
            CommerceConsumeProductBatchResponse response;
            std::vector<int32_t> currencies;
            for (const RequestConsumeProduct& sale : request.commerceRequests) {
                // The game has already added the money. If the sale fails, it needs the true balance all the more.
                currencies.push_back(sale.currency);
                try {
                    shop.Sell(sale.productName, sale.currency, sale.numberOfProducts);
                } catch (const BackendError& error) {
                    Debug::LogWarning("can't sell " + sale.productName + ": " + error.what());
                    response.unsuccessfulCommerceRequests.push_back(sale.productName);
                }
            }
            FillIn(response, call, currencies);
            return response;
        });
}
