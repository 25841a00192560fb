// Draws art, texts and meshes, tinted with their colour.

vec4 Paint() { return MainTexture() * v_color; }
