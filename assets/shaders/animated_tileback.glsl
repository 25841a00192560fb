// An animated tile back, for testing: its light parts glow, a net of light lies on it, and a gleam runs over it.

uniform float _EyeGlowAnimation = 0.0;     // how much the light parts glow, 0 to 1
uniform float _NetworkAnimation = 0.0;     // how visible the net is, 0 to 1
uniform vec2 _Animation = vec2(-1.0, 0.5); // position of the gleam, -1 to 1.5, and its width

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
