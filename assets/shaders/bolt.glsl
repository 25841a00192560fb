// A flat zigzag of lightning that narrows towards its foot.

uniform float _Alpha = 1.0;

float Chance(float row) { return fract(sin(row * 12.9898) * 43758.5453); }

vec4 Paint()
{
    float rows = v_uv.y * 7.0, row = floor(rows);
    float middle = 0.5 + 0.22 * mix(Chance(row) - 0.5, Chance(row + 1.0) - 0.5, fract(rows));
    float away = abs(v_uv.x - middle), soft = fwidth(v_uv.x);
    float core = 1.0 - smoothstep(0.028, 0.028 + soft, away);
    float edge = 1.0 - smoothstep(0.06, 0.06 + soft, away);
    float light = 1.0 - smoothstep(0.17, 0.17 + soft, away);
    vec3 color = mix(vec3(1.0, 0.8, 0.32), vec3(1.0), core);
    float alpha = max(max(core, edge * 0.9), light * 0.22) * _Alpha * v_color.a;
    return vec4(color * alpha, alpha);
}
