// The picture of an unknown card: three flames in front of a pulsing light, inside the arch of the card's frame.

uniform vec4 _Ground = vec4(0.039, 0.235, 0.282, 1.0);
uniform vec4 _Light = vec4(0.106, 0.498, 0.573, 1.0);
uniform float _BackgroundPulse = 1.0;
uniform float _SpriteDissolve1 = 0.0;
uniform float _SpriteDissolve2 = 0.0;
uniform float _SpriteDissolve3 = 0.0;
uniform vec4 _spriteOffset1;
uniform vec4 _spriteOffset2;
uniform vec4 _spriteOffset3;
uniform vec4 _spriteTransform1 = vec4(1.0, 0.0, 0.0, 1.0); // rotation divided by size, as a 2 x 2 matrix by rows
uniform vec4 _spriteTransform2 = vec4(1.0, 0.0, 0.0, 1.0);
uniform vec4 _spriteTransform3 = vec4(1.0, 0.0, 0.0, 1.0);
uniform sampler2D _Noise;

const vec2 Half = vec2(86.0, 126.0); // half the size of the picture, in units

// Returns how much of a pixel is inside a shape, given the pixel's distance from its edge inwards.
float Inside(float distance) { return clamp(distance / max(fwidth(distance), 0.0001), 0.0, 1.0); }

// Returns the distance into a drop, whose tip is at the top and bends to the side.
float Drop(vec2 place)
{
    place.x += 0.16 * place.y * place.y * step(0.0, place.y);
    float width = 0.52 * sqrt(max(1.0 + place.y, 0.0)) * pow(max(1.0 - place.y, 0.0), 0.9);
    return width - abs(place.x);
}

vec3 Flame(vec3 below, vec2 place, vec4 offset, vec4 turn, float dissolve)
{
    vec2 at = (place - offset.xy) * Half / Half.x;
    at = vec2(dot(turn.xy, at), dot(turn.zw, at));
    float there = smoothstep(-0.05, 0.05, dissolve * 1.1 - texture(_Noise, fract(at * 0.35 + 0.5)).r);
    vec3 color = mix(vec3(0.776, 0.353, 0.118), vec3(1.0, 0.608, 0.294), Inside(Drop(at * 1.12)));
    color = mix(color, vec3(1.0, 0.929, 0.702), Inside(Drop(at * 2.0 + vec2(0.0, 0.9))));
    return mix(below, color, there * Inside(Drop(at)));
}

// Returns the distance into the frame's arch, whose lower corners are round.
float Arch(vec2 place)
{
    vec2 corner = vec2(abs(place.x) - 76.0, -112.0 - place.y);
    float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0);
    return place.y > 44.0 ? 86.0 - length(place - vec2(0.0, 44.0)) : 10.0 - outside;
}

vec4 Paint()
{
    vec2 place = v_uv.xy * 2.0 - 1.0;
    vec2 onCard = place * Half + vec2(0.0, 4.0);
    float away = length(onCard) / max(_BackgroundPulse, 0.01);
    vec3 color = mix(_Ground.rgb, mix(_Ground.rgb, _Light.rgb, 0.45), Inside(104.0 - away));
    color = mix(color, _Light.rgb, Inside(74.0 - away));
    color = Flame(color, place, _spriteOffset1, _spriteTransform1, _SpriteDissolve1);
    color = Flame(color, place, _spriteOffset2, _spriteTransform2, _SpriteDissolve2);
    color = Flame(color, place, _spriteOffset3, _spriteTransform3, _SpriteDissolve3);
    return vec4(color, 1.0) * Inside(Arch(onCard)) * v_color.a;
}
