#pragma once

#include "platform/objects/Math.h"

#include <string>
#include <string_view>
#include <vector>

// From where the triangles of a draw call may take their colours. The fewer sources a shader has to expect, the faster
// it is, so each shader is compiled once for each of these.
enum class ColorSource {
    Art,           // sprites
    ArtAndLetters, // sprites, letters, or plain white
    Picture,       // only the main texture, as in a full-screen pass
    Anywhere,      // sprites, letters, or the material's main texture
};

enum class ValueKind { Float, Integer, Vector2, Vector3, Vector4, Texture };

// A shader from assets/shaders, named by its path there, such as "Hidden/DarkenImageEffectShader". The file declares
// the shader's named values as uniforms, with defaults that can be read without a GPU, and a function that returns the
// colour of a pixel:
//
//     uniform float _Saturation = 1.0;
//
//     vec4 Paint()
//     {
//         vec4 color = MainTexture() * v_color;
//         return vec4(mix(vec3(Grey(color.rgb)), color.rgb, _Saturation), color.a);
//     }
//
// All shaders may call the functions in assets/shaders/common.glsl. Colours are premultiplied by their alpha. A file
// may also have a function `vec3 Move(vec3 position)`, which moves the vertices.
class Shader {
public:
    struct Value {
        std::string name;
        ValueKind kind;
        Vector4 initial{0, 0, 0, 0};
    };

    // Logs an error and returns null if there is no such shader.
    static const Shader* Find(std::string_view name);

    const std::string& GetName() const { return m_name; }
    const std::vector<Value>& GetValues() const { return m_values; }
    const Value* FindValue(std::string_view name) const;

    bool MovesVertices() const { return m_movesVertices; }
    // Whether the shader paints nothing where the vertices are transparent.
    bool FadesWithVertices() const { return m_fadesWithVertices; }

    // The GLSL ES of the vertex shader and of the fragment shader.
    std::string VertexSource() const;
    std::string FragmentSource(ColorSource colors) const;

    Shader(std::string name, std::string_view text); // the text of the shader's file

private:
    std::string m_name;
    std::string m_source; // without the initial values, which GLSL ES doesn't know
    std::vector<Value> m_values;
    bool m_movesVertices = false;
    bool m_fadesWithVertices = false;
};
