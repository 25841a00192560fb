#include "peers/backend/Configuration.h"

#include "platform/files/AuthoredRecord.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/settings/InboxConfigMethods.h"
#include "services/settings/RankingConfig.h"

#include <functional>

namespace {

// Visits the JSON files of a resource folder in the order of their names.
void ForEachFile(const char* folder, const std::function<void(const std::string& name, std::string_view text)>& visit)
{
    for (const std::filesystem::path& path : Resources::List(folder, ".json"))
        if (const auto resource = Resources::Load(path.string())) visit(path.stem(), resource->Text());
}

std::string FillYear(std::string text, int32_t year)
{
    constexpr std::string_view placeholder = "{year}";
    for (size_t offset = text.find(placeholder); offset != text.npos; offset = text.find(placeholder, offset))
        text.replace(offset, placeholder.size(), std::to_string(year));
    return text;
}

template <class T>
T ReadDocument(const std::string& name, const std::string& text)
{
    std::string error;
    const std::optional<T> document = ReadJson<T>(text, &error);
    if (!document) Debug::LogError(name + " can't be read: " + error);
    return document.value_or(T());
}

// Like `ReadDocument`. Also logs members that `T` doesn't have, since they are probably misspelt.
template <class T>
T ReadSettings(const std::string& name, const std::string& text)
{
    const T settings = ReadDocument<T>(name, text);
    try {
        if (const auto json = JsonValue::Parse(text)) RequireKnownMembers(*json, settings);
    } catch (const JsonError& fault) {
        Debug::LogError(name + ": " + fault.what());
    }
    return settings;
}

// Adds the "power level" of every card: its price in energy, which is the same as its mana cost.
std::string AddPowerLevels(const std::string& name, const std::string& text, const std::vector<Card>& cards)
{
    auto energy = ReadSettings<EnergyConfig>(name, text);
    if (!energy.powerLevel) energy.powerLevel.emplace();
    for (const Card& card : cards)
        energy.powerLevel->push_back({card.name, card.manaCost});
    return WriteJson(energy);
}

} // namespace

Configuration::Configuration(int32_t year)
{
    ForEachFile("boosters", [&](const std::string& name, std::string_view text) {
        cards.push_back(ReadDocument<Card>(name, std::string(text)));
        cards.back().name = name;
    });
    ForEachFile("backend", [&](const std::string& name, std::string_view text) {
        std::string document = FillYear(std::string(text), year);
        if (name == "GameConfig1") game = ReadSettings<GameConfig>(name, document);
        if (name == "CommerceConfig1") commerce = ReadSettings<CommerceConfig>(name, document);
        if (name == "ProductConfigs") products = ReadSettings<ProductConfig>(name, document);
        if (name == "TournamentConfig1") tournaments = ReadSettings<TournamentConfig>(name, document);
        if (name == "OneTimeGiftConfig") gifts = ReadSettings<OneTimeGiftConfig>(name, document);
        if (name == "ShopConfig1") shop = ReadSettings<ShopConfig>(name, document);
        if (name == "EnergyConfig1") document = AddPowerLevels(name, document, cards);
        // Only players' devices use these two. They are read here so that mistakes in them are logged, too.
        if (name == "InboxConfig") ReadSettings<InboxConfig>(name, document);
        if (name == "RankingConfig1") ReadSettings<RankingConfig>(name, document);
        documents.push_back({name, std::move(document)});
    });
    catalogue = std::make_unique<const Catalogue>(*this);
}
