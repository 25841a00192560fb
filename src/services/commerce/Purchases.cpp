#include "services/commerce/Purchases.h"

#include "connector/Utils.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/commerce/EnergyMethods.h"
#include "services/player/UserMethods.h"

#include <algorithm>
#include <memory>

using OstrelConnector::Error;

namespace {

void ReadWallet(int32_t currency)
{
    switch (static_cast<CommerceCurrencyTypes>(currency)) {
    case CommerceCurrencyTypes::Coin:
        return CommerceMethods::UpdateAvailableCoins();
    case CommerceCurrencyTypes::Gem:
        return CommerceMethods::UpdateAvailableGems();
    case CommerceCurrencyTypes::Dust:
        return CommerceMethods::UpdateAvailableDust();
    }
}

Purchases::Answer Judge(const std::shared_ptr<Error>& error, const CommercePrice& price, int32_t count)
{
    if (!error) return Purchases::Answer::Bought;
    CommerceMethods::LocalPredictionOfCurrency({price}, count);
    if (OstrelConnector::Utils::IsServerError(error, "not_due")) return Purchases::Answer::NotDue;
    const bool isShort = OstrelConnector::Utils::IsServerError(error, "not_enough_currency");
    const bool canAfford = Purchases::CanAfford(price, count);
    ReadWallet(price.currency); // it may have been shown too full
    return isShort || !canAfford ? Purchases::Answer::TooLittleMoney : Purchases::Answer::Refused;
}

const CommercePrice* FirstPrice(const Purchases::Product& product)
{
    return product && !product->prices.empty() ? &product->prices.front() : nullptr;
}

// What a full bar is paid with. The prices belong to the products.
struct Refill {
    Purchases::Product base =
        CommerceMethods::GetProductWithName(CommerceMethods::CommerceConfig().RefillAllMissingEnergy);
    Purchases::Product part =
        CommerceMethods::GetProductWithName(CommerceMethods::CommerceConfig().RefillAllMissingEnergyPart);
    const CommercePrice* basePrice = FirstPrice(base);
    const CommercePrice* partPrice = FirstPrice(part);

    int32_t Parts() const
    {
        if (!basePrice || !partPrice || partPrice->amount <= 0) return 0;
        const int64_t rest = EnergyConfigMethods::PriceForRefillAll() - basePrice->amount;
        return static_cast<int32_t>(std::max<int64_t>(0, rest / partPrice->amount));
    }
    int64_t CostOfParts() const { return Parts() > 0 ? Parts() * partPrice->amount : 0; }
    int64_t Cost() const { return basePrice->amount + CostOfParts(); }
};

} // namespace

bool Purchases::CanAfford(const CommercePrice& price, int64_t count)
{
    CommerceProduct product;
    product.prices = {price};
    return CommerceMethods::CanAffordProduct(product, price.GetCurrencyId(), count);
}

void Purchases::Buy(const CommerceProduct& product, const CommercePrice& price, int32_t count, Receiver receiver)
{
    CommerceMethods::LocalPredictionOfCurrency({price}, -count);
    const auto answer = [price, count, receiver = std::move(receiver)](const auto&, const auto& error) {
        const Answer judged = Judge(error, price, count);
        if (receiver) receiver(judged);
    };
    if (count == 1)
        CommerceMethods::PurchaseProduct2(product, price.GetCurrencyId(), answer, false);
    else
        CommerceMethods::PurchaseProductMultiple(product, price.GetCurrencyId(), count, answer, false);
}

void Purchases::BuyBundle(const CommerceProduct& product, const CommercePrice& price,
                          std::function<void(Answer, const std::vector<ItemWithProduct>& awarded)> receiver)
{
    CommerceMethods::LocalPredictionOfCurrency({price}, -1);
    CommerceMethods::PurchaseAndConsumeBundleProduct(
        product, price.GetCurrencyId(),
        [price, receiver = std::move(receiver)](const auto& reply, const auto& error) {
            receiver(Judge(error, price, 1), reply ? reply->awardedProducts : std::vector<ItemWithProduct>());
        },
        false);
}

// ---- energy ----

void Purchases::BuyEnergy(const CommerceProduct& product, const CommercePrice& price, int32_t count, int32_t energy,
                          Receiver receiver)
{
    EnergyMethods::TryRegenerateEnergy();
    const int32_t before = UserMethods::PlayerState().currentEnergy;
    EnergyMethods::RefillEnergyAmount(energy, false);
    const int32_t added = UserMethods::PlayerState().currentEnergy - before;
    Buy(product, price, count, [added, receiver = std::move(receiver)](Answer answer) {
        if (answer != Answer::Bought) EnergyMethods::TakeBackEnergy(added);
        if (receiver) receiver(answer);
    });
}

int32_t Purchases::AmountOfPartsForRefillAll() { return Refill().Parts(); }

bool Purchases::CanAffordRefillAll()
{
    const Refill refill;
    if (!refill.basePrice) return false;
    CommercePrice whole = *refill.basePrice;
    whole.amount = refill.Cost();
    return CanAfford(whole, 1);
}

// Each of the two payments brings its share, so that a refusal of one takes no more than that.
void Purchases::BuyRefillAll(Receiver receiver)
{
    const Refill refill;
    if (!refill.basePrice) return receiver(Answer::Refused);
    struct Answers {
        int awaited = 1;
        Answer worst = Answer::Bought;
    };
    const int32_t parts = refill.Parts();
    const auto answers = std::make_shared<Answers>(Answers{.awaited = parts > 0 ? 2 : 1});
    const Receiver join = [answers, receiver = std::move(receiver)](Answer answer) {
        if (answer != Answer::Bought) answers->worst = answer;
        if (--answers->awaited == 0 && receiver) receiver(answers->worst);
    };
    EnergyMethods::TryRegenerateEnergy();
    const int64_t energy = std::max(0, EnergyConfigMethods::GetMaxEnergy() - UserMethods::PlayerState().currentEnergy);
    const auto ofParts = static_cast<int32_t>(energy * refill.CostOfParts() / std::max<int64_t>(1, refill.Cost()));
    BuyEnergy(*refill.base, *refill.basePrice, 1, static_cast<int32_t>(energy) - ofParts, join);
    if (parts > 0) BuyEnergy(*refill.part, *refill.partPrice, parts, ofParts, join);
}
