#pragma once

#include "platform/drawing/Anchor.h"
#include "platform/drawing/SpriteArt.h"
#include "platform/objects/Component.h"

class DrawList;

// Shows the objects below it only inside a shape: a rectangle, or the outline of a sprite. Masks may be nested.
//
//     {"type": "Mask", "m_dimensions": [710, 900], "m_anchor": "UpperCenter"}
class Mask : public Component {
public:
    Vector2 GetDimensions() const { return m_dimensions; }
    void SetDimensions(Vector2 dimensions) { m_dimensions = dimensions; }
    Anchor GetAnchor() const { return m_anchor; }
    void SetAnchor(Anchor anchor) { m_anchor = anchor; }
    // The object that it masks, with all below it: its own, unless the template names another.
    const SceneObject& GetTarget() const;
    // Whether a point of the world lies within its rectangle, or that of its sprite.
    bool Shows(Vector3 point) const;

    void Draw(DrawList& list) const;
    static const std::vector<Mask*>& Active();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Rect GetRect() const;

    std::shared_ptr<const SpriteArt> m_sprite; // at its own size; the rectangle is used without one
    Vector2 m_dimensions{100, 100};
    Anchor m_anchor = Anchor::MiddleCenter;
    Ref<SceneObject> m_target;
    PUBLISH(Mask, Component, m_sprite, m_dimensions, m_anchor, m_target)
};
