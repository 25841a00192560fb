#pragma once

#include "platform/drawing/Bounds.h"
#include "platform/objects/Component.h"

// Places the children of its object, when it is asked to.
class LayoutController : public Component {
public:
    virtual void RepositionChildren() = 0;
    virtual Vector2 GetSize() const = 0;  // of one cell, the largest child or the whole grid: each layout says which
    virtual Bounds GetBounds() const = 0; // empty for layouts that don't measure themselves

protected:
    // The size, in the world, of the child that shows the largest area.
    Vector2 LargestChildSize() const;

private:
    PUBLISH(LayoutController, Component)
};
