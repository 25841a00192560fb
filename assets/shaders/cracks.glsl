// Cracks with light in them. The red of the mesh's picture says how near a crack is, and the alpha of the mesh's colour
// how far the cracks have opened.

vec4 Paint()
{
    float open = MainTexture().r - 1.0 + v_color.a;
    float crack = smoothstep(0.0, 0.05, open);
    float light = smoothstep(0.16, 0.22, open);
    vec3 color = v_color.rgb / max(v_color.a, 0.001);
    return vec4(mix(vec3(0.043, 0.063, 0.110), color, light), 1.0) * crack;
}
