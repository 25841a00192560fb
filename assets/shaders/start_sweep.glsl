// A light that runs over a start square, from -1 on its left to 1 on its right, where it is out.

uniform float _DistanceOffset = -1.0;
uniform vec2 _Center;

vec4 Paint()
{
    vec4 color = MainTexture() * v_color;
    vec2 place = (v_position.xy - _Center) / 37.0;
    float light = abs(_DistanceOffset) < 1.0 ? 1.0 : 0.0; // the square may have grown beyond both ends
    light *= 1.0 - smoothstep(0.0, 0.35, abs(place.x + place.y * 0.4 - _DistanceOffset * 1.8));
    return vec4(color.rgb + light * 0.4 * color.a, color.a);
}
