// A flat ring on a disc. Distances are from the middle, and 1 is the disc's edge.

uniform float _DistanceOffset = 0.0; // where the ring's two colours meet
uniform float _WaveWidth = 0.2;      // width of the inner colour …
uniform float _WaveWidth2 = 0.05;    // … and of the outer one
uniform vec4 _Color1 = vec4(1.0);
uniform vec4 _Color2 = vec4(1.0);
uniform float _DissolveValue = 1.0; // at 0.5, the inner colour is gone
uniform float _Opacity = 0.5;       // 0.5 is fully opaque

vec4 Paint()
{
    float place = 2.0 * length(v_uv.xy - 0.5) - _DistanceOffset;
    float soft = fwidth(place);
    float behind = _WaveWidth * (2.0 * _DissolveValue - 1.0);
    float ring = smoothstep(-behind - soft, -behind, place) * (1.0 - smoothstep(_WaveWidth2 - soft, _WaveWidth2, place));
    vec4 color = mix(_Color1, _Color2, smoothstep(-soft, 0.0, place)) * v_color;
    float alpha = color.a * ring * 2.0 * _Opacity;
    return vec4(color.rgb * alpha, alpha);
}
