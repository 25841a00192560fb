// The fill of the energy bar. It is pale where the energy will be spent on the chosen cards, and a light runs along it.

uniform vec2 _Place = vec2(0.0, 1.0); // position of the bar's left end in the world, and the scale of the bar
uniform float _XLimit = 10000.0;      // where the pale part begins
uniform float _GlowXPosition = -20.0;
uniform float _GlowWidth = 0.003; // the smaller, the wider
uniform vec4 _GlowColor = vec4(0.0, 0.0, 0.0, 1.0);

vec4 Paint()
{
    vec4 color = MainTexture() * v_color;
    float x = (v_position.x - _Place.x) / _Place.y;
    color.rgb = mix(color.rgb, vec3(1.0, 0.91, 0.78) * color.a, 0.8 * smoothstep(_XLimit - 1.0, _XLimit + 1.0, x));
    float distance = x - _GlowXPosition;
    color.rgb += _GlowColor.rgb * 0.35 * exp(-distance * distance * _GlowWidth) * color.a;
    return color;
}
