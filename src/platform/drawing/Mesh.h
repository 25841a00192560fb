#pragma once

#include "platform/drawing/Bounds.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

// A surface of triangles. Code may change the lists at any time. `uvs`, `normals` and `colors` are as long as
// `positions`, or empty. A triangle faces the viewer if its corners are in clockwise order.
struct Mesh {
    std::vector<Vector3> positions;
    std::vector<Vector2> uvs; // (0, 0) is the lower left corner of the texture
    std::vector<Vector3> normals;
    std::vector<Color> colors;
    std::vector<uint32_t> triangles; // three indices into `positions` for each

    void Clear();
    Bounds GetBounds() const;
    void CalculateNormals();

    // Reads assets/meshes/NAME.obj, which templates call "mesh:NAME".
    static constexpr std::string_view AssetPrefix = "mesh";
    static std::shared_ptr<const Mesh> Load(std::string_view name);
    // Reads the positions, texture coordinates, normals and faces from the text of an OBJ file. Throws a
    // `std::runtime_error` that names the line if it can't be read.
    static Mesh Parse(std::string_view obj);
    static Mesh Quad(Vector2 size); // a rectangle around the origin
};
