// Rings that run outwards over a disc.

uniform vec4 _Color1 = vec4(1.0);
uniform float _DistanceOffset = 0.0; // how far the rings have moved; 2 is the distance between two
uniform float _DissolveValue = 1.0;  // 0: the rings are gone

vec4 Paint()
{
    float place = 2.0 * length(v_uv.xy - 0.5);
    float ring = fract(place * 2.5 - _DistanceOffset * 0.5);
    float soft = fwidth(place) * 2.5;
    float width = 0.3 * _DissolveValue * (1.0 - place);
    float line = 1.0 - smoothstep(width, width + soft, abs(ring - 0.5));
    float alpha = _Color1.a * line * step(place, 1.0) * step(0.01, width) * 0.7 * v_color.a;
    return vec4(_Color1.rgb * alpha, alpha);
}
