#pragma once

#include "platform/drawing/Shader.h"
#include "platform/drawing/Texture.h"
#include "platform/json/Record.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum class BlendMode { Normal, Additive, Multiply, Opaque };
ENUMERATORS(BlendMode, Normal, Additive, Multiply, Opaque)

// Which side of a triangle isn't drawn.
enum class CullMode { None, Back, Front };
ENUMERATORS(CullMode, None, Back, Front)

// How a renderer or a full-screen pass is painted: a shader and its named values. Values can be set and read back even
// without a GPU. A value that was never set reads as the shader's default, or as zero if the shader doesn't declare it.
//
// Renderers share materials as `shared_ptr<const Material>`. `Renderer::GetMaterial` gives a renderer a copy of its
// own.
class Material {
public:
    explicit Material(std::string_view shader = "sprite");

    // Reads assets/materials/NAME.json, which templates call "material:NAME":
    //
    //     {"shader": "blur", "blend": "Additive",
    //      "values": {"_Blend": 0.5, "_Color": "FF9B4B", "_Overlay": "texture:mist"}}
    static constexpr std::string_view AssetPrefix = "material";
    static std::shared_ptr<const Material> Load(std::string_view name);
    // The material of all renderers for which none is set: it shows art and texts as they are.
    static const std::shared_ptr<const Material>& Default();

    const std::string& GetShaderName() const { return m_shaderName; }
    const Shader* GetShader() const { return m_shader; }
    bool HasValue(std::string_view name) const;

    float GetFloat(std::string_view name) const { return Get(name).x; }
    int GetInteger(std::string_view name) const { return static_cast<int>(Get(name).x); }
    Vector2 GetVector2(std::string_view name) const { return Vector2(Get(name)); }
    Vector3 GetVector3(std::string_view name) const { return Vector3(Get(name)); }
    Vector4 GetVector(std::string_view name) const { return Get(name); }
    Color GetColor(std::string_view name) const;
    std::shared_ptr<const Texture> GetTexture(std::string_view name) const;

    void SetFloat(std::string_view name, float value) { Set(name, {value, 0, 0, 0}); }
    void SetInteger(std::string_view name, int value) { Set(name, {static_cast<float>(value), 0, 0, 0}); }
    void SetVector(std::string_view name, Vector2 value) { Set(name, {value, 0, 0}); }
    void SetVector(std::string_view name, Vector3 value) { Set(name, {value, 0}); }
    void SetVector(std::string_view name, Vector4 value) { Set(name, value); }
    void SetColor(std::string_view name, Color value) { Set(name, {value.r, value.g, value.b, value.a}); }
    void SetTexture(std::string_view name, std::shared_ptr<const Texture> texture);

    std::shared_ptr<const Texture> GetMainTexture() const { return GetTexture("_MainTex"); }
    void SetMainTexture(std::shared_ptr<const Texture> texture) { SetTexture("_MainTex", std::move(texture)); }

    BlendMode GetBlend() const { return m_blend; }
    void SetBlend(BlendMode blend) { m_blend = blend; }
    CullMode GetCull() const { return m_cull; }
    void SetCull(CullMode cull) { m_cull = cull; }
    // Of two things that are drawn with a depth test, the nearer hides the farther, whichever is drawn first.
    bool GetDepthTest() const { return m_depthTest; }

    // The value "_TintColor". It is sent with the vertices, so renderers that differ in it alone share a draw call.
    Color GetTint() const { return m_tint; }
    // Whether renderers with this material and renderers with the other can share a draw call.
    bool CanBatchWith(const Material& other) const;

private:
    struct Value {
        std::string name;
        Vector4 number{0, 0, 0, 0};
        std::shared_ptr<const Texture> texture;
        bool operator==(const Value&) const = default;
    };

    static std::shared_ptr<const Material> Read(std::string_view name);
    Vector4 Get(std::string_view name) const;
    void Set(std::string_view name, Vector4 number);
    const Value* Find(std::string_view name) const;
    Value& FindOrAdd(std::string_view name);

    std::string m_shaderName;
    const Shader* m_shader;
    std::vector<Value> m_values;
    Color m_tint;
    BlendMode m_blend = BlendMode::Normal;
    CullMode m_cull = CullMode::None;
    bool m_depthTest = false;
};
