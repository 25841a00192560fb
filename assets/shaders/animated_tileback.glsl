// A tile back whose light parts glow, over which a net of light flickers and a gleam runs. For testing.

uniform float _EyeGlowAnimation = 0.0;     // 1: they glow
uniform float _NetworkAnimation = 0.0;     // 1: it is there
uniform vec2 _Animation = vec2(-1.0, 0.5); // where the gleam is, from -1 to 1.5, and how wide

const float Size = 92.0; // of a tile

vec4 Paint()
{
    vec4 color = MainTexture() * v_color;
    vec2 place = fract(v_position.xy / Size);
    float eyes = smoothstep(0.45, 0.8, Grey(color.rgb));
    vec2 lines = abs(fract(place * 4.0) - 0.5);
    float net = smoothstep(0.04, 0.15, Grey(color.rgb)) * (1.0 - smoothstep(0.0, 0.12, min(lines.x, lines.y)));
    float gleam = 1.0 - smoothstep(0.0, 0.5 * _Animation.y, abs(place.x + place.y - 0.5 - _Animation.x));
    color.rgb += color.a * (vec3(1.0, 0.61, 0.29) * eyes * _EyeGlowAnimation +
                            vec3(0.43, 0.76, 0.82) * net * _NetworkAnimation + 0.3 * gleam);
    return color;
}
