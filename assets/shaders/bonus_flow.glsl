// The marking of a square that flows out from its middle, with a bright edge.

uniform vec2 _TextureCenter;         // middle of the square, in the world
uniform float _DistanceOffset = 2.6; // 0: nothing is visible, 2.6: the whole marking
uniform float _GlowValue = 0.0;
uniform vec2 _TextureOffset;         // moves the ragged edge
uniform sampler2D _Noise;

vec4 Paint()
{
    vec2 place = (v_position.xy - _TextureCenter) / 39.0;
    float ragged = texture(_Noise, fract(v_position.xy / 120.0 + _TextureOffset)).r;
    float inside = _DistanceOffset - length(place) - ragged;
    vec4 color = MainTexture() * v_color;
    float edge = (1.0 - smoothstep(0.05, 0.45, inside)) * step(_DistanceOffset, 2.55);
    color.rgb += (edge * 0.8 + _GlowValue * 0.5) * color.a;
    return color * smoothstep(0.0, 0.15, inside);
}
