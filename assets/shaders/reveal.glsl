// A silhouette that turns into the picture.

uniform float _DistanceOffset = 0.0; // 0: the silhouette, 1: the picture

vec4 Paint()
{
    vec4 picture = MainTexture() * v_color;
    vec3 shape = vec3(0.290, 0.588, 0.639) * picture.a;
    return vec4(mix(shape, picture.rgb, clamp(_DistanceOffset, 0.0, 1.0)), picture.a);
}
