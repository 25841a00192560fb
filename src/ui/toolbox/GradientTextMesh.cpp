/*
 * Registers a text type that behaves just like `TextMesh`.
 */
#include "ui/toolbox/GradientTextMesh.h"

REGISTER_COMPONENT(GradientTextMesh)
