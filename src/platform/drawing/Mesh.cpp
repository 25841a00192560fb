/*
 * Makes triangle meshes from OBJ text or as a quad, and computes their bounds and normals. `Load`
 * fetches a file, hands its text to `Parse`, and turns a thrown fault into a logged error and a
 * null pointer. `Parse` collects the file's separate lists first and copies from them into the
 * mesh as faces name them, so a face can use only what stands above it.
 */
#include "platform/drawing/Mesh.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"

#include <glm/geometric.hpp>

#include <array>
#include <map>
#include <sstream>
#include <stdexcept>
#include <string>

void Mesh::Clear()
{
    positions.clear();
    uvs.clear();
    normals.clear();
    colors.clear();
    triangles.clear();
}

Bounds Mesh::GetBounds() const
{
    // Without this test, the first position would be read from an empty list.
    if (positions.empty()) return {};
    Bounds bounds(positions[0], positions[0]);
    for (const Vector3& position : positions)
        bounds.Include(position);
    return bounds;
}

void Mesh::CalculateNormals()
{
    normals.assign(positions.size(), Vector3(0));
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
        // The length of the cross product is twice the triangle's area, so large triangles weigh
        // more in the sum at a shared corner. For `Quad({2, 2})` the first triangle gives (0, 2,
        // 0) × (2, 2, 0) = (0, 0, -4), which points towards the viewer. Indices must be within
        // `positions`.
        const Vector3 normal = glm::cross(positions[b] - positions[a], positions[c] - positions[a]);
        for (const uint32_t corner : {a, b, c})
            normals[corner] += normal;
    }
    // A sum of zero comes from a corner without triangles, or from flat or cancelling ones, and
    // can't be normalized.
    for (Vector3& normal : normals)
        normal = glm::length(normal) > 0 ? glm::normalize(normal) : Vector3(0, 0, -1); // or towards the viewer
}

Mesh Mesh::Quad(Vector2 size)
{
    const float x = size.x / 2, y = size.y / 2;
    Mesh quad;
    quad.positions = {{-x, -y, 0}, {-x, y, 0}, {x, y, 0}, {x, -y, 0}};
    quad.uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    quad.normals.assign(4, {0, 0, -1}); // towards the viewer
    quad.triangles = {0, 1, 2, 0, 2, 3};
    return quad;
}

std::shared_ptr<const Mesh> Mesh::Load(std::string_view name)
{
    const std::string path = "meshes/" + std::string(name) + ".obj";
    const auto file = Resources::Load(path);
    if (!file) return nullptr;
    try {
        return std::make_shared<Mesh>(Parse(file->Text()));
    } catch (const std::runtime_error& error) {
        Debug::LogError(path + ": " + error.what());
        return nullptr;
    }
}

Mesh Mesh::Parse(std::string_view obj)
{
    Mesh mesh;
    std::vector<Vector3> positions, normals;
    std::vector<Vector2> uvs;
    // Maps the numbers of position, uv and normal to a vertex of the mesh. Corners that agree in
    // all three share a vertex; "3/1/2" and "3/2/2" need two, since a vertex has one uv.
    std::map<std::array<size_t, 3>, uint32_t> corners;
    int lineNumber = 0;
    const auto fail = [&] { throw std::runtime_error("line " + std::to_string(lineNumber) + " can't be read"); };
    // Reads a corner such as "3/1/2": the numbers of its position, uv and normal, counted from 1. The last two may be
    // left out. Returns the corner's index in `mesh`.
    const auto addCorner = [&](const std::string& text) {
        // 0 stands for a part that was left out, as the file counts from 1: "3//2" becomes {3, 0,
        // 2}.
        std::array<size_t, 3> index{};
        std::istringstream parts(text);
        std::string part;
        for (size_t i = 0; i < 3 && std::getline(parts, part, '/'); ++i)
            if (!part.empty() && !(std::istringstream(part) >> index[i])) fail();
        // The position is required. A negative number wraps to a huge one when read as `size_t`,
        // so it fails here too.
        if (index[0] == 0 || index[0] > positions.size() || index[1] > uvs.size() || index[2] > normals.size()) fail();
        // The index is the current size, which is the place that the three lines below fill for a
        // new corner. They must grow together.
        const auto [known, isNew] = corners.emplace(index, static_cast<uint32_t>(mesh.positions.size()));
        if (isNew) {
            mesh.positions.push_back(positions[index[0] - 1]);
            mesh.uvs.push_back(index[1] ? uvs[index[1] - 1] : Vector2(0));
            mesh.normals.push_back(index[2] ? normals[index[2] - 1] : Vector3(0, 0, -1));
        }
        return known->second;
    };

    std::istringstream lines{std::string(obj)};
    for (std::string line; std::getline(lines, line);) {
        ++lineNumber;
        std::istringstream words(line);
        std::string kind;
        words >> kind;
        Vector3 value(0);
        if (kind == "v" || kind == "vn" || kind == "vt") {
            if (!(words >> value.x >> value.y) || (kind != "vt" && !(words >> value.z))) fail();
            if (kind == "v") positions.push_back(value);
            if (kind == "vn") normals.push_back(value);
            if (kind == "vt") uvs.emplace_back(value);
        } else if (kind == "f") {
            std::vector<uint32_t> polygon;
            for (std::string corner; words >> corner;)
                polygon.push_back(addCorner(corner));
            // Corners 0, 1, 2, 3 give the triangles 0, 1, 2 and 0, 2, 3. Fewer than three corners
            // give none.
            for (size_t i = 2; i < polygon.size(); ++i) // triangles that share the first corner
                mesh.triangles.insert(mesh.triangles.end(), {polygon[0], polygon[i - 1], polygon[i]});
        }
    }
    if (normals.empty()) mesh.CalculateNormals();
    return mesh;
}
