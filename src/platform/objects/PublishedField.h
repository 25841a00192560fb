#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Math.h"
#include "platform/objects/Ref.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Component;

// Identifies a type, which may be incomplete.
using TypeKey = const void*;
template <class T>
inline constexpr char TypeMark = 0;
template <class T>
constexpr TypeKey KeyOf()
{
    return &TypeMark<T>;
}

// Finds the targets of a template's references.
class TemplateReader {
public:
    virtual ~TemplateReader() = default;

    struct Found {
        LifeRecord* life = nullptr;
        void* target = nullptr;
    };
    // Finds the component of that type, or the object itself, at a path such as "turn/face/letter", ".", "/Board/Hand"
    // or "template:time_trail". Throws a JsonError if there is none.
    virtual Found FindReference(const JsonValue& path, TypeKey type) = 0;
};

enum class PublishedKind { Other, Number, Integer, Flag, Vector2, Vector3, Vector4, Color, Text };

// One authored value of a component class: how it is found in a component, read from a template and copied.
struct PublishedField {
    std::string_view name;
    PublishedKind kind = PublishedKind::Other;
    void* (*address)(Component& component) = nullptr;
    void (*read)(TemplateReader& reader, const JsonValue& json, void* field) = nullptr; // throws a JsonError
    void (*copy)(const void* from, void* to) = nullptr; // references into a copied tree go to the copies

    template <class T>
    static PublishedField Make(std::string_view name, void* (*address)(Component&));
};

// A class whose objects can be published as, for example, `std::shared_ptr<const Clip>`. It has a prefix ("clip" for
// "clip:tile_raise") and a `Load` that returns null if there is no asset of that name.
template <class T>
concept Asset = requires(std::string_view name) {
    { T::AssetPrefix } -> std::convertible_to<std::string_view>;
    { T::Load(name) } -> std::convertible_to<std::shared_ptr<const T>>;
};

// The name behind the prefix; throws when it is another kind of asset.
std::string_view ReadAssetName(const JsonValue& json, std::string_view prefix);

void ReadValue(const JsonValue& json, Vector2& value);
void ReadValue(const JsonValue& json, Vector3& value);
void ReadValue(const JsonValue& json, Vector4& value);
// "F8EDD5", "F8EDD580" with alpha, or a list of three or four fractions.
void ReadValue(const JsonValue& json, Color& value);

// ---- how it works ----

template <class T>
void ReadPublished(TemplateReader& reader, const JsonValue& json, T& field)
{
    if constexpr (RecordWithFields<T>) {
        if (!json.IsObject()) throw JsonError(json, "expects an object");
        T::VisitFields(field, [&](std::string_view name, auto& member) {
            if (const JsonValue value = json[name]; value.Exists()) ReadPublished(reader, value, member);
        });
    } else {
        ReadValue(json, field);
    }
}

template <class T>
void ReadPublished(TemplateReader& reader, const JsonValue& json, Ref<T>& field)
{
    field = nullptr;
    if (json.IsNull()) return;
    const TemplateReader::Found found = reader.FindReference(json, KeyOf<T>());
    field = Ref<T>(found.life, static_cast<T*>(found.target));
}

template <Asset T>
void ReadPublished(TemplateReader&, const JsonValue& json, std::shared_ptr<const T>& field)
{
    field = nullptr;
    if (json.IsNull()) return;
    field = T::Load(ReadAssetName(json, T::AssetPrefix));
    if (!field) throw JsonError(json, "there is no " + std::string(json.AsText()));
}

template <class T>
void ReadPublished(TemplateReader& reader, const JsonValue& json, std::vector<T>& field)
{
    field.clear();
    if (json.IsNull()) return;
    const size_t count = json.IsArray() ? json.Size() : 1;
    for (size_t i = 0; i < count; ++i) {
        T item{};
        ReadPublished(reader, json.IsArray() ? json[i] : json, item);
        field.push_back(std::move(item));
    }
}

// While a tree is copied: redirects a field's references from the original objects to their copies.
template <class T>
void FollowCopies(T& field)
{
    if constexpr (RecordWithFields<T>)
        T::VisitFields(field, [](std::string_view, auto& member) { FollowCopies(member); });
}

template <class T>
void FollowCopies(Ref<T>& field)
{
    if (!field || !field.Life()->copy) return;
    const Object* original = field.Life()->object;
    Object* copy = field.Life()->copy;
    // The copy is of the same class, so the target lies at the same place inside it.
    const auto offset = reinterpret_cast<const char*>(field.Get()) - reinterpret_cast<const char*>(original);
    field = Ref<T>(copy->Life(), reinterpret_cast<T*>(reinterpret_cast<char*>(copy) + offset));
}

template <class T>
void FollowCopies(std::vector<T>& field)
{
    for (T& item : field)
        FollowCopies(item);
}

template <class T>
constexpr PublishedKind KindOf()
{
    if constexpr (std::is_same_v<T, float>)
        return PublishedKind::Number;
    else if constexpr (std::is_same_v<T, int>)
        return PublishedKind::Integer;
    else if constexpr (std::is_same_v<T, bool>)
        return PublishedKind::Flag;
    else if constexpr (std::is_same_v<T, Vector2>)
        return PublishedKind::Vector2;
    else if constexpr (std::is_same_v<T, Vector3>)
        return PublishedKind::Vector3;
    else if constexpr (std::is_same_v<T, Vector4>)
        return PublishedKind::Vector4;
    else if constexpr (std::is_same_v<T, Color>)
        return PublishedKind::Color;
    else if constexpr (std::is_same_v<T, std::string>)
        return PublishedKind::Text;
    else
        return PublishedKind::Other;
}

template <class T>
PublishedField PublishedField::Make(std::string_view name, void* (*address)(Component&))
{
    return {name, KindOf<T>(), address,
            [](TemplateReader& reader, const JsonValue& json, void* field) {
                ReadPublished(reader, json, *static_cast<T*>(field));
            },
            [](const void* from, void* to) {
                T& copy = *static_cast<T*>(to);
                copy = *static_cast<const T*>(from);
                FollowCopies(copy);
            }};
}
