#pragma once

#include <memory>

class Curve;
class Texture;

// A curve over 0 … 1 as a row of pixels: what the shader "glow" reads as "_ContourTex".
std::shared_ptr<const Texture> BakeContour(const Curve& curve);
