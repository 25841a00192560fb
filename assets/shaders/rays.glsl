// A rising sun: a disc with rotating rays.

uniform vec4 _Color1 = vec4(1.0);   // of the disc …
uniform vec4 _Color1_2 = vec4(1.0); // … and of the rays
uniform vec4 _TextureOffset;        // x: rotation of the rays, 1 for a full one; z: seconds since the start

vec4 Paint()
{
    vec2 place = (v_uv.xy - 0.5) * 2.0;
    float away = length(place), soft = fwidth(away);
    float time = _TextureOffset.z, fade = smoothstep(0.0, 0.25, time) * (1.0 - smoothstep(1.9, 2.4, time));
    float turn = fract((atan(place.y, place.x) / 6.2831853 + _TextureOffset.x) * 12.0);
    float ray = step(abs(turn - 0.5), 0.25) * step(0.42, away) * step(away, 0.98);
    float light = away < 0.42 ? 0.0 : away < 0.6 ? 0.34 : away < 0.8 ? 0.22 : 0.12;
    float disc = 1.0 - smoothstep(0.36 - soft, 0.36, away);
    vec4 color = mix(_Color1_2, _Color1, disc);
    float alpha = color.a * max(disc * 0.5, ray * light) * fade * v_color.a;
    return vec4(color.rgb * alpha, alpha);
}
