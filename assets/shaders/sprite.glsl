// Art, text and meshes as they are, tinted.

vec4 Paint() { return MainTexture() * v_color; }
