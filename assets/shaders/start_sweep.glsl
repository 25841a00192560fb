// A light that runs over a start square.

uniform float _DistanceOffset = -1.0; // position of the light, -1 to 1 from left to right; invisible at both ends
uniform vec2 _Center; // of the square, in the world

vec4 Paint()
{
    vec4 color = MainTexture() * v_color;
    vec2 place = (v_position.xy - _Center) / 37.0;
    float light = abs(_DistanceOffset) < 1.0 ? 1.0 : 0.0; // else a square that has grown would show it there
    light *= 1.0 - smoothstep(0.0, 0.35, abs(place.x + place.y * 0.4 - _DistanceOffset * 1.8));
    return vec4(color.rgb + light * 0.4 * color.a, color.a);
}
