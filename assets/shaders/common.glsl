// What every shader may call. Colours are premultiplied by their alpha.

uniform sampler2DArray _Art; // the letters, too
uniform sampler2D _MainTex;

// How much of a pixel a letter covers, by the distance to its outline; `bolder` moves that outwards, 1 by the whole soft
// edge.
float Letter(float distance, vec2 uv, float bolder)
{
    vec2 texels = fwidth(uv) * vec2(textureSize(_Art, 0).xy);
    float softness = max(texels.x, texels.y) / 16.0; // a texel is a sixteenth of the range
    return clamp((distance - 0.5 + bolder * 0.5) / max(softness, 0.001) + 0.5, 0.0, 1.0);
}

// What a vertex points at. Where the processor draws, it computes every branch, so there is one look for art and letters.
vec4 TextureAt(vec3 uv)
{
#ifdef ONLY_ART
    return texture(_Art, uv);
#elif defined(ONLY_PICTURE)
    return texture(_MainTex, uv.xy);
#else
    float place = max(-2.0 - uv.z, 0.0); // of a letter: four layers a page, and how much bolder it is
    float layer = floor(place + 0.01);
    float page = floor(layer / 4.0);
    bool isLetter = uv.z < -1.5;
    vec4 texel = texture(_Art, vec3(uv.xy, isLetter ? page : uv.z), isLetter ? -16.0 : 0.0); // letters have no mipmaps
    if (isLetter) {
        vec4 part = vec4(equal(vec4(layer - page * 4.0), vec4(0.0, 1.0, 2.0, 3.0)));
        return vec4(Letter(dot(texel, part), uv.xy, place - layer));
    }
    if (uv.z > -0.5) return texel;
#ifdef WITH_PICTURE
    return texture(_MainTex, uv.xy);
#else
    return vec4(1.0);
#endif
#endif
}

vec4 MainTexture() { return TextureAt(v_uv); }

float Grey(vec3 color) { return dot(color, vec3(0.299, 0.587, 0.114)); }
