// What every shader may call. Colours are premultiplied by their alpha.

uniform sampler2DArray _Art;
uniform sampler2D _Letters;
uniform sampler2D _MainTex;

// How much of a pixel a letter covers; `bolder` moves its outline outwards, 1 by the whole soft edge.
float Letter(vec2 uv, float bolder)
{
    float distance = texture(_Letters, uv).r;
    vec2 texels = fwidth(uv) * vec2(textureSize(_Letters, 0));
    float softness = max(texels.x, texels.y) / 16.0; // a texel is a sixteenth of the range
    return clamp((distance - 0.5 + bolder * 0.5) / max(softness, 0.001) + 0.5, 0.0, 1.0);
}

// The art, the letter or the material's picture, whichever a vertex points at.
vec4 TextureAt(vec3 uv)
{
#ifdef ONLY_ART
    return texture(_Art, uv);
#else
    if (uv.z > -0.5) return texture(_Art, uv);
    if (uv.z > -1.5) return texture(_MainTex, uv.xy);
    return vec4(Letter(uv.xy, -2.0 - uv.z));
#endif
}

vec4 MainTexture() { return TextureAt(v_uv); }

float Grey(vec3 color) { return dot(color, vec3(0.299, 0.587, 0.114)); }
