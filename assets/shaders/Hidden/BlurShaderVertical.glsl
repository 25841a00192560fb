// Blurs a picture vertically.

uniform float _PixelSize = 0.005;

vec4 Paint()
{
    vec4 sum = MainTexture() * 0.204;
    for (int i = 1; i <= 4; ++i) {
        float weight = i == 1 ? 0.180 : i == 2 ? 0.124 : i == 3 ? 0.066 : 0.028;
        vec3 step = vec3(0.0, float(i) * _PixelSize, 0.0);
        sum += (TextureAt(v_uv + step) + TextureAt(v_uv - step)) * weight;
    }
    return sum;
}
