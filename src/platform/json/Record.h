#pragma once

#include "platform/json/ForEachArgument.h"
#include "platform/json/JsonValue.h"
#include "platform/json/JsonWriter.h"
#include "platform/json/RecordSubstitutes.h"

#include <charconv>
#include <concepts>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

// Records are structs that name their JSON members once, in the order in which they are written:
//
//     struct KeyValue {
//         std::string key;
//         std::optional<std::string> value;
//         FIELDS(KeyValue, key, value)
//     };
//
// A member with another name in JSON is given as a pair: FIELDS(Push, ("ostrel.type", type), payload). A computed
// value, as in ("tag", MakeTag()), is written but never read.
//
// A member that is absent or null in JSON keeps its default; only an std::optional or a pointer becomes empty on null.
// Reading also accepts a single value for a list, a text for a number and a number for a text. Any other value that
// doesn't fit throws a JsonError. To make another type readable and writable, declare `void ReadValue(const JsonValue&,
// TheType&)` and `void WriteValue(JsonWriter&, const TheType&)` beside it.
#define FIELDS(Type, ...)                                                                                              \
    static constexpr std::string_view RecordName = #Type;                                                              \
    template <typename Self, typename Visitor>                                                                         \
    static void VisitFields(Self& self, Visitor&& visit)                                                               \
    {                                                                                                                  \
        FOR_EACH_ARGUMENT(VISIT_FIELD, __VA_ARGS__)                                                                    \
    }

// For a record that extends another: the base's members come first.
#define DERIVED_FIELDS(Type, Base, ...)                                                                                \
    static constexpr std::string_view RecordName = #Type;                                                              \
    template <typename Self, typename Visitor>                                                                         \
    static void VisitFields(Self& self, Visitor&& visit)                                                               \
    {                                                                                                                  \
        Base::VisitFields(self, visit);                                                                                \
        FOR_EACH_ARGUMENT(VISIT_FIELD, __VA_ARGS__)                                                                    \
    }

// For records that are held by a pointer to their base, but written and read as the class that they really are. `Base`
// is `AnyRecord` or extends it.
#define VIRTUAL_FIELDS(Type, Base, ...)                                                                                \
    DERIVED_FIELDS(Type, Base, __VA_ARGS__)                                                                            \
    std::string_view GetRecordName() const override { return RecordName; }                                             \
    void WriteRecord(JsonWriter& json) const override { WriteFields(json, *this); }                                    \
    void ReadRecord(const JsonValue& json) override { ReadFields(json, *this); }

// Lets JSON give the values of an enum by name: ENUMERATORS(Rarity, Common, Rare). Stands in the enum's own namespace.
// Enums are always written as numbers.
#define ENUMERATORS(Type, ...)                                                                                         \
    template <typename Visitor>                                                                                        \
    void VisitEnumerators(Type, Visitor&& visit)                                                                       \
    {                                                                                                                  \
        using Enum = Type;                                                                                             \
        FOR_EACH_ARGUMENT(VISIT_ENUMERATOR, __VA_ARGS__)                                                               \
    }

// A text that may be null in JSON.
using OptionalText = std::optional<std::string>;

// Reads a value from a JSON text. Returns nothing if the text isn't JSON or doesn't fit the type; `error` then gives
// the reason.
template <typename T>
std::optional<T> ReadJson(std::string_view text, std::string* error = nullptr);
template <typename T>
std::string WriteJson(const T& value);

// The name of an enumerator, or its number if ENUMERATORS doesn't name it.
template <typename T>
    requires std::is_enum_v<T>
std::string EnumeratorName(T value);

// ---- the macros behind FIELDS and ENUMERATORS ----

#define VISIT_FIELD(field) VISIT_FIELD_AS(FIELD_NAME(field), self.FIELD_MEMBER(field));
#define VISIT_FIELD_AS(name, member) visit(std::string_view(name), member)
#define VISIT_ENUMERATOR(name) visit(std::string_view(#name), Enum::name);
// FIELD_PAIR turns the parentheses of a pair into a comma, and leaves a plain member alone. So the third argument of
// FIELD_PICK is the macro for pairs or the one for plain members.
#define FIELD_NAME(field) FIELD_PICK(FIELD_PAIR field, FIELD_FIRST, FIELD_QUOTE, )(field)
#define FIELD_MEMBER(field) FIELD_PICK(FIELD_PAIR field, FIELD_SECOND, FIELD_ITSELF, )(field)
#define FIELD_PAIR(...) ,
#define FIELD_PICK(...) FIELD_PICK_THIRD(__VA_ARGS__)
#define FIELD_PICK_THIRD(first, second, third, ...) third
#define FIELD_QUOTE(field) #field
#define FIELD_ITSELF(field) field
#define FIELD_FIRST(field) FIELD_FIRST_OF field
#define FIELD_FIRST_OF(name, member) name
#define FIELD_SECOND(field) FIELD_SECOND_OF field
#define FIELD_SECOND_OF(name, member) member

