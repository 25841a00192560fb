// The picture in its colours, or in grey at 0.

uniform float _Blend = 1.0;

vec4 Paint()
{
    vec4 picture = MainTexture();
    return vec4(mix(vec3(Grey(picture.rgb)), picture.rgb, _Blend), picture.a);
}
