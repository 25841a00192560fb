#pragma once

#include "platform/drawing/Anchor.h"
#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"

#include <memory>
#include <string>
#include <vector>

class DrawList;

// What a camera clears before it draws. `Color` fills the screen with the camera's background, and clears the depth,
// too.
enum class CameraClear { Color, Depth, Nothing };
ENUMERATORS(CameraClear, Color, Depth, Nothing)

struct Ray {
    Vector3 origin;
    Vector3 direction; // of length 1

    // Where the ray meets the plane of all points with that z; the ray's origin if it runs parallel to the plane.
    Vector3 AtZ(float z) const;
};

// Draws the objects of its layers onto the screen, after the cameras of a smaller depth. Every screen shows the full
// native height of 1334 units, and as much of the width as fits its shape. Points of the screen are given in pixels
// from the screen's lower left corner.
//
//     {"type": "Camera", "m_layers": ["Default", "_BoardUI"], "m_depth": 1, "m_clear": "Depth"}
class Camera : public Component {
public:
    // Returns the scene's main camera, whose object has the tag "MainCamera", even while a popup has switched it off.
    // Null only in scenes without a main camera: code that belongs to a scene with one needn't check.
    static Camera* Main();
    // Returns the topmost active camera that draws the layer, or else an inactive one that does.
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

    // The size of the screen for which the camera's objects are authored, in units.
    Vector2 GetNativeSize() const { return m_nativeSize; }
    // At a zoom of 2, the camera shows half the width and height, and everything twice as large.
    float GetZoom() const { return m_zoom; }
    void SetZoom(float zoom) { m_zoom = zoom; }
    // The part of the plane z = 0 that is visible, in units from the camera's axis.
    Rect GetExtents() const;

    // `distance`: how far the wanted point is in front of the camera, measured along the camera's axis. An
    // orthographic camera needs it only for the z of the result.
    Vector3 ScreenToWorld(Vector2 point, float distance = 0) const;
    Vector2 WorldToScreen(Vector3 point) const;
    Ray ScreenToRay(Vector2 point) const;
    Matrix4 GetViewMatrix() const;
    Matrix4 GetProjectionMatrix() const;

    // Draws what the camera sees now, with its full-screen passes, into a texture. Works even while the camera is
    // disabled, but does nothing without a GPU.
    void RenderInto(Texture& target);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float DistanceToPlane() const; // from the camera to the plane z = 0

    std::vector<std::string> m_layers{"Default"};
    float m_depth = 0;
    CameraClear m_clear = CameraClear::Color;
    Color m_background = Color::Hex(0x0B2A35);
    bool m_orthographic = true;
    Vector2 m_nativeSize{750, 1334};
    float m_zoom = 1;
    PUBLISH(Camera, Component, m_layers, m_depth, m_clear, m_background, m_orthographic, m_nativeSize, m_zoom)
};
