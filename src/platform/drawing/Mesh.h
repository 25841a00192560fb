#pragma once

#include "platform/drawing/Bounds.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

// Triangles. The lists may be rewritten at any time; what they hold is drawn. `uvs`, `normals` and `colors` are as long
// as `positions` or empty. A triangle given clockwise faces the viewer.
struct Mesh {
    std::vector<Vector3> positions;
    std::vector<Vector2> uvs; // (0, 0) is the lower left corner of the texture
    std::vector<Vector3> normals;
    std::vector<Color> colors;
    std::vector<uint32_t> triangles;

    void Clear();
    Bounds GetBounds() const;
    void CalculateNormals();

    // assets/meshes/NAME.obj, in templates "mesh:pack".
    static constexpr std::string_view AssetPrefix = "mesh";
    static std::shared_ptr<const Mesh> Load(std::string_view name);
    // The text of an OBJ file: positions, texture coordinates, normals and faces. Throws a `std::runtime_error`.
    static Mesh Parse(std::string_view obj);
    // Around the origin.
    static Mesh Quad(Vector2 size);
};
