#pragma once

#include "platform/objects/Math.h"

#include <string>
#include <string_view>
#include <vector>

// Where a draw call finds its colours; `Picture` is one of its own. The fewer places, the quicker.
enum class ColorSource { Art, ArtAndLetters, Picture, Anywhere };

enum class ValueKind { Float, Integer, Vector2, Vector3, Vector4, Texture };

// A file of assets/shaders, named by its path there: "sprite", "Hidden/DarkenImageEffectShader". It declares its named
// values as uniforms, with defaults that can be read without a GPU, and says what colour to paint:
//
//     uniform float _Saturation = 1.0;
//
//     vec4 Paint()
//     {
//         vec4 color = MainTexture() * v_color;
//         return vec4(mix(vec3(Grey(color.rgb)), color.rgb, _Saturation), color.a);
//     }
//
// assets/shaders/common.glsl holds what all of them may call. Colours are premultiplied by their alpha. A file may also
// have `vec3 Move(vec3 position)`, which moves the vertices.
class Shader {
public:
    struct Value {
        std::string name;
        ValueKind kind;
        Vector4 initial{0, 0, 0, 0};
    };

    // Null, and a line in the log, if there is none.
    static const Shader* Find(std::string_view name);

    const std::string& GetName() const { return m_name; }
    const std::vector<Value>& GetValues() const { return m_values; }
    const Value* FindValue(std::string_view name) const;

    bool MovesVertices() const { return m_movesVertices; }
    // Whether it paints nothing where the vertices are transparent.
    bool FadesWithVertices() const { return m_fadesWithVertices; }

    // GLSL ES for the two stages.
    std::string VertexSource() const;
    std::string FragmentSource(ColorSource colors) const;

    Shader(std::string name, std::string_view text);

private:
    std::string m_name;
    std::string m_source; // without the initial values, which GLSL ES doesn't know
    std::vector<Value> m_values;
    bool m_movesVertices = false;
    bool m_fadesWithVertices = false;
};
