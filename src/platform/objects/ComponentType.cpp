#include "platform/objects/ComponentType.h"

#include "platform/objects/Component.h"

#include <algorithm>
#include <map>

namespace {

std::vector<const ComponentType& (*)()>& Registered()
{
    static std::vector<const ComponentType& (*)()> types;
    return types;
}

} // namespace

const PublishedField* ComponentType::FindField(std::string_view fieldName) const
{
    const auto found = std::ranges::find(fields, fieldName, &PublishedField::name);
    return found == fields.end() ? nullptr : &*found;
}

bool ComponentType::Register(const ComponentType& (*type)())
{
    Registered().push_back(type);
    return true;
}

const ComponentType* ComponentType::Find(std::string_view name)
{
    static const std::map<std::string_view, const ComponentType*> byName = [] {
        std::map<std::string_view, const ComponentType*> types;
        for (const auto type : Registered())
            types.emplace(type().name, &type());
        return types;
    }();
    const auto found = byName.find(name);
    return found == byName.end() ? nullptr : found->second;
}

std::vector<std::string_view> SplitNames(std::string_view names)
{
    std::vector<std::string_view> split;
    while (!names.empty()) {
        const size_t comma = names.find(',');
        std::string_view name = names.substr(0, comma);
        name.remove_prefix(std::min(name.find_first_not_of(" \n"), name.size()));
        name = name.substr(0, name.find_last_not_of(" \n") + 1);
        split.push_back(name);
        names.remove_prefix(comma == std::string_view::npos ? names.size() : comma + 1);
    }
    return split;
}
