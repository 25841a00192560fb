#pragma once

#include <memory>

class Curve;
class Texture;

// Draws a curve over 0 … 1 as a row of grey pixels. The shader "glow" reads them as "_ContourTex".
std::shared_ptr<const Texture> BakeContour(const Curve& curve);
