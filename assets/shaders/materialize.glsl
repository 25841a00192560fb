// A picture that appears out of dust.

uniform float _DissolveValue = 1.5; // below 0 nothing is visible, above 1.3 everything
uniform vec4 _Center = vec4(0.0, 0.0, 0.0, 0.0); // shifts the pattern of the dust

vec4 Paint()
{
    vec2 grain = floor(gl_FragCoord.xy / 3.0) + _Center.xy;
    float dust = fract(sin(dot(grain, vec2(12.9898, 78.233))) * 43758.5453);
    return MainTexture() * v_color * smoothstep(0.0, 0.3, _DissolveValue - dust);
}
