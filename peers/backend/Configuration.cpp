#include "peers/backend/Configuration.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "services/commerce/EnergyConfigMethods.h"

#include <functional>

namespace {

// In the order of their names.
void ForEachFile(const char* folder, const std::function<void(const std::string& name, std::string_view text)>& visit)
{
    for (const std::filesystem::path& path : Resources::List(folder, ".json"))
        if (const auto resource = Resources::Load(path.string())) visit(path.stem(), resource->Text());
}

std::string FillYear(std::string text, int32_t year)
{
    constexpr std::string_view placeholder = "{year}";
    for (size_t at = text.find(placeholder); at != text.npos; at = text.find(placeholder, at))
        text.replace(at, placeholder.size(), std::to_string(year));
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

// Every card costs as much energy as mana.
std::string AddPowerLevels(const std::string& name, const std::string& text, const std::vector<Card>& cards)
{
    auto energy = ReadDocument<EnergyConfig>(name, text);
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
        if (name == "GameConfig1") game = ReadDocument<GameConfig>(name, document);
        if (name == "CommerceConfig1") commerce = ReadDocument<CommerceConfig>(name, document);
        if (name == "ProductConfigs") products = ReadDocument<ProductConfig>(name, document);
        if (name == "TournamentConfig1") tournaments = ReadDocument<TournamentConfig>(name, document);
        if (name == "OneTimeGiftConfig") gifts = ReadDocument<OneTimeGiftConfig>(name, document);
        if (name == "EnergyConfig1") document = AddPowerLevels(name, document, cards);
        documents.push_back({name, std::move(document)});
    });
    catalogue = std::make_unique<const Catalogue>(*this);
}
