// Makes a picture a little lighter, but not its dark parts. For a button under the mouse pointer.

vec4 Paint()
{
    vec4 color = MainTexture() * v_color;
    return vec4(color.rgb + 0.35 * color.rgb * (color.a - color.rgb), color.a);
}
