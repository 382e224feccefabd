// Shaders of lines, rings and lightning.
#include "Platform/Graphics/ShaderTexts.h"

namespace qd {

// The z of a vertex isn't a position. Its meaning depends on the shape:
// - Quads can be wider at one end. To avoid distortion, the texture coordinates of each vertex are multiplied by its z.
//   The fragment shader divides them by z again.
// - In a round shape, the texture coordinates are 0 in the middle and 1 at the edge. Here, z is the distance from the
//   middle at which the picture begins.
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
uniform vec4 _Strip;                    // for a ring: u of its picture, and v at its inner and its outer edge
in vec3 At;
in vec4 Shade;
void main() {
#ifdef ROUND
    float far = length(At.xy);
    vec2 at = vec2(_Strip.x, mix(_Strip.y, _Strip.z, (far - At.z) / (1.0 - At.z)));
#else
    vec2 at = At.xy / At.z;
#endif
    Result = texture(_MainTex, at) * Shade * _Color;
#ifdef USE_ALPHA_TEXTURES
    Result.a *= texture(_AlphaTex, at).r;
#endif
#ifdef ROUND
    Result.a *= far < At.z ? 0.0 : clamp((1.0 - far) / fwidth(far), 0.0, 1.0);
#endif
#ifdef ADDED
    float heat = Result.a * Result.a;
    Result.rgb += (1.0 - Result.rgb) * heat * heat * 0.9;
#endif
}
)";

}  // namespace qd
