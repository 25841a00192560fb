// Functions that every shader may call. Colours are premultiplied by their alpha.

uniform sampler2DArray _Art; // the pages of sprites and letters
uniform sampler2D _MainTex;

// Returns how much of a pixel a letter covers. `distance` is the stored distance to its outline, 0.5 on the outline
// itself. `bolder` moves the outline outwards, at 1 by the whole width of the soft edge.
float Letter(float distance, vec2 uv, float bolder)
{
    vec2 texels = fwidth(uv) * vec2(textureSize(_Art, 0).xy);
    float softness = max(texels.x, texels.y) / 16.0; // a step of one texel changes the distance by a sixteenth
    return clamp((distance - 0.5 + bolder * 0.5) / max(softness, 0.001) + 0.5, 0.0, 1.0);
}

// Returns the colour that a vertex refers to. From 0 on, `uv.z` is the page of a sprite. At -1 it means the picture, or
// white if there is none. Below, it means a letter. Sprites and letters share one texture access, since the processor
// computes both branches when it has to draw.
vec4 TextureAt(vec3 uv)
{
#ifdef ONLY_ART
    return texture(_Art, uv);
#elif defined(ONLY_PICTURE)
    return texture(_MainTex, uv.xy);
#else
    float place = max(-2.0 - uv.z, 0.0); // of a letter: the layer, four in each page, plus how much bolder it is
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
