// Gathers out of dust, beginning at one side.

uniform float _DissolveValue = 1.5; // below 0 nothing is there, above 1.2 everything
uniform vec4 _Center = vec4(0.0, 0.0, 0.0, 0.0); // where the dust lies

vec4 Paint()
{
    vec2 grain = floor(gl_FragCoord.xy / 3.0) + _Center.xy;
    float dust = fract(sin(dot(grain, vec2(12.9898, 78.233))) * 43758.5453);
    return MainTexture() * v_color * smoothstep(0.0, 0.3, _DissolveValue - dust);
}
