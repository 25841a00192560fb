#include "services/boosters/Booster.h"

#include "platform/files/AuthoredRecord.h"

#include <algorithm>

// Reads a list of names, or a single one.
void ReadValue(const JsonValue& json, BoosterTargetMask& mask)
{
    mask = BoosterTargetMask::None;
    for (size_t i = 0; i < (json.IsArray() ? json.Size() : 1); ++i) {
        BoosterTargetMask named{};
        // Without `<BoosterTargetMask>`, this function would call itself instead of the one for all enums.
        ReadValue<BoosterTargetMask>(json.IsArray() ? json[i] : json, named);
        mask = mask | named;
    }
}

const BoosterPropertyField* BoosterEffect::GetProperty(std::string_view name) const
{
    const auto found = std::ranges::find(templateProperties, name, &BoosterPropertyField::propertyName);
    return found == templateProperties.end() ? nullptr : &*found;
}

std::shared_ptr<const Booster> Booster::Load(std::string_view name)
{
    auto booster = LoadAuthored<Booster>("boosters/" + std::string(name) + ".json");
    if (booster) booster->boosterInternalName = name;
    return booster;
}

std::string Booster::RarityKey() const
{
    std::string name = EnumeratorName(rariry);
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return "ui.booster_" + name;
}
