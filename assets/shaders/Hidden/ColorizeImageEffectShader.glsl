// Covers the picture with a gradient of two colours, from top to bottom, and with two faint lights that move. The alpha
// of a colour says how much of the picture it covers.

uniform float _Blend = 0.0;
uniform vec4 _Color1 = vec4(0.027, 0.106, 0.141, 0.66);
uniform vec4 _Color2 = vec4(0.043, 0.165, 0.208, 0.66);
uniform vec4 _Blob1Color = vec4(0.0);
uniform vec4 _Blob2Color = vec4(0.0);
uniform vec4 _Blob1Offset;
uniform vec4 _Blob2Offset;

float Light(vec2 place, vec2 middle)
{
    float distance = length(place - middle) / 0.9;
    return pow(max(0.0, 1.0 - distance * distance), 2.0);
}

vec4 Paint()
{
    vec4 picture = MainTexture();
    vec2 place = v_uv.xy * 2.0 - 1.0;
    vec4 wash = mix(_Color2, _Color1, v_uv.y);
    vec3 color = mix(picture.rgb, wash.rgb, wash.a);
    color = mix(color, _Blob1Color.rgb, _Blob1Color.a * Light(place, _Blob1Offset.xy));
    color = mix(color, _Blob2Color.rgb, _Blob2Color.a * Light(place, _Blob2Offset.xy));
    return vec4(mix(picture.rgb, color, _Blend), picture.a);
}
