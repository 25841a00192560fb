// Makes a picture almost grey and a quarter darker, for things that the player doesn't own or can't use.

uniform float _Saturation = 0.08;
uniform vec4 _Brightness = vec4(0.72, 0.76, 0.8, 1.0);

vec4 Paint()
{
    vec4 color = MainTexture() * v_color;
    return vec4(mix(vec3(Grey(color.rgb)), color.rgb, _Saturation) * _Brightness.rgb, color.a);
}
