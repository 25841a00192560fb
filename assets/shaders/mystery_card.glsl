// The picture of a card that nobody knows yet: three flames in front of a light that breathes. The arch of the frame lies
// around it.

uniform vec4 _Ground = vec4(0.039, 0.235, 0.282, 1.0);
uniform vec4 _Light = vec4(0.106, 0.498, 0.573, 1.0);
uniform float _BackgroundPulse = 1.0;
uniform float _SpriteDissolve1 = 0.0;
uniform float _SpriteDissolve2 = 0.0;
uniform float _SpriteDissolve3 = 0.0;
uniform vec4 _spriteOffset1;
uniform vec4 _spriteOffset2;
uniform vec4 _spriteOffset3;
uniform vec4 _spriteTransform1 = vec4(1.0, 0.0, 0.0, 1.0); // a turn and, divided by the size, a 2 x 2 matrix by rows
uniform vec4 _spriteTransform2 = vec4(1.0, 0.0, 0.0, 1.0);
uniform vec4 _spriteTransform3 = vec4(1.0, 0.0, 0.0, 1.0);
uniform sampler2D _Noise;

// Distance into a drop whose tip is at the top and bends to the side.
float Drop(vec2 place)
{
    place.x += 0.16 * place.y * place.y * step(0.0, place.y);
    float width = 0.52 * sqrt(max(1.0 + place.y, 0.0)) * pow(max(1.0 - place.y, 0.0), 0.9);
    return width - abs(place.x);
}

vec3 Flame(vec3 below, vec2 place, vec4 offset, vec4 turn, float dissolve)
{
    vec2 at = (place - offset.xy) * vec2(1.0, 1.4); // the face is that much higher than wide
    at = vec2(dot(turn.xy, at), dot(turn.zw, at));
    float there = smoothstep(-0.05, 0.05, dissolve * 1.1 - texture(_Noise, fract(at * 0.35 + 0.5)).r);
    float edge = fwidth(at.y) + 0.001;
    vec3 color = mix(below, vec3(1.0, 0.608, 0.294), there * smoothstep(0.0, edge, Drop(at)));
    return mix(color, vec3(1.0, 0.929, 0.702), there * smoothstep(0.0, edge, Drop(at * 2.0 + vec2(0.0, 0.9))));
}

vec4 Paint()
{
    vec2 place = v_uv.xy * 2.0 - 1.0;
    float away = length(place * vec2(0.85, 1.1)) / max(_BackgroundPulse, 0.01);
    vec3 color = mix(_Light.rgb, mix(_Ground.rgb, _Light.rgb, 0.45), step(0.62, away));
    color = mix(color, _Ground.rgb, step(0.9, away));
    color = Flame(color, place, _spriteOffset1, _spriteTransform1, _SpriteDissolve1);
    color = Flame(color, place, _spriteOffset2, _spriteTransform2, _SpriteDissolve2);
    color = Flame(color, place, _spriteOffset3, _spriteTransform3, _SpriteDissolve3);
    // The arch, round at the top.
    float top = place.y - 0.25;
    float outside = top > 0.0 ? length(vec2(place.x, top / 0.75)) : abs(place.x);
    float alpha = 1.0 - smoothstep(0.97, 1.0, outside);
    return vec4(color, 1.0) * alpha * v_color.a;
}