template <typename T>
concept RecordWithFields = requires { T::RecordName; };

// ---- reading ----

// All types of numbers are read through these three, which also accept texts. Null leaves `value` as it is.
void ReadNumber(const JsonValue& json, int64_t& value);
void ReadNumber(const JsonValue& json, uint64_t& value);
void ReadNumber(const JsonValue& json, double& value);

void ReadValue(const JsonValue& json, std::string& value);
void ReadValue(const JsonValue& json, bool& value);
inline void ReadValue(const JsonValue& json, JsonValue& value) { value = json; }

template <std::integral T>
void ReadValue(const JsonValue& json, T& value)
{
    std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t> number = value;
    ReadNumber(json, number);
    if (!std::in_range<T>(number)) throw JsonError(json, "the number is out of range");
    value = static_cast<T>(number);
}

template <std::floating_point T>
void ReadValue(const JsonValue& json, T& value)
{
    double number = value;
    ReadNumber(json, number);
    value = static_cast<T>(number);
}

template <typename T>
    requires std::is_enum_v<T>
void ReadValue(const JsonValue& json, T& value)
{
    if constexpr (requires { VisitEnumerators(value, [](std::string_view, T) {}); }) {
        bool found = false;
        VisitEnumerators(value, [&](std::string_view name, T enumerator) {
            if (!json.IsText() || json.AsText() != name) return;
            value = enumerator;
            found = true;
        });
        if (found) return;
    }
    auto number = static_cast<std::underlying_type_t<T>>(value);
    ReadValue(json, number);
    value = static_cast<T>(number);
}

template <typename T>
void ReadValue(const JsonValue& json, std::optional<T>& value)
{
    value.reset();
    if (!json.IsNull()) ReadValue(json, value.emplace());
}

template <typename T>
void ReadValue(const JsonValue& json, std::shared_ptr<T>& value)
{
    value.reset();
    if (json.IsNull()) return;
    if constexpr (std::derived_from<T, AnyRecord>)
        value = RecordSubstitutes::Make<T>(); // a T, or the derived class that is used in its place
    else
        value = std::make_shared<T>();
    ReadValue(json, *value);
}

template <typename T>
void ReadValue(const JsonValue& json, std::unique_ptr<T>& value)
{
    value.reset();
    if (json.IsNull()) return;
    value = std::make_unique<T>();
    ReadValue(json, *value);
}

template <typename T, typename Allocator>
void ReadValue(const JsonValue& json, std::vector<T, Allocator>& list)
{
    if (json.IsNull()) return;
    const RecordSubstitutes::Scope noSubstitutes(nullptr); // elements are of the declared class
    list.clear();
    const auto add = [&](const JsonValue& element) {
        T value{};
        ReadValue(element, value);
        list.push_back(std::move(value));
    };
    if (!json.IsArray()) return add(json); // a single value counts as a list
    list.reserve(json.Size());
    for (size_t index = 0; index < json.Size(); ++index)
        add(json[index]);
}

template <typename Key>
Key ReadKey(const JsonValue& json, std::string_view name)
{
    if constexpr (std::is_constructible_v<Key, std::string_view>)
        return Key(name);
    else {
        Key key{};
        const auto [end, fault] = std::from_chars(name.data(), name.data() + name.size(), key);
        if (fault != std::errc() || end != name.data() + name.size()) throw JsonError(json, "the name is not a number");
        return key;
    }
}

template <typename Map>
void ReadMap(const JsonValue& json, Map& map)
{
    if (json.IsNull()) return;
    if (!json.IsObject()) throw JsonError(json, "expects an object");
    map.clear();
    for (size_t index = 0; index < json.Size(); ++index)
        ReadValue(json[index], map[ReadKey<typename Map::key_type>(json[index], json.Name(index))]);
}

template <typename Key, typename T, typename Order>
void ReadValue(const JsonValue& json, std::map<Key, T, Order>& map)
{
    ReadMap(json, map);
}

template <typename Key, typename T, typename Hash, typename Equal>
void ReadValue(const JsonValue& json, std::unordered_map<Key, T, Hash, Equal>& map)
{
    ReadMap(json, map);
}

