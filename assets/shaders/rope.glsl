// Twisted hemp along a strip.

vec4 Paint()
{
    float across = v_uv.x, twist = fract(v_uv.y * 14.0 + across * 0.8);
    vec3 color = twist < 0.16 ? vec3(0.812, 0.580, 0.275) : vec3(0.973, 0.929, 0.835);
    if (across < 0.12 || across > 0.88) color = vec3(0.812, 0.580, 0.275);
    return vec4(color, 1.0) * v_color.a;
}
