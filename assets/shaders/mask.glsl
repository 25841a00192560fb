// Draws a mask: its area is where the picture is at least half opaque.

vec4 Paint()
{
    if (MainTexture().a < 0.5) discard;
    return vec4(1.0);
}
