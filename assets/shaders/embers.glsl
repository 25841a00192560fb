// Flat tongues of fire around a tile, on a disc that is twice as wide as the tile.

uniform vec4 _Color1 = vec4(1.0, 0.8, 0.32, 1.0); // of the flames near the tile …
uniform vec4 _Color2 = vec4(1.0, 0.61, 0.29, 1.0); // … and of their tips
uniform vec4 _Color = vec4(1.0);
uniform vec4 _TextureOffset;
uniform float _DistanceOffset = 1.0; // the height of the tongues
uniform float _DissolveValue = 1.0;  // 0: the flames are gone

vec4 Paint()
{
    vec2 place = (v_uv.xy - 0.5) * 4.0; // 1: the edge of the tile
    vec2 outside = max(abs(place) - 0.72, 0.0);
    float away = length(outside) - 0.26;
    float angle = atan(place.y, place.x), time = _Time * 3.0 + _TextureOffset.x * 6.0;
    float tongue = 0.5 + 0.28 * sin(angle * 9.0 + time * 1.7) + 0.22 * sin(angle * 14.0 - time * 2.3);
    float height = _DistanceOffset * _DissolveValue * (0.18 + 0.42 * tongue * (0.65 + 0.35 * place.y));
    if (away > height || away < -0.25) return vec4(0.0);
    vec4 color = away < height * 0.45 ? _Color1 : _Color2;
    float alpha = color.a * _Color.a * v_color.a;
    return vec4(color.rgb * alpha, alpha);
}
