// Burns a picture away, from a point in the world outwards.

uniform vec4 _Center;
uniform float _DissolveValue = 0.0; // how far the fire has come, in steps of 80 units; 0: the picture is whole
uniform float _Fade = 1.0;          // how bright the fire is

float Chance(vec2 cell) { return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453); }

vec4 Paint()
{
    vec4 color = MainTexture() * v_color;
    float left = length(v_position.xy - _Center.xy) / 80.0 + 0.5 * Chance(floor(v_position.xy / 5.0)) - _DissolveValue;
    if (_DissolveValue > 0.0 && left < 0.0) return vec4(0.0);
    float ember = step(left, 0.22) * step(0.001, _DissolveValue) * (0.5 + 0.5 * _Fade);
    return vec4(mix(color.rgb, vec3(1.0, 0.8, 0.32) * color.a, ember), color.a);
}
