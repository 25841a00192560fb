#include "ui/fitting/texts/GradientTextMesh.h"
