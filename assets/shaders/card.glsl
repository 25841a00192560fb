// A booster card. It can be grey while it is locked, have a light that runs over it, and burn away from its middle.

uniform vec2 _Center;                          // of the card, in the world
uniform float _DistanceOffset = -1.3;          // position of the light; it is invisible at -1.3 and at 1.3
uniform float _DissolveValue = -0.5;           // how far the card has burnt: not at all at -0.5, wholly at 2.5
uniform vec4 _Tint = vec4(1.0, 1.0, 1.0, 0.0); // alpha 1: grey
uniform vec4 _TextureOffset;                   // moves a light along the frame …
uniform float _Glint = 0.0;                    // … if this is 1
uniform float _Flash = 0.0;                    // 1: white
uniform vec4 _Ember = vec4(1.0, 0.61, 0.29, 1.0); // the edge of the fire
uniform sampler2D _Noise;

const float Size = 90.0; // from the middle to the edge of a card that burns

vec4 Paint()
{
    vec4 color = MainTexture() * v_color;
    color.rgb = mix(color.rgb, vec3(Grey(color.rgb)) * 0.75, _Tint.a * 0.92);

    vec2 place = (v_position.xy - _Center) / Size;
    float light = 1.0 - smoothstep(0.0, 0.3, abs(place.x + place.y * 0.35 - _DistanceOffset));
    float strength = 0.5 * (1.0 - smoothstep(0.9, 1.3, abs(_DistanceOffset)));
    color.rgb += light * strength * color.a;

    float wander = fract((v_position.x + v_position.y * 0.6) / 330.0 - 3.0 * _TextureOffset.z);
    float line = step(0.95, max(max(color.r, color.g), color.b));
    color.rgb += _Glint * line * (1.0 - smoothstep(0.0, 0.09, abs(wander - 0.5))) * 0.55 * color.a;
    color.rgb = mix(color.rgb, vec3(color.a), _Flash);

    float left = length(place) + 0.6 * texture(_Noise, fract(v_position.xy / 160.0)).r - _DissolveValue;
    if (left < 0.0) return vec4(0.0);
    float ember = 1.0 - smoothstep(0.0, 0.18, left);
    color.rgb = mix(color.rgb, _Ember.rgb * color.a, ember);
    return color;
}
