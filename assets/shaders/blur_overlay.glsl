// A blurred picture of the screen, darkened, with two soft lights on it.

uniform float _Blend = 0.0;           // strength of the darkness and the lights, 0 to 1
uniform vec4 _Color = vec4(1.0, 1.0, 1.0, 1.0);
uniform float _DistanceOffset = 0.0;  // below 0, the picture shrinks and fades; it is invisible at -0.5
uniform vec4 _Blob1Color = vec4(0.0, 0.0, 0.0, 0.0); // in the upper part
uniform vec4 _Blob2Color = vec4(0.0, 0.0, 0.0, 0.0); // at the lower edge

float Blob(vec2 middle, vec2 radius)
{
    float distance = length((v_uv.xy - middle) / radius);
    return exp(-3.0 * distance * distance);
}

vec4 Paint()
{
    float gone = clamp(-2.0 * _DistanceOffset, 0.0, 1.0);
    vec3 uv = vec3((v_uv.xy - 0.5) * (1.0 + 0.2 * gone) + 0.5, v_uv.z);
    vec3 color = mix(TextureAt(uv).rgb, vec3(0.027, 0.106, 0.141), 0.88 * _Blend);
    color = mix(color, _Blob1Color.rgb, 0.8 * _Blend * Blob(vec2(0.5, 0.822), vec2(0.75, 0.28)) * _Blob1Color.a);
    color = mix(color, _Blob2Color.rgb, 0.6 * _Blend * Blob(vec2(0.5, 0.08), vec2(0.8, 0.3)) * _Blob2Color.a);
    float alpha = (1.0 - gone) * _Color.a;
    return vec4(color * _Color.rgb, 1.0) * alpha;
}
