/*
 * Collects getters of component classes while static variables are initialised, and looks the
 * classes up by name. The first Find calls the getters and builds the map that later lookups
 * share. SplitNames cuts the text of a PUBLISH list into the names that Make pairs with the fields
 * by index.
 */
#include "platform/objects/ComponentType.h"

#include "platform/objects/Component.h"

#include <algorithm>
#include <map>

namespace {

// A component class's function `StaticType`. It is called only later, when all static variables are initialised.
using TypeGetter = const ComponentType& (*)();

std::vector<TypeGetter>& RegisteredGetters()
{
    // Created at first use, so registration works whichever .cpp is initialised first.
    static std::vector<TypeGetter> getters;
    return getters;
}

} // namespace

const PublishedField* ComponentType::FindField(std::string_view fieldName) const
{
    const auto found = std::ranges::find(fields, fieldName, &PublishedField::name);
    return found == fields.end() ? nullptr : &*found;
}

bool ComponentType::Register(const ComponentType& (*getType)())
{
    RegisteredGetters().push_back(getType);
    return true;
}

const ComponentType* ComponentType::Find(std::string_view name)
{
    // Built once: a class registered after the first call isn't found. Of two equal names, the
    // first registered stays.
    static const std::map<std::string_view, const ComponentType*> byName = [] {
        std::map<std::string_view, const ComponentType*> types;
        for (const TypeGetter getType : RegisteredGetters())
            types.emplace(getType().name, &getType());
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
        // In a blank name nothing is found: min then strips it all, and npos + 1 below is 0.
        name.remove_prefix(std::min(name.find_first_not_of(" \n"), name.size()));
        name = name.substr(0, name.find_last_not_of(" \n") + 1);
        split.push_back(name);
        names.remove_prefix(comma == std::string_view::npos ? names.size() : comma + 1);
    }
    return split;
}
