// Takes the colours out of the picture.

uniform float _Blend = 1.0; // 0: grey, 1: in full colour

vec4 Paint()
{
    vec4 picture = MainTexture();
    return vec4(mix(vec3(Grey(picture.rgb)), picture.rgb, _Blend), picture.a);
}
