// Blends one picture into another.

uniform sampler2D _SecondaryTex;
uniform float _Blend = 0.0;

vec4 Paint() { return mix(MainTexture(), texture(_SecondaryTex, v_uv.xy), _Blend) * v_color; }