template <typename T>
void ReadFields(const JsonValue& json, T& record)
{
    if (json.IsNull()) return;
    if (!json.IsObject()) throw JsonError(json, "expects an object");
    T::VisitFields(record, [&]<typename Field>(std::string_view name, Field&& field) {
        if constexpr (std::is_lvalue_reference_v<Field>) // false for a computed value, which is never read
            if (const JsonValue member = json[name]; member.Exists()) ReadValue(member, field);
    });
}

template <RecordWithFields T>
void ReadValue(const JsonValue& json, T& record)
{
    if constexpr (std::derived_from<T, AnyRecord>)
        record.ReadRecord(json);
    else
        ReadFields(json, record);
}

// ---- writing ----

inline void WriteValue(JsonWriter& json, const std::string& value) { json.Text(value); }
inline void WriteValue(JsonWriter& json, const JsonValue& value) { json.Value(value); }
template <std::same_as<bool> T> // a template, so that no other type is converted to bool
void WriteValue(JsonWriter& json, const T& value)
{
    json.Bool(value);
}
template <std::signed_integral T>
void WriteValue(JsonWriter& json, const T& value)
{
    json.Integer(value);
}
template <std::floating_point T>
void WriteValue(JsonWriter& json, const T& value)
{
    json.Number(value);
}
template <std::unsigned_integral T>
    requires(!std::same_as<T, bool>)
void WriteValue(JsonWriter& json, const T& value)
{
    json.Unsigned(value);
}

template <typename T>
    requires std::is_enum_v<T>
void WriteValue(JsonWriter& json, const T& value)
{
    WriteValue(json, static_cast<std::underlying_type_t<T>>(value));
}

template <typename Pointer>
void WriteNullable(JsonWriter& json, const Pointer& value)
{
    if (value)
        WriteValue(json, *value);
    else
        json.Null();
}
template <typename T>
void WriteValue(JsonWriter& json, const std::optional<T>& value)
{
    WriteNullable(json, value);
}
template <typename T>
void WriteValue(JsonWriter& json, const std::shared_ptr<T>& value)
{
    WriteNullable(json, value);
}
template <typename T>
void WriteValue(JsonWriter& json, const std::unique_ptr<T>& value)
{
    WriteNullable(json, value);
}

template <typename T, typename Allocator>
void WriteValue(JsonWriter& json, const std::vector<T, Allocator>& list)
{
    json.BeginArray();
    for (const T& value : list)
        WriteValue(json, value);
    json.EndArray();
}

template <typename Map>
void WriteMap(JsonWriter& json, const Map& map)
{
    json.BeginObject();
    for (const auto& [key, value] : map) {
        if constexpr (std::convertible_to<decltype(key), std::string_view>)
            json.Name(key);
        else
            json.Name(std::to_string(key));
        WriteValue(json, value);
    }
    json.EndObject();
}
template <typename Key, typename T, typename Order>
void WriteValue(JsonWriter& json, const std::map<Key, T, Order>& map)
{
    WriteMap(json, map);
}
template <typename Key, typename T, typename Hash, typename Equal>
void WriteValue(JsonWriter& json, const std::unordered_map<Key, T, Hash, Equal>& map)
{
    WriteMap(json, map);
}

template <typename T>
void WriteFields(JsonWriter& json, const T& record)
{
    json.BeginObject();
    T::VisitFields(record, [&](std::string_view name, const auto& field) {
        json.Name(name);
        WriteValue(json, field);
    });
    json.EndObject();
}

template <typename T>
    requires RecordWithFields<T> || std::derived_from<T, AnyRecord>
void WriteValue(JsonWriter& json, const T& record)
{
    if constexpr (std::derived_from<T, AnyRecord>)
        record.WriteRecord(json);
    else
        WriteFields(json, record);
}

template <typename T>
std::optional<T> ReadJson(std::string_view text, std::string* error)
{
    const std::optional<JsonValue> json = JsonValue::Parse(text, error);
    if (!json) return {};
    try {
        T value{};
        ReadValue(*json, value);
        return value;
    } catch (const JsonError& fault) {
        if (error) *error = fault.what();
        return {};
    }
}

template <typename T>
std::string WriteJson(const T& value)
{
    JsonWriter json;
    WriteValue(json, value);
    return json.Take();
}

template <typename T>
    requires std::is_enum_v<T>
std::string EnumeratorName(T value)
{
    std::string result = std::to_string(static_cast<std::underlying_type_t<T>>(value));
    if constexpr (requires { VisitEnumerators(value, [](std::string_view, T) {}); })
        VisitEnumerators(value, [&](std::string_view name, T enumerator) {
            if (enumerator == value) result = name;
        });
    return result;
}
