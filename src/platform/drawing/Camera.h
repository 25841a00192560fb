#pragma once

#include "platform/drawing/Anchor.h"
#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"

#include <memory>
#include <string>
#include <vector>

class DrawList;

enum class CameraClear { Color, Depth, Nothing };
ENUMERATORS(CameraClear, Color, Depth, Nothing)

struct Ray {
    Vector3 origin;
    Vector3 direction; // of length 1

    // Where it meets the plane z = `z`; the origin if it never does.
    Vector3 AtZ(float z) const;
};

// Draws the objects of its layers onto the screen, after the cameras of a smaller depth. It shows its native height of
// 1334 units whatever the screen; the width follows from the screen's shape. Points of the screen are pixels from its
// lower left corner.
//
//     {"type": "Camera", "m_layers": ["Default", "_BoardUI"], "m_depth": 1, "m_clear": "Depth"}
class Camera : public Component {
public:
    // The scene's main camera, on the object tagged "MainCamera", even while a popup has switched it off. Null only in
    // scenes without one, so code that belongs to a scene with cameras needn't check.
    static Camera* Main();
    // The topmost active camera that draws that layer.
    static Camera* ForLayer(std::string_view layer);
    // All active cameras, in drawing order.
    static const std::vector<Camera*>& All();

    const std::vector<std::string>& GetLayers() const { return m_layers; }
    void SetLayers(std::vector<std::string> layers) { m_layers = std::move(layers); }
    bool Draws(std::string_view layer) const;
    float GetDepth() const { return m_depth; }
    void SetDepth(float depth) { m_depth = depth; }
    CameraClear GetClear() const { return m_clear; }
    void SetClear(CameraClear clear) { m_clear = clear; }
    Color GetBackground() const { return m_background; }
    bool IsOrthographic() const { return m_orthographic; }
    void SetOrthographic(bool orthographic) { m_orthographic = orthographic; }

    Vector2 GetNativeSize() const { return m_nativeSize; }
    // 2 shows half as much, twice as large.
    float GetZoom() const { return m_zoom; }
    void SetZoom(float zoom) { m_zoom = zoom; }
    // What is visible of the plane z = 0, in units from the camera's axis.
    Rect GetExtents() const;

    // `distance` is measured along the camera's axis; an orthographic camera needs none.
    Vector3 ScreenToWorld(Vector2 point, float distance = 0) const;
    Vector2 WorldToScreen(Vector3 point) const;
    Ray ScreenToRay(Vector2 point) const;
    Matrix4 GetViewMatrix() const;
    Matrix4 GetProjectionMatrix() const;

    // Draws once into a texture instead of the screen, its full-screen passes included. Also while the camera is off.
    void RenderInto(Texture& target);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float DistanceToPlane() const;

    std::vector<std::string> m_layers{"Default"};
    float m_depth = 0;
    CameraClear m_clear = CameraClear::Color;
    Color m_background = Color::Hex(0x0B2A35);
    bool m_orthographic = true;
    Vector2 m_nativeSize{750, 1334};
    float m_zoom = 1;
    PUBLISH(Camera, Component, m_layers, m_depth, m_clear, m_background, m_orthographic, m_nativeSize, m_zoom)
};
