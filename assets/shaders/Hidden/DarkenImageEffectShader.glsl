// Darkens the picture.

uniform float _Blend = 0.0;
uniform sampler2D _Overlay;

vec4 Paint()
{
    vec4 picture = MainTexture();
    vec3 dark = vec3(0.027, 0.106, 0.141) * texture(_Overlay, v_uv.xy).rgb;
    return vec4(mix(picture.rgb, dark, _Blend), picture.a);
}
