/*
 * Makes purchases whose effect shows before the backend has answered. A purchase becomes an
 * `Order`: `Begin` notes the product as pending and lowers the shown balance, a function of
 * `CommerceMethods` sends the request, and its callback runs `End`, which drops the note, undoes
 * the balance on an error and turns the error into an `Answer`. `Begin` and `End` must run once
 * each per purchase, as the pending names are counted. Energy is handed out first and its amount
 * travels in a memo, so that `Advance` can take it back after a refusal, even in a later run
 * through `OnStoredRefusal`.
 */
#include "services/commerce/Purchases.h"

#include "connector/Utils.h"
#include "platform/objects/WorldValue.h"
#include "services/Methods.h"
#include "services/commerce/Advance.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/commerce/EnergyMethods.h"
#include "services/player/UserMethods.h"

#include <algorithm>
#include <memory>
#include <set>
#include <string>

using OstrelConnector::Error;

namespace {

// A multiset, because the same product can be bought again before the first answer: it stays
// pending until the last of these purchases is answered. `std::less<>` allows a search by
// `string_view` without making a string.
const WorldValue<std::multiset<std::string, std::less<>>> s_pending; // names of products, once for each purchase

// The memo's text is the amount that `BuyEnergy` has really added. Text that can't be read as a
// number takes back 0.
const Advance s_energyAdvance("energy", Advance::Retries::UntilAnswered, [](const std::string& amount, const auto&) {
    EnergyMethods::TakeBackEnergy(ReadJson<int32_t>(amount).value_or(0));
});

// A reason other than these three becomes `Refused`, which `End` may still turn into
// `TooLittleMoney`.
Purchases::Answer ReadAnswer(const std::shared_ptr<Error>& error)
{
    const auto isError = [&](std::string_view reason) { return OstrelConnector::Utils::IsServerError(error, reason); };
    if (isError("not_due")) return Purchases::Answer::NotDue;
    if (isError("already_owned")) return Purchases::Answer::AlreadyOwned;
    return isError("not_enough_currency") ? Purchases::Answer::TooLittleMoney : Purchases::Answer::Refused;
}

// A purchase. After `Begin`, the wallets show the balance that the purchase will leave. If it fails, `End` shows the
// old balance again.
struct Order {
    CommerceProduct product;
    CommercePrice price;
    int32_t count = 1;
    // Makes `ShowChange` add the product's contents as well as subtract its price.
    bool isReward = false;
    OstrelConnector::Memo memo = {};

    void Begin() const
    {
        s_pending->insert(product.name);
        ShowChange(1);
    }
    Purchases::Answer End(const std::shared_ptr<Error>& error) const
    {
        // Erases by iterator, so that a single entry goes. Erasing by name would drop all
        // purchases of this product that still wait. The name must be in the set, so `Begin` has
        // to come first.
        s_pending->erase(s_pending->find(product.name));
        if (!error) return Purchases::Answer::Bought;
        // The price must be given back before `CanAfford` is asked, or it would count twice. With
        // 100 coins and a price of 60, the wallets show 40 up to here and 100 afterwards.
        ShowChange(-1);
        // Some refusals don't name their reason: then the balance tells whether it was too low.
        const bool canAfford = Purchases::CanAfford(price, count);
        CommerceMethods::UpdateAvailableCoins(); // what the wallets show may be wrong
        CommerceMethods::UpdateAvailableGems();
        CommerceMethods::UpdateAvailableDust();
        Purchases::Answer answer = ReadAnswer(error);
        // Only the vague answer is refined. A reason that the server has named stands, whatever
        // the balance is.
        if (answer == Purchases::Answer::Refused && !canAfford) answer = Purchases::Answer::TooLittleMoney;
        // Other errors, such as those that the executor doesn't count as a refusal, leave in place
        // what the player got in advance.
        if (OstrelConnector::QueueExecutor::IsRefusal(error)) Advance::Revoke(memo.text, {answer, price.currency});
        return answer;
    }

private:
    // `sign` is 1 to show the purchase, and -1 to undo that.
    void ShowChange(int64_t sign) const
    {
        // With a count of 3, showing the purchase applies the price -3 times, and undoing it
        // applies the price 3 times, so the two cancel out.
        CommerceMethods::LocalPredictionOfCurrency({price}, -sign * count);
        if (isReward) CommerceMethods::LocalPredictionOfCurrency(product, sign);
    }
};

// `buy` is one of the two functions of `CommerceMethods` that buy a bundle and open it.
void BuyAndOpen(const Order& order, decltype(CommerceMethods::PurchaseAndConsumeBundleProduct)& buy,
                Purchases::BundleReceiver receiver)
{
    // Comes before the request, so that `End` finds the pending name however early the answer
    // arrives.
    order.Begin();
    // The callback holds its own copy of the order, because the caller's is gone by the time the
    // backend answers.
    const auto onAnswer = [order, receiver = std::move(receiver)](const auto& reply, const auto& error) {
        const Purchases::Answer result = order.End(error);
        if (receiver) receiver(result, reply ? reply->awardedProducts : std::vector<ItemWithProduct>());
    };
    buy(order.product, order.price.GetCurrencyId(), onAnswer, CommerceMethods::SyncWallets, order.memo);
}

void BuyWithoutOpening(const Order& order, Purchases::Receiver receiver)
{
    order.Begin();
    const auto onAnswer = [order, receiver = std::move(receiver)](const auto&, const auto& error) {
        const Purchases::Answer result = order.End(error);
        if (receiver) receiver(result);
    };
    const std::string currency = order.price.GetCurrencyId();
    if (order.count == 1)
        CommerceMethods::PurchaseProduct2(order.product, currency, onAnswer, CommerceMethods::SyncWallets, order.memo);
    else
        CommerceMethods::PurchaseProductMultiple(order.product, currency, order.count, onAnswer,
                                                 CommerceMethods::SyncWallets, order.memo);
}

// The result points into the product, so it may be used only as long as the product lives. It is
// null if there is no product or the product has no price.
const CommercePrice* FirstPrice(const Purchases::Product& product)
{
    return product && !product->prices.empty() ? &product->prices.front() : nullptr;
}

// The price of a full energy bar: that of one `base` product and, for the rest, of some `part` products.
struct Refill {
    // Members are initialized in the order of their declaration, so the products must stay above
    // the prices that are taken from them.
    Purchases::Product base =
        CommerceMethods::GetProductWithName(CommerceMethods::CommerceConfig().RefillAllMissingEnergy);
    Purchases::Product part =
        CommerceMethods::GetProductWithName(CommerceMethods::CommerceConfig().RefillAllMissingEnergyPart);
    const CommercePrice* basePrice = FirstPrice(base); // owned by the product, null if it can't be bought
    const CommercePrice* partPrice = FirstPrice(part);

