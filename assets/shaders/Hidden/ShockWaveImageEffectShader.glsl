// Distorts the picture along a ring that runs outwards. Noise makes the distortion uneven.

uniform float _DistortionScale = 0.03;
uniform float _NoiceScale = 2.0;
uniform sampler2D _Distortion;
uniform sampler2D _Wave;
uniform float _AnimationTime = 0.0;
uniform float _ScreenRatio = 1.78;

const float Speed = 0.3;  // how much the ring's radius grows per unit of `_AnimationTime`; 1 is the screen's width
const float Width = 0.22; // of the ring, in the same unit

vec4 Paint()
{
    vec2 fromMiddle = (v_uv.xy - 0.5) * vec2(1.0, _ScreenRatio);
    float radius = max(length(fromMiddle), 0.0001);
    float across = (_AnimationTime * Speed - radius) / Width;
    float wave = across > 0.0 && across < 1.0 ? texture(_Wave, vec2(across, 0.5)).r : 0.0;
    float noise = texture(_Distortion, fract(v_uv.xy * _NoiceScale)).r;
    vec2 outwards = fromMiddle / radius / vec2(1.0, _ScreenRatio);
    vec2 bent = v_uv.xy - outwards * wave * (0.5 + noise) * _DistortionScale;
    return TextureAt(vec3(clamp(bent, 0.0, 1.0), v_uv.z));
}
