// A tile that crumbles away in grains, which glow just before they disappear.

uniform float _DissolveAnimation = 0.0; // 0: the tile is whole, 1: it is gone
uniform vec4 _TextureOffset = vec4(0.0, 0.0, 0.0, 0.0); // shifts the pattern of the grains

float Grain(vec2 cell) { return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453); }

// Soft clouds with a little sand in them.
float Pattern(vec2 place)
{
    vec2 cell = floor(place / 24.0), inside = smoothstep(0.0, 1.0, fract(place / 24.0));
    float cloud = mix(mix(Grain(cell), Grain(cell + vec2(1.0, 0.0)), inside.x),
                      mix(Grain(cell + vec2(0.0, 1.0)), Grain(cell + vec2(1.0, 1.0)), inside.x), inside.y);
    return mix(cloud, Grain(floor(place / 3.0)), 0.25);
}

vec4 Paint()
{
    vec4 picture = MainTexture() * v_color;
    vec2 place = v_uv.xy * vec2(textureSize(_Art, 0).xy) * v_halved;
    float left = Pattern(place + 512.0 * _TextureOffset.xy) + 0.15 - 1.15 * _DissolveAnimation;
    float ember = _DissolveAnimation > 0.0 ? 1.0 - smoothstep(0.0, 0.15, left) : 0.0;
    picture.rgb = mix(picture.rgb, vec3(1.0, 0.796, 0.322) * picture.a, ember);
    return picture * step(0.0, left) * step(_DissolveAnimation, 0.999);
}