    int32_t Parts() const
    {
        if (!basePrice || !partPrice || partPrice->amount <= 0) return 0;
        // With 100 for a full bar, a base price of 40 and parts of 25, the rest is 60, which makes
        // 2 parts. The division rounds down, so the player pays 90, not 100. A base price above
        // the full price gives no parts.
        const int64_t rest = EnergyConfigMethods::PriceForRefillAll() - basePrice->amount;
        return static_cast<int32_t>(std::max<int64_t>(0, rest / partPrice->amount));
    }
    int64_t CostOfParts() const { return Parts() > 0 ? Parts() * partPrice->amount : 0; }
    // Needs a base price, so callers check `basePrice` first.
    int64_t Cost() const { return basePrice->amount + CostOfParts(); }
};

} // namespace

bool Purchases::CanAfford(const CommercePrice& price, int64_t count)
{
    // `CanAffordProduct` takes a product, so one is made up here that has nothing but this price.
    CommerceProduct product;
    product.prices = {price};
    return CommerceMethods::CanAffordProduct(product, price.GetCurrencyId(), count);
}

bool Purchases::IsPending(std::string_view product) { return s_pending->contains(product); }

bool Purchases::IsPendingInAnyRun(std::string_view product)
{
    // `s_pending` is filled by `Begin` alone, so requests left from earlier runs have to be found
    // in the queue. Purchases with and without opening are requests of different types, hence the
    // two lists.
    const auto isForProduct = [&](const auto& request) { return request.product.name == product; };
    const OstrelConnector::QueueExecutor& queue = *Methods::QueueExecutor();
    return IsPending(product) ||
           std::ranges::any_of(queue.ListWaiting<OstrelConnector::RequestPurchase2>(), isForProduct) ||
           std::ranges::any_of(queue.ListWaiting<OstrelConnector::RequestPurchaseAndConsumeBundleProduct>(),
                               isForProduct);
}

void Purchases::Buy(const CommerceProduct& product, const CommercePrice& price, int32_t count, Receiver receiver,
                    OstrelConnector::Memo memo)
{
    BuyWithoutOpening({.product = product, .price = price, .count = count, .memo = std::move(memo)},
                      std::move(receiver));
}

void Purchases::BuyBundle(const CommerceProduct& product, const CommercePrice& price, BundleReceiver receiver)
{
    BuyAndOpen({product, price}, CommerceMethods::PurchaseAndConsumeBundleProduct, std::move(receiver));
}

void Purchases::BuyDrawnCards(const CommerceProduct& product, const CommercePrice& price, BundleReceiver receiver)
{
    BuyAndOpen({product, price}, CommerceMethods::PurchaseAndConsumeBoosterBundleProduct, std::move(receiver));
}

