// Lines, rings and lightning.
#include "Platform/Graphics/ShaderTexts.h"

namespace qd {

// Texture coordinates come multiplied by z, and pixels divide them again: then a picture runs straight through a quad that is
// wider at one end.
const char* const SHAPE_VERTEX = R"(
out vec3 At;
out vec4 Shade;
void main() {
    At = vec3(Uv, Position.z);
    Shade = Tint;
    gl_Position = ViewProjection * (World * vec4(Position.xy, 0, 1));
}
)";

const char* const SHAPE_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform sampler2D _AlphaTex;
uniform vec4 _Color;
in vec3 At;
in vec4 Shade;
void main() {
    vec2 at = At.xy / At.z;
    Result = texture(_MainTex, at) * Shade * _Color;
#ifdef USE_ALPHA_TEXTURES
    Result.a *= texture(_AlphaTex, at).r;
#endif
#ifdef ADDED
    float heat = Result.a * Result.a;
    Result.rgb += (1.0 - Result.rgb) * heat * heat * 0.9;
#endif
}
)";

}  // namespace qd
