#pragma once

#include "platform/files/Resources.h"
#include "platform/json/Record.h"
#include "platform/log/Debug.h"

#include <memory>
#include <string>

// Throws if the JSON has a member that the record lacks. Otherwise a misspelt name would go unnoticed.
template <class T>
void RequireKnownMembers(const JsonValue& json, const T& value)
{
    if constexpr (RecordWithFields<T>) {
        for (size_t i = 0; i < json.Size(); ++i) {
            bool isKnown = false;
            T::VisitFields(value, [&](std::string_view name, const auto& member) {
                if (name != json.Name(i)) return;
                isKnown = true;
                RequireKnownMembers(json[i], member);
            });
            if (!isKnown) throw JsonError(json[i], "is no member of a " + std::string(T::RecordName));
        }
    } else if constexpr (requires {
                             requires RecordWithFields<typename T::value_type>;
                             value.size();
                         }) { // a list of records; for one with a single record, JSON may leave out the brackets
        for (size_t i = 0; i < value.size(); ++i)
            RequireKnownMembers(json.IsArray() ? json[i] : json, value[i]);
    } else if constexpr (requires { *value, bool(value); }) { // a pointer or an optional value
        if (value) RequireKnownMembers(json, *value);
    }
}

// Reads a record from its own file among the resources. Returns null if there is no such file, or if it has an error,
// which is logged with the file and the value's path.
template <class T>
std::shared_ptr<T> LoadAuthored(const std::string& path)
{
    const auto resource = Resources::Load(path);
    if (!resource) return nullptr;
    std::string error;
    try {
        if (const auto json = JsonValue::Parse(resource->Text(), &error)) {
            auto record = std::make_shared<T>();
            ReadValue(*json, *record);
            RequireKnownMembers(*json, *record);
            return record;
        }
    } catch (const JsonError& fault) {
        error = fault.what();
    }
    Debug::LogError(path + ": " + error);
    return nullptr;
}