void Purchases::Claim(const CommerceProduct& reward, BundleReceiver receiver, OstrelConnector::Memo memo)
{
    // Both ways below call the receiver without a check, so an empty one is replaced here.
    if (!receiver) receiver = [](Answer, const auto&) {};
    // Nothing is sent in this case, so no `End` will run. What the memo stands for must therefore
    // be revoked here, and the receiver is called before `Claim` returns.
    if (reward.prices.empty()) {
        constexpr int32_t NoCurrency = 0;
        Advance::Revoke(memo.text, {Answer::Refused, NoCurrency});
        return receiver(Answer::Refused, {});
    }
    const Order order{.product = reward, .price = reward.prices.front(), .isReward = true, .memo = std::move(memo)};
    // Only bundles are opened. Other rewards report an empty list even if the purchase succeeds.
    if (reward.type == CommerceMethods::BUNDLE)
        BuyAndOpen(order, CommerceMethods::PurchaseAndConsumeBoosterBundleProduct, std::move(receiver));
    else
        BuyWithoutOpening(order, [receiver = std::move(receiver)](Answer answer) { receiver(answer, {}); });
}

void Purchases::OnStoredRefusal(const OstrelConnector::Memo& memo, const std::string& currency,
                                const std::shared_ptr<Error>& error)
{
    // No `Order` of this run belongs to the purchase, so there is no pending name or shown balance
    // to undo. The balance isn't consulted either: a refusal without a known reason stays
    // `Refused`.
    Advance::Revoke(memo.text, {ReadAnswer(error), ReadJson<int32_t>(currency).value_or(0)});
}

// ---- energy ----

void Purchases::BuyEnergy(const CommerceProduct& product, const CommercePrice& price, int32_t count, int32_t energy,
                          Receiver receiver)
{
    // Energy that is due through time is added first, so that it doesn't count as bought and isn't
    // taken back after a refusal.
    EnergyMethods::TryRegenerateEnergy();
    const int32_t before = UserMethods::PlayerState().currentEnergy;
    EnergyMethods::RefillEnergyAmount(energy, /*withOverShoot=*/false);
    // The difference is measured because the refill may add less than was asked for. If 5 are
    // asked for and the energy goes from 18 to 20, the memo says 2, and a refusal takes back 2.
    const int32_t added = UserMethods::PlayerState().currentEnergy - before;
    Buy(product, price, count, std::move(receiver), s_energyAdvance.MakeMemo(std::to_string(added)));
}

int32_t Purchases::AmountOfPartsForRefillAll() { return Refill().Parts(); }

bool Purchases::CanAffordRefillAll()
{
    const Refill refill;
    if (!refill.basePrice) return false;
    // A single price stands for both purchases, so that their sum is checked. Each of them alone
    // might be affordable when both together aren't.
    CommercePrice whole = *refill.basePrice;
    whole.amount = refill.Cost();
    return CanAfford(whole, /*count=*/1);
}

// Each of the two purchases brings its share of the energy, so that a refusal of one takes back only that share.
void Purchases::BuyRefillAll(Receiver receiver)
{
    const Refill refill;
    if (!refill.basePrice) return receiver(Answer::Refused);
    struct Answers {
        int awaited = 1;
        Answer result = Answer::Bought; // of both purchases: if one fails, its answer
    };
    const int32_t parts = refill.Parts();
    // Both copies of `join` share this object. The number of awaited answers is settled before the
    // first purchase begins, so an early answer can't end the wait too soon.
    const auto answers = std::make_shared<Answers>(Answers{.awaited = parts > 0 ? 2 : 1});
    // Reports once, after the last answer. A success doesn't overwrite a failure: `Refused`
    // followed by `Bought` gives `Refused`. If both fail, the later answer counts.
    const Receiver join = [answers, receiver = std::move(receiver)](Answer answer) {
        if (answer != Answer::Bought) answers->result = answer;
        if (--answers->awaited == 0 && receiver) receiver(answers->result);
    };
    EnergyMethods::TryRegenerateEnergy();
    // Energy above the maximum would make the difference negative, so it is cut off at 0.
    const int64_t energy = std::max(0, EnergyConfigMethods::GetMaxEnergy() - UserMethods::PlayerState().currentEnergy);
    // The energy is split by cost. If 30 are missing, and the parts cost 50 of 90, they bring 30 *
    // 50 / 90 = 16, and the base product brings the other 14, so rounding loses nothing. The lower
    // limit of 1 avoids a division by zero if all is free.
    const auto energyOfParts =
        static_cast<int32_t>(energy * refill.CostOfParts() / std::max<int64_t>(1, refill.Cost()));
    BuyEnergy(*refill.base, *refill.basePrice, /*count=*/1, static_cast<int32_t>(energy) - energyOfParts, join);
    if (parts > 0) BuyEnergy(*refill.part, *refill.partPrice, parts, energyOfParts, join);
}
