/*
 * Pairs each booster with its localized name, sorts the pairs, then keeps only the boosters. Thus
 * a name is looked up once per booster, not at each comparison.
 */
#include "collection/SortedBoosters.h"

#include "services/boosters/BoosterLoader.h"
#include "ui/texts/Text.h"

#include <algorithm>
#include <string>
#include <utility>

std::vector<std::shared_ptr<const Booster>> SortedBoosters()
{
    std::vector<std::pair<std::string, std::shared_ptr<const Booster>>> named;
    for (const auto& booster : BoosterLoader::Instance()->GetAllBoosters())
        named.emplace_back(Text(booster->NameLocalisationKey()), booster);
    // Only the names are compared, and the sort isn't stable: boosters with equal names may come
    // in any order.
    std::ranges::sort(named, {}, &decltype(named)::value_type::first);
    std::vector<std::shared_ptr<const Booster>> boosters;
    for (auto& [name, booster] : named)
        boosters.push_back(std::move(booster));
    return boosters;
}
