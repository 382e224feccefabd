#include "Platform/Graphics/ShaderSources.h"

namespace qd {

const char* const VERTEX_PREFIX = R"(
precision highp float;
layout(location = 0) in vec3 Position;
layout(location = 1) in vec3 Normal;
layout(location = 2) in vec4 Tangent;
layout(location = 3) in vec4 Tint;
layout(location = 4) in vec2 Uv;
layout(location = 5) in vec2 Uv1;
layout(location = 6) in vec2 Uv2;
layout(location = 7) in float Bone;
uniform mat4 ViewProjection;
uniform mat4 World;
)";

const char* const FRAGMENT_PREFIX = R"(
precision highp float;
layout(location = 0) out vec4 Result;
)";

namespace {

constexpr uint8_t ONE = 1, SOURCE_ALPHA = 5, ONE_MINUS_SOURCE_ALPHA = 10;
constexpr uint8_t LESS_OR_EQUAL = 4, ALWAYS = 8;
constexpr RenderState BLENDED{.BlendSource = SOURCE_ALPHA, .BlendTarget = ONE_MINUS_SOURCE_ALPHA, .DepthTest = ALWAYS};
constexpr RenderState SOLID{.BlendSource = ONE, .DepthTest = LESS_OR_EQUAL, .WritesDepth = true, .Cull = 2};

const char* const SPRITE_VERTEX = R"(
uniform vec4 _MainTex_ST;
out vec2 At;
out vec4 Shade;
void main() {
    At = Uv * _MainTex_ST.xy + _MainTex_ST.zw;
    Shade = Tint;
    gl_Position = ViewProjection * (World * vec4(Position, 1));
}
)";

const char* const SPRITE_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform sampler2D _AlphaTex;
in vec2 At;
in vec4 Shade;
void main() {
    Result = texture(_MainTex, At) * Shade;
#ifdef USE_ALPHA_TEXTURES
    Result.a *= texture(_AlphaTex, At).r;
#endif
}
)";

// Glyphs are drawn smaller than they were made: with offsets, each pixel is the mean of four places around it.
const char* const FONT_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform vec4 _UVOffsets;
in vec2 At;
in vec4 Shade;
void main() {
#ifdef SOFTENED
    vec2 side = vec2(_UVOffsets.x, -_UVOffsets.y);
    float coverage = (texture(_MainTex, At + _UVOffsets.xy).a + texture(_MainTex, At - _UVOffsets.xy).a
                    + texture(_MainTex, At + side).a + texture(_MainTex, At - side).a) * 0.25;
#else
    float coverage = texture(_MainTex, At).a;
#endif
    Result = vec4(Shade.rgb, Shade.a * coverage);
}
)";

// Pictures and glyphs in one mesh, so that texts between pictures cost no draw of their own: see `GlyphTextures::InterfaceUv`.
const char* const INTERFACE_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform sampler2D _FontTex;
uniform vec4 _Color;
in vec2 At;
in vec4 Shade;
void main() {
    vec4 picture = texture(_MainTex, At);
    float coverage = texture(_FontTex, At - vec2(2, 0)).a;
    Result = (At.x < 1.5 ? picture : vec4(1, 1, 1, coverage)) * Shade * _Color;
    float noise = fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584))));      // no bands in dark gradients
    Result.rgb += (noise - 0.5) / 255.0;
}
)";

const char* const MODEL_VERTEX = R"(
uniform vec4 _MainTex_ST;
#ifdef SKINNED
uniform mat4 Bones[30];
#endif
out vec2 At;
out vec4 Shade;
out vec3 Facing;
void main() {
    At = Uv * _MainTex_ST.xy + _MainTex_ST.zw;
    Shade = Tint;
    mat4 place = World;
#ifdef SKINNED
    place = World * Bones[int(Bone)];
#endif
    Facing = mat3(place) * Normal;
    gl_Position = ViewProjection * (place * vec4(Position, 1));
}
)";

const char* const MODEL_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec4 LightDirection;
uniform vec4 LightColor;
in vec2 At;
in vec4 Shade;
in vec3 Facing;
void main() {
    Result = texture(_MainTex, At) * Shade * _Color;
    float lit = max(dot(normalize(Facing), -LightDirection.xyz), LightDirection.w);
    Result.rgb *= LightColor.rgb * (lit * 0.75 + 0.25);
}
)";

const char* const COPY_VERTEX = R"(
out vec2 At;
void main() {
    At = Uv;
    gl_Position = vec4(Position.xy, 0, 1);
}
)";

const char* const COPY_FRAGMENT = R"(
uniform sampler2D _MainTex;
in vec2 At;
void main() {
    Result = texture(_MainTex, At);
}
)";

const char* const PLAIN_FRAGMENT = R"(
in vec2 At;
in vec4 Shade;
void main() {
    Result = Shade;
}
)";

}  // namespace

std::span<const ShaderSource> ShaderSources() {
    static const std::vector<ShaderSource> sources = {
        {.Name = "TexturedColorSprite", .Vertex = SPRITE_VERTEX, .Fragment = SPRITE_FRAGMENT, .State = BLENDED,
         .Switches = {{"USE_ALPHA_TEXTURES", "_AlphaTex"}}},
        {.Name = "Font", .Vertex = SPRITE_VERTEX, .Fragment = FONT_FRAGMENT, .State = BLENDED,
         .Switches = {{"SOFTENED", "_UVOffsets", true}}},
        {.Name = "Interface", .Vertex = SPRITE_VERTEX, .Fragment = INTERFACE_FRAGMENT, .State = BLENDED, .Defaults = {{"_Color", Vector4(1)}}},
        {.Name = "TexturedMesh", .Vertex = MODEL_VERTEX, .Fragment = MODEL_FRAGMENT, .State = SOLID,
         .Switches = {{"SKINNED"}}, .Defaults = {{"_Color", Vector4(1)}}},
        {.Name = "Copy", .Vertex = COPY_VERTEX, .Fragment = COPY_FRAGMENT},
        {.Name = "VertexColor", .Vertex = SPRITE_VERTEX, .Fragment = PLAIN_FRAGMENT, .State = BLENDED},
    };
    return sources;
}

}  // namespace qd
