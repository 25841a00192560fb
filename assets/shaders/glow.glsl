// A disc of light, or a horizontal band. The texture is a row of pixels: the brightness from the middle to the edge.

uniform sampler2D _ContourTex;
uniform vec4 _InnerColor = vec4(1.0);
uniform vec4 _OuterColor = vec4(1.0);
uniform float _Intensity = 1.0;
uniform float _Band = 0.0; // 0: a disc, 1: a band

vec4 Paint()
{
    vec2 place = abs(v_uv.xy - 0.5) * 2.0;
    float level = texture(_ContourTex, vec2(mix(length(place), place.y, _Band), 0.5)).r;
    vec4 color = mix(_OuterColor, _InnerColor, level);
    float alpha = color.a * level * _Intensity * v_color.a;
    return vec4(color.rgb * alpha, alpha);
}
