// A little lighter, but what is dark stays dark: a button under the mouse.

vec4 Paint()
{
    vec4 color = MainTexture() * v_color;
    return vec4(color.rgb + 0.35 * color.rgb * (color.a - color.rgb), color.a);
}
