/*
 * Reads the shader files once, on the first search, and keeps them by name until the program ends.
 * Each text is taken apart line by line: uniforms become named values with defaults, and the text
 * without those defaults is kept as source. From it the vertex and fragment shaders are put
 * together on request, as strings between fixed beginnings and ends. Nothing is compiled here.
 */
#include "platform/drawing/Shader.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"

#include <algorithm>
#include <map>
#include <memory>
#include <regex>
#include <sstream>

namespace {

// GLSL wants `#version` before all else, so both sources begin with this.
constexpr std::string_view Start = "#version 300 es\nprecision highp float;\nprecision highp int;\n"
                                   "precision highp sampler2D;\nprecision highp sampler2DArray;\n";

constexpr std::string_view VertexInterface = R"(
layout(location = 0) in vec3 a_position;
layout(location = 1) in vec3 a_uv;
layout(location = 2) in vec4 a_color;
layout(location = 3) in vec4 a_normal;
uniform mat4 _ViewProjection;
uniform float _Time;
out vec3 v_uv;
out vec4 v_color;
out vec3 v_normal;
out vec3 v_position;
out float v_halved;
)";

// The last byte of `a_normal` counts how often the stored picture was halved. It arrives as a part of 127.
constexpr std::string_view VertexMain = R"(
void main()
{
    v_uv = a_uv;
    v_color = vec4(a_color.rgb * a_color.a, a_color.a);
    v_normal = a_normal.xyz;
    v_halved = exp2(a_normal.w * 127.0);
    v_position = MOVE(a_position);
    gl_Position = _ViewProjection * vec4(v_position, 1.0);
}
)";

// Names and types must match the `out` variables of the vertex shader, or the two can't be linked.
// For a picture halved twice, `v_halved` is exp2(2) = 4.
constexpr std::string_view FragmentInterface = R"(
in vec3 v_uv;
in vec4 v_color;
in vec3 v_normal;
in vec3 v_position;
in float v_halved; // how many texels of the art one texel of its stored picture stands for, in each direction
uniform float _Time;
out vec4 o_color;
)";

constexpr std::string_view FragmentMain = "\nvoid main() { o_color = Paint(); }\n";

// The functions that all shaders may call.
std::string ReadCommonFunctions()
{
    const auto file = Resources::Load("shaders/common.glsl");
    return file ? std::string(file->Text()) : std::string();
}

// `float` and all types that aren't listed here end up as Float.
ValueKind KindOf(const std::string& type)
{
    if (type == "int") return ValueKind::Integer;
    if (type == "vec2") return ValueKind::Vector2;
    if (type == "vec3") return ValueKind::Vector3;
    if (type == "vec4") return ValueKind::Vector4;
    return type == "sampler2D" ? ValueKind::Texture : ValueKind::Float;
}

using Library = std::map<std::string, std::unique_ptr<const Shader>, std::less<>>;

Library ReadAll()
{
    Library library;
    for (const std::filesystem::path& path : Resources::List("shaders", ".glsl")) {
        // "shaders/Hidden/Blur.glsl" becomes "Hidden/Blur".
        const std::string name = path.lexically_relative("shaders").replace_extension();
        if (name == "common") continue;
        if (const auto text = Resources::Load(path.string()))
            library.emplace(name, std::make_unique<Shader>(name, text->Text()));
    }
    return library;
}

} // namespace

const Shader* Shader::Find(std::string_view name)
{
    // Filled by the first call and not changed after it, so the returned pointers stay valid while
    // the program runs.
    static const Library library = ReadAll();
    const auto found = library.find(name);
    if (found != library.end()) return found->second.get();
    Debug::LogError("There is no shader \"" + std::string(name) + "\"");
    return nullptr;
}

Shader::Shader(std::string name, std::string_view text) : m_name(std::move(name))
{
    // Has to match a whole line: a declaration spread over several lines is copied as it is and
    // gives no value. Whatever follows the semicolon is dropped.
    static const std::regex declaration(R"(^\s*uniform\s+(\w+)\s+(\w+)\s*(?:=\s*([^;]*))?;.*$)");
    static const std::regex number(R"([-+]?(?:\d+\.?\d*|\.\d+)(?:[eE][-+]?\d+)?)");

    std::istringstream lines{std::string(text)};
    // The line is added in the loop's last step, which `continue` also reaches, so lines without a
    // uniform are kept unchanged.
    for (std::string line; std::getline(lines, line); m_source += line + '\n') {
        std::smatch parts;
        if (!std::regex_match(line, parts, declaration)) continue;
        // `parts` points into `line`, so it can't be used any more once `line` is replaced below.
        Value value{parts[2], KindOf(parts[1])};
        std::string initial = parts[3];
        // In "vec4(1.0, 0.5, 0.0, 1.0)", the 4 of the type isn't one of the numbers.
        if (const size_t bracket = initial.find('('); bracket != std::string::npos) initial.erase(0, bracket);
        int count = 0;
        // Stops after four numbers, as `initial` has room for no more. Without a number it stays
        // zero.
        for (std::sregex_iterator at(initial.begin(), initial.end(), number), end; at != end && count < 4; ++at)
            value.initial[count++] = std::stof(at->str());
        // In "vec3(0.5)", the one number stands for all three.
        if (count == 1 && value.kind != ValueKind::Float && value.kind != ValueKind::Integer)
            value.initial = Vector4(value.initial.x);
        // Leaves out the initial value, which GLSL ES doesn't know.
        line = "uniform " + parts[1].str() + ' ' + value.name + ';';
        m_values.push_back(std::move(value));
    }
    // All shaders that use `v_color` fade with its alpha.
    m_fadesWithVertices = m_source.find("v_color") != std::string::npos;
    // Looks for exactly this text: with other spacing, `Move` would not be called.
    m_movesVertices = m_source.find("vec3 Move(") != std::string::npos;
}

const Shader::Value* Shader::FindValue(std::string_view name) const
{
    const auto found = std::ranges::find(m_values, name, &Value::name);
    return found != m_values.end() ? &*found : nullptr;
}

std::string Shader::VertexSource() const
{
    std::string source(Start);
    source += m_movesVertices ? "#define VERTEX\n#define MOVE(position) Move(position)\n"
                              : "#define MOVE(position) position\n";
    source += VertexInterface;
    // Comes after the interface, so `Move` can use `_Time` and the attributes. The common
    // functions aren't added here; a file can test VERTEX to leave out code that needs them.
    if (m_movesVertices) source += m_source;
    return source += VertexMain;
}

std::string Shader::FragmentSource(ColorSource colors) const
{
    std::string source(Start);
    // assets/shaders/common.glsl tests these names.
    if (colors == ColorSource::Art) source += "#define ONLY_ART\n";
    // ArtAndLetters defines none of the three names.
    if (colors == ColorSource::Picture) source += "#define ONLY_PICTURE\n";
    if (colors == ColorSource::Anywhere) source += "#define WITH_PICTURE\n";
    // The order counts: the names above must be defined before the common functions test them, and
    // `Paint` must be known before `FragmentMain` calls it.
    source += FragmentInterface;
    source += ReadCommonFunctions();
    source += m_source;
    return source += FragmentMain;
}
