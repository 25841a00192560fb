// The outline of a mask.

vec4 Paint()
{
    if (MainTexture().a < 0.5) discard;
    return vec4(1.0);
}
