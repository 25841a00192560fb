#pragma once

#include "platform/drawing/Anchor.h"
#include "platform/drawing/SpriteArt.h"
#include "platform/objects/Component.h"

class DrawList;

// Hides all parts of its object, and of the objects below, that are outside a shape: a rectangle, or the outline of a
// sprite. Masks may be nested.
//
//     {"type": "Mask", "m_dimensions": [710, 900], "m_anchor": "UpperCenter"}
class Mask : public Component {
public:
    Vector2 GetDimensions() const { return m_dimensions; }
    void SetDimensions(Vector2 dimensions) { m_dimensions = dimensions; }
    Anchor GetAnchor() const { return m_anchor; }
    void SetAnchor(Anchor anchor) { m_anchor = anchor; }
    // The object that is masked, with all objects below it: the mask's own, unless the template names another.
    const SceneObject& GetTarget() const;
    // Whether a point of the world is within the mask's rectangle, or the rectangle around its sprite.
    bool Shows(Vector3 point) const;

    void Draw(DrawList& list) const;           // adds the shape
    static const std::vector<Mask*>& Active(); // all enabled masks of the world

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Rect GetRect() const;

    std::shared_ptr<const SpriteArt> m_sprite; // the shape, in its own size; null: a rectangle of `m_dimensions`
    Vector2 m_dimensions{100, 100};
    Anchor m_anchor = Anchor::MiddleCenter;
    Ref<SceneObject> m_target;
    PUBLISH(Mask, Component, m_sprite, m_dimensions, m_anchor, m_target)
};
