// The fill of the energy bar: pale where the chosen hand will take it away, with a light that runs along it.

uniform vec2 _Place = vec2(0.0, 1.0); // of its left end in the world, and its scale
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
