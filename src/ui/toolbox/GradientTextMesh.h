#pragma once

#include "platform/drawing/TextMesh.h"

// A text whose template gives it a material with a gradient.
class GradientTextMesh : public TextMesh {
    PUBLISH(GradientTextMesh, TextMesh)
};
