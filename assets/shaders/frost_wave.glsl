// A wave of frost around a point in the world: flat bands of ice behind its edge, and glimmering stars of snow.

uniform vec4 _ShockWaveCenter;
uniform float _DistanceOffset = 0.0; // radius of the edge
uniform float _WaveWidth = 430.0;    // width of the ice behind the edge …
uniform float _WaveWidth2 = 25.0;    // … and in front of it
uniform float _GlimmerAnimation = 0.0;
uniform float _Ice = 1.0;   // opacity of the bands
uniform float _Stars = 0.0; // opacity of the stars

float Chance(vec2 cell) { return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453); }

// Returns how much of the pixel a snow star covers, which has six arms with small barbs.
float Star(vec2 place, float size)
{
    float angle = atan(place.y, place.x), arm = 1.0471976;
    angle = abs(mod(angle + 0.5 * arm, arm) - 0.5 * arm);
    vec2 along = length(place) * vec2(cos(angle), sin(angle));
    vec2 barb = along - vec2(0.55 * size, 0.0);
    float thin = min(along.y, abs(dot(barb, vec2(0.7071, -0.7071))) + step(0.3 * size, barb.y) + step(barb.y, -0.01));
    return (1.0 - smoothstep(2.0, 3.2, thin)) * step(along.x, size);
}

vec4 Paint()
{
    vec2 away = v_position.xy - _ShockWaveCenter.xy;
    float ahead = length(away) - _DistanceOffset + 14.0 * sin(9.0 * atan(away.y, away.x));
    if (ahead > _WaveWidth2 || ahead < -_WaveWidth) return vec4(0.0);

    float behind = -ahead / _WaveWidth;
    float ice = behind < 0.0 ? 0.8 : behind < 0.16 ? 0.4 : behind < 0.5 ? 0.22 : 0.1;

    vec2 cell = floor(v_position.xy / 105.0);
    float luck = Chance(cell), size = mix(16.0, 34.0, Chance(cell + 7.0));
    vec2 place = v_position.xy - (cell + 0.5) * 105.0 - 24.0 * (vec2(luck, Chance(cell + 3.0)) - 0.5);
    float turn = luck * 6.2831853;
    place = mat2(cos(turn), -sin(turn), sin(turn), cos(turn)) * place;
    float glimmer = 0.65 + 0.35 * sin(9.0 * _GlimmerAnimation + 40.0 * luck);
    float star = Star(place, size) * glimmer * step(0.35, luck) * step(ahead, -30.0);

    return vec4(0.8, 0.93, 1.0, 1.0) * max(ice * _Ice, star * _Stars) * v_color.a;
}
