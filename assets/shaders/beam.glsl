// An upright beam of light: flat bands, paler towards the top, in which specks rise or sink.

uniform vec4 _Color1 = vec4(1.0); // of the beam's sides
uniform vec4 _Color2 = vec4(1.0); // of its middle
uniform float _WaveWidth2 = 1.0;     // width of the beam, 1 for the whole mesh
uniform float _Motion = 0.0;         // how much of the beam is hidden, 0 to 1, measured from …
uniform float _Rises = 0.0;          // … the foot at 0, and the top at 1
uniform float _Fade = 1.0;
uniform float _Alpha = 1.0;
uniform float _DissolveValue = 1.0;
uniform vec4 _TextureOffset;         // moves the specks

float Chance(vec2 cell) { return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453); }

vec4 Paint()
{
    float side = abs(v_uv.x - 0.5) * 2.0 / max(_WaveWidth2, 0.001);
    if (side > 1.0 || abs(v_uv.y - _Rises) < _Motion) return vec4(0.0);
    float light = side < 0.34 ? 0.8 : side < 0.67 ? 0.5 : 0.26;
    float paler = 1.0 - floor(v_uv.y * 6.0) / 6.0;

    vec2 grid = vec2(v_uv.x * 7.0 + _TextureOffset.x, v_uv.y * 9.0 + _TextureOffset.y * 3.0);
    vec2 cell = floor(grid), place = abs(fract(grid) - 0.5);
    float speck = step(place.x * 1.6 + place.y, 0.12 + 0.16 * Chance(cell)) * step(0.55, Chance(cell + 5.0));

    vec4 color = mix(_Color2, _Color1, smoothstep(0.3, 0.36, side)) * v_color;
    float alpha = color.a * (light * paler + speck * 0.5 * paler) * _Fade * _Alpha * _DissolveValue;
    return vec4(color.rgb * alpha, alpha);
}
