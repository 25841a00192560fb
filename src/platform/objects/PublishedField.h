#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Math.h"
#include "platform/objects/Ref.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Component;

// Identifies a type, which may be incomplete, at run time.
using TypeKey = const void*;
template <class T>
inline constexpr char TypeMark = 0;
template <class T>
constexpr TypeKey KeyOf()
{
    return &TypeMark<T>;
}

// Finds the objects and components that the references in authored data name.
class ReferenceFinder {
public:
    virtual ~ReferenceFinder() = default;

    struct Found {
        LifeRecord* life = nullptr;
        void* target = nullptr; // a pointer to the type that was asked for
    };
    // Finds the component of that type, or the object itself if `type` is SceneObject, at a path such as
    // "turn/face/letter", ".", "/Board/Hand" or "template:time_trail". Throws a JsonError if there is none.
    virtual Found FindReference(const JsonValue& path, TypeKey type) = 0;
};

enum class PublishedKind { Other, Number, Integer, Flag, Vector2, Vector3, Vector4, Color, Text };

// A field of a component class that templates may set: how to find it in a component, to read it from JSON, to copy it.
struct PublishedField {
    std::string_view name;
    PublishedKind kind = PublishedKind::Other;
    void* (*address)(Component& component) = nullptr;
    void (*read)(ReferenceFinder& finder, const JsonValue& json, void* field) = nullptr; // throws a JsonError
    void (*copy)(const void* from, void* to) = nullptr; // references into a copied tree then refer to the copies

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

// Returns "tile_raise" for "clip:tile_raise"; throws a JsonError if the text has another prefix.
std::string_view ReadAssetName(const JsonValue& json, std::string_view prefix);

void ReadValue(const JsonValue& json, Vector2& value);
void ReadValue(const JsonValue& json, Vector3& value);
void ReadValue(const JsonValue& json, Vector4& value);
// Reads "F8EDD5", "F8EDD580" with alpha, or a list of red, green, blue and perhaps alpha, each 0 … 1.
void ReadValue(const JsonValue& json, Color& value);

// ---- reading and copying published fields ----

template <class T>
void ReadPublished(ReferenceFinder& finder, const JsonValue& json, T& field)
{
    if constexpr (RecordWithFields<T>) {
        if (!json.IsObject()) throw JsonError(json, "expects an object");
        T::VisitFields(field, [&](std::string_view name, auto& member) {
            if (const JsonValue value = json[name]; value.Exists()) ReadPublished(finder, value, member);
        });
    } else {
        ReadValue(json, field);
    }
}

template <class T>
void ReadPublished(ReferenceFinder& finder, const JsonValue& json, Ref<T>& field)
{
    field = nullptr;
    if (json.IsNull()) return;
    const ReferenceFinder::Found found = finder.FindReference(json, KeyOf<T>());
    field = Ref<T>(found.life, static_cast<T*>(found.target));
}

template <Asset T>
void ReadPublished(ReferenceFinder&, const JsonValue& json, std::shared_ptr<const T>& field)
{
    field = nullptr;
    if (json.IsNull()) return;
    field = T::Load(ReadAssetName(json, T::AssetPrefix));
    if (!field) throw JsonError(json, "there is no " + std::string(json.AsText()));
}

template <class T>
void ReadPublished(ReferenceFinder& finder, const JsonValue& json, std::vector<T>& field)
{
    field.clear();
    if (json.IsNull()) return;
    const size_t count = json.IsArray() ? json.Size() : 1; // a single item needs no list
    for (size_t i = 0; i < count; ++i) {
        T item{};
        ReadPublished(finder, json.IsArray() ? json[i] : json, item);
        field.push_back(std::move(item));
    }
}

// Called while a tree is copied: makes a field's references to the tree's objects refer to their copies.
template <class T>
void RedirectToCopies(T& field)
{
    if constexpr (RecordWithFields<T>)
        T::VisitFields(field, [](std::string_view, auto& member) { RedirectToCopies(member); });
}

template <class T>
void RedirectToCopies(Ref<T>& field)
{
    if (!field || !field.Life()->copy) return;
    const Object* original = field.Life()->object;
    Object* copy = field.Life()->copy;
    // The target may be a base class within the object. The copy is of the same class, so the offset is the same.
    const auto offset = reinterpret_cast<const char*>(field.Get()) - reinterpret_cast<const char*>(original);
    field = Ref<T>(copy->Life(), reinterpret_cast<T*>(reinterpret_cast<char*>(copy) + offset));
}

template <class T>
void RedirectToCopies(std::vector<T>& field)
{
    for (T& item : field)
        RedirectToCopies(item);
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
            [](ReferenceFinder& finder, const JsonValue& json, void* field) {
                ReadPublished(finder, json, *static_cast<T*>(field));
            },
            [](const void* from, void* to) {
                T& copy = *static_cast<T*>(to);
                copy = *static_cast<const T*>(from);
                RedirectToCopies(copy);
            }};
}
