/*
 * Registers the `GradientTextMesh` component and has no other code.
 */
#include "ui/fitting/texts/GradientTextMesh.h"

REGISTER_COMPONENT(GradientTextMesh)
