/*
 * Builds materials from JSON files and answers questions about their named values. `Load` looks in
 * a cache of weak pointers and calls `Read` only when no living material has the name. The typed
 * getters and setters end in `Get`, `Set`, `Find` and `FindOrAdd`, which search a short list by
 * name. The tint takes a path of its own past that list, which is what lets `CanBatchWith` ignore
 * it.
 */
#include "platform/drawing/Material.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/PublishedField.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <map>

namespace {

// This value isn't in `m_values`: it is sent with the vertices, so materials that differ in it alone share a draw call.
constexpr std::string_view Tint = "_TintColor";
constexpr std::string_view TexturePrefix = "texture:";

// The materials that are in use, by name. Renderers with the same material share its textures and a draw call.
const WorldValue<std::map<std::string, std::weak_ptr<const Material>>> s_loaded;

// Brings each form of a JSON value to four floats, with zeros for what isn't given: 0.5 becomes
// (0.5, 0, 0, 0) and [1, 2] becomes (1, 2, 0, 0). A longer list throws, since there is no fifth
// component to write to.
Vector4 ReadNumbers(const JsonValue& json)
{
    if (json.IsText()) {
        Color color;
        ReadValue(json, color);
        return {color.r, color.g, color.b, color.a};
    }
    if (json.IsNumber()) return {static_cast<float>(json.AsNumber()), 0, 0, 0};
    if (!json.IsArray() || json.Size() > 4)
        throw JsonError(json, "expects a number, a list of up to four numbers, or a colour");
    Vector4 numbers(0);
    for (size_t i = 0; i < json.Size(); ++i)
        ReadValue(json[i], numbers[static_cast<int>(i)]);
    return numbers;
}

} // namespace

// The shader is looked up once, here. The pointer may be null, so the methods below test it before
// use.
Material::Material(std::string_view shader) : m_shaderName(shader), m_shader(Shader::Find(shader)) {}

const std::shared_ptr<const Material>& Material::Default()
{
    static const std::shared_ptr<const Material> material = std::make_shared<Material>();
    return material;
}

std::shared_ptr<const Material> Material::Load(std::string_view name)
{
    // A new name gets an empty entry, which locks to null just like an expired one, so both lead
    // to `Read`. The cache keeps no material alive; the callers do. After a failed read the entry
    // stays empty, and the next call tries again.
    std::weak_ptr<const Material>& loaded = (*s_loaded)[std::string(name)];
    std::shared_ptr<const Material> material = loaded.lock();
    if (!material) loaded = material = Read(name);
    return material;
}

std::shared_ptr<const Material> Material::Read(std::string_view name)
{
    const std::string path = "materials/" + std::string(name) + ".json";
    const auto file = Resources::Load(path);
    if (!file) return nullptr;
    std::string fault;
    const auto json = JsonValue::Parse(file->Text(), &fault);
    try {
        // Throws the parser's message so that the handler below logs it with the path, like the
        // other faults.
        if (!json) throw std::runtime_error(fault);
        auto material = std::make_shared<Material>((*json)["shader"].AsText("sprite"));
        if (const JsonValue blend = (*json)["blend"]; blend.Exists()) ReadValue(blend, material->m_blend);
        if (const JsonValue cull = (*json)["cull"]; cull.Exists()) ReadValue(cull, material->m_cull);
        material->m_depthTest = (*json)["depthTest"].AsBool();
        const JsonValue values = (*json)["values"];
        for (size_t i = 0; i < values.Size(); ++i) {
            const JsonValue value = values[i];
            if (value.AsText().starts_with(TexturePrefix)) {
                // Cuts off the prefix: "texture:mist" loads "mist". If the texture is missing, the
                // whole material is given up, not just this value.
                const auto texture = Texture::Load(value.AsText().substr(TexturePrefix.size()));
                if (!texture) throw JsonError(value, "names a texture that isn't there");
                material->SetTexture(values.Name(i), texture);
            } else {
                material->Set(values.Name(i), ReadNumbers(value));
            }
        }
        return material;
    } catch (const std::exception& error) {
        Debug::LogError(path + ": " + error.what());
        return nullptr;
    }
}

bool Material::HasValue(std::string_view name) const
{
    return name == Tint || Find(name) || (m_shader && m_shader->FindValue(name));
}

Color Material::GetColor(std::string_view name) const
{
    const Vector4 value = Get(name);
    return {value.x, value.y, value.z, value.w};
}

std::shared_ptr<const Texture> Material::GetTexture(std::string_view name) const
{
    const Value* value = Find(name);
    return value ? value->texture : nullptr;
}

void Material::SetTexture(std::string_view name, std::shared_ptr<const Texture> texture)
{
    FindOrAdd(name).texture = std::move(texture);
}

bool Material::CanBatchWith(const Material& other) const
{
    // The lists are compared in order and textures by pointer, so equal values that were set in a
    // different order don't batch. The tint is left out on purpose: it travels with the vertices.
    return this == &other || (m_shader == other.m_shader && m_blend == other.m_blend && m_cull == other.m_cull &&
                              m_depthTest == other.m_depthTest && m_values == other.m_values);
}

Vector4 Material::Get(std::string_view name) const
{
    if (name == Tint) return {m_tint.r, m_tint.g, m_tint.b, m_tint.a};
    // The order matters: a value set here wins over the shader's default, and zero is the last
    // resort.
    if (const Value* value = Find(name)) return value->number;
    const Shader::Value* declared = m_shader ? m_shader->FindValue(name) : nullptr;
    return declared ? declared->initial : Vector4(0);
}

void Material::Set(std::string_view name, Vector4 number)
{
    if (name == Tint)
        m_tint = {number.x, number.y, number.z, number.w};
    else
        FindOrAdd(name).number = number;
}

const Material::Value* Material::Find(std::string_view name) const
{
    const auto found = std::ranges::find(m_values, name, &Value::name);
    return found != m_values.end() ? &*found : nullptr;
}

Material::Value& Material::FindOrAdd(std::string_view name)
{
    // The cast is allowed because this method isn't const, so neither is the list. Adding a value
    // may move the others, so a reference from here holds only until the next addition.
    if (const Value* found = Find(name)) return const_cast<Value&>(*found);
    return m_values.emplace_back(Value{std::string(name)});
}
