#include "Platform/Graphics/ShaderSources.h"
#include "Platform/Graphics/ShaderTexts.h"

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
layout(location = 8) in vec4 Sun;
uniform mat4 ViewProjection;
uniform mat4 World;
)";

const char* const FRAGMENT_PREFIX = R"(
precision highp float;
layout(location = 0) out vec4 Result;
#ifdef MULTIPLIED
vec4 Faded(vec4 color, float alpha) { return color * alpha; }
#else
vec4 Faded(vec4 color, float alpha) { return vec4(color.rgb, color.a * alpha); }
#endif
float Grain() { return fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584)))); }      // noise that hides steps in dark gradients
)";

namespace {

constexpr uint8_t LESS_OR_EQUAL = 4, ALWAYS = 8;
constexpr RenderState BLENDED{
    .BlendSource = RenderState::SOURCE_ALPHA, .BlendTarget = RenderState::ONE_MINUS_SOURCE_ALPHA, .DepthTest = ALWAYS};
constexpr RenderState LIGHT{
    .BlendSource = RenderState::SOURCE_ALPHA, .BlendTarget = RenderState::ONE, .DepthTest = ALWAYS};
constexpr RenderState LIGHT_BEHIND{
    .BlendSource = RenderState::SOURCE_ALPHA, .BlendTarget = RenderState::ONE, .DepthTest = LESS_OR_EQUAL};
constexpr RenderState LAYERED{.BlendSource = RenderState::SOURCE_ALPHA,
    .BlendTarget = RenderState::ONE_MINUS_SOURCE_ALPHA,
    .DepthTest = LESS_OR_EQUAL,
    .WritesDepth = true};
constexpr RenderState CLEAR_SHAPE{.BlendSource = RenderState::SOURCE_ALPHA,
    .BlendTarget = RenderState::ONE_MINUS_SOURCE_ALPHA,
    .DepthTest = LESS_OR_EQUAL,
    .WritesDepth = true,
    .Cull = 2};
constexpr RenderState SOLID{
    .BlendSource = RenderState::ONE, .DepthTest = LESS_OR_EQUAL, .WritesDepth = true, .Cull = 2};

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
    Result = Faded(texture(_MainTex, At) * vec4(Shade.rgb, 1), Shade.a);
#ifdef USE_ALPHA_TEXTURES
    Result = Faded(Result, texture(_AlphaTex, At).r);
#endif
}
)";

// The tint is multiplied by 2, so a medium grey changes nothing. Nearly transparent pixels aren't drawn, since they
// would hide what is behind them. Pixels with an opacity below `_Density` aren't drawn, either. A negative number means
// the opposite: -0.9 leaves out pixels with an opacity above 0.9.
const char* const TINTED_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform sampler2D _AlphaTex;
uniform vec4 _TintShadow;
uniform vec4 _TintHighlight;
uniform float _Cutoff;
uniform float _Density;
in vec2 At;
in vec4 Shade;
void main() {
    Result = texture(_MainTex, At) * vec4(Shade.rgb, 1);
#ifdef USE_ALPHA_TEXTURES
    Result = Faded(Result, texture(_AlphaTex, At).r);
#endif
    if ((Result.a - abs(_Density)) * _Density < 0.0) discard;
    Result = Faded(Result, Shade.a);
    if (Result.a <= _Cutoff) discard;
    float bright = dot(Result.rgb, vec3(0.3, 0.59, 0.11));
    Result.rgb *= 2.0 * mix(_TintShadow.rgb, _TintHighlight.rgb, smoothstep(0.1, 0.7, bright));
}
)";

const char* const BACKGROUND_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform sampler2D _AlphaTex;
in vec2 At;
in vec4 Shade;
void main() {
    Result = Faded(texture(_MainTex, At) * vec4(Shade.rgb, 1), Shade.a);
#ifdef USE_ALPHA_TEXTURES
    Result = Faded(Result, texture(_AlphaTex, At).r);
#endif
    Result.rgb += (Grain() - 0.5) / 255.0;
}
)";

// Draws glyphs. With "_UVOffsets", each pixel is the mean of four places in the texture. This is for glyphs that are
// larger in the texture than on the screen.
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

// Draws pictures and glyphs of one mesh, so that texts and pictures need only one draw call. Glyphs have 2 added to the
// x of their texture coordinates (see `GlyphTextures::InterfaceUv`). Grey pictures have 2 added to the y.
const char* const INTERFACE_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform sampler2D _FontTex;
uniform vec4 _Color;
in vec2 At;
in vec4 Shade;
void main() {
    bool isPicture = At.x < 1.5, isGrey = At.y > 1.5;
    vec4 picture = texture(_MainTex, At - vec2(0, isGrey ? 2 : 0));
    if (isGrey) picture.rgb = vec3(dot(picture.rgb, vec3(0.3, 0.59, 0.11)));
    float coverage = texture(_FontTex, At - vec2(2, 0)).a;
    Result = Faded((isPicture ? picture : vec4(1)) * vec4(Shade.rgb, 1), Shade.a * _Color.a * (isPicture ? 1.0 : coverage));
    Result.rgb += (Grain() - 0.5) / 255.0;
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
    place = Bones[int(Bone)];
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
    gl_Position = ViewProjection * vec4(Position.xy, 0, 1);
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
    static const std::vector<ShaderSource::Switch> SPRITE_SWITCHES = {
        {"USE_ALPHA_TEXTURES", "_AlphaTex"}, {"MULTIPLIED"}};
    static const std::vector<ShaderSource::Switch> LIGHT_SWITCHES = {
        {"USE_ALPHA_TEXTURES", "_AlphaTex"}, {"ADDED"}, {"COMPARED"}};
    static const std::vector<ShaderSource::Default> SHIP_DEFAULTS = {{"_Color", Vector4(1)}, {"_Health", Vector4(1)},
        {"_MainTint", {1, 1, 1, 0.5f}}, {"_ShieldParam", {0, 1, 0, 0}}, {"_ShieldParam2", {0, 1, 0, 0}}};
    static const std::vector<ShaderSource> sources = {
        {.Name = "TexturedColorSprite",
            .Vertex = SPRITE_VERTEX,
            .Fragment = SPRITE_FRAGMENT,
            .State = BLENDED,
            .Switches = SPRITE_SWITCHES},
        {.Name = "TexturedColorSpriteTint",
            .Vertex = SPRITE_VERTEX,
            .Fragment = TINTED_FRAGMENT,
            .State = LAYERED,
            .Switches = SPRITE_SWITCHES,
            .Defaults = {{"_TintShadow", Vector4(0.5f)}, {"_TintHighlight", Vector4(0.5f)},
                {"_Cutoff", Vector4(0.03f)}},
            .Tags = {{"DualTint", "yes"}}},
        {.Name = "Background",
            .Vertex = SPRITE_VERTEX,
            .Fragment = BACKGROUND_FRAGMENT,
            .State = BLENDED,
            .Switches = SPRITE_SWITCHES},
        {.Name = "Font",
            .Vertex = SPRITE_VERTEX,
            .Fragment = FONT_FRAGMENT,
            .State = BLENDED,
            .Switches = {{"SOFTENED", "_UVOffsets", true}}},
        {.Name = "Interface",
            .Vertex = SPRITE_VERTEX,
            .Fragment = INTERFACE_FRAGMENT,
            .State = BLENDED,
            .Switches = {{"MULTIPLIED"}},
            .Defaults = {{"_Color", Vector4(1)}}},

        // clang-format off
        {.Name = "Particle", .Vertex = SPRITE_VERTEX, .Fragment = GLOW_FRAGMENT, .State = LIGHT, .Switches = LIGHT_SWITCHES},
        {.Name = "Fx", .Vertex = SPRITE_VERTEX, .Fragment = GLOW_FRAGMENT, .State = LIGHT, .Switches = LIGHT_SWITCHES},
        {.Name = "FxTrail", .Vertex = TRAIL_VERTEX, .Fragment = GLOW_FRAGMENT, .State = LIGHT, .Switches = LIGHT_SWITCHES},
        {.Name = "ModuleShield", .Vertex = SHIELD_VERTEX, .Fragment = SHIELD_FRAGMENT, .State = LIGHT, .Switches = {{"HAS_BUILDINGS", "_DynShieldTex", true}}},
        // clang-format on

        {.Name = "TexturedMesh",
            .Vertex = MODEL_VERTEX,
            .Fragment = MODEL_FRAGMENT,
            .State = SOLID,
            .Switches = {{"SKINNED"}},
            .Defaults = {{"_Color", Vector4(1)}}},
        {.Name = "ShipPBR",
            .Vertex = SHIP_VERTEX,
            .Fragment = SHIP_FRAGMENT,
            .State = SOLID,
            .Switches = {{"SKINNED"}, {"DUAL_SHIELD_COLOR"}},
            .Defaults = SHIP_DEFAULTS},
        {.Name = "Custom/ShaderShipBRDF",
            .Vertex = SHIP_VERTEX,
            .Fragment = SHIP_FRAGMENT,
            .State = SOLID,
            .Switches = {{"SKINNED"}, {"DUAL_SHIELD_COLOR"}},
            .Defaults = SHIP_DEFAULTS},
        {.Name = "Custom/ShaderShipHighlight",
            .Vertex = SHIP_VERTEX,
            .Fragment = SHIP_FRAGMENT,
            .State = SOLID,
            .Switches = {{"SKINNED"}, {"DUAL_SHIELD_COLOR"}},
            .Defaults = SHIP_DEFAULTS},
        {.Name = "ShipSprite",
            .Vertex = SPRITE_VERTEX,
            .Fragment = SHIP_SPRITE_FRAGMENT,
            .State = BLENDED,
            .Switches = {{"MULTIPLIED"}}},
        {.Name = "ShipPhase",
            .Vertex = SHIP_VERTEX,
            .Fragment = PHASE_FRAGMENT,
            .State = CLEAR_SHAPE,
            .Switches = {{"SKINNED"}},
            .Defaults = {{"_RimColor", Vector4(1)}, {"_Alpha", Vector4(1)}}},

        {.Name = "Planet",
            .Vertex = GLOBE_VERTEX,
            .Fragment = PLANET_FRAGMENT,
            .State = SOLID,
            .Switches = {{"HAS_LIGHTS", "_GlowTex", true}},
            .Defaults = {{"_Color", Vector4(1)}, {"_RimColor", {0.45f, 0.7f, 1, 0.8f}}, {"_Brightness", Vector4(1)}}},
        {.Name = "Atmosphere",
            .Vertex = GLOBE_VERTEX,
            .Fragment = ATMOSPHERE_FRAGMENT,
            .State = LIGHT_BEHIND,
            .Defaults = {{"_Color", {0.45f, 0.7f, 1, 1}}, {"_Brightness", Vector4(1)}}},
        {.Name = "Star",
            .Vertex = GLOBE_VERTEX,
            .Fragment = STAR_FRAGMENT,
            .State = SOLID,
            .Defaults = {{"_Color", {1, 0.62f, 0.2f, 1}}}},
        {.Name = "StarFlare",
            .Vertex = GLOBE_VERTEX,
            .Fragment = FLARE_FRAGMENT,
            .State = LIGHT_BEHIND,
            .Defaults = {{"_Color", {1, 0.62f, 0.2f, 1}}}},

        {.Name = "ShapeLine",
            .Vertex = SHAPE_VERTEX,
            .Fragment = SHAPE_FRAGMENT,
            .State = BLENDED,
            .Switches = {{"USE_ALPHA_TEXTURES", "_AlphaTex"}, {"ADDED"}, {"ROUND"}},
            .Defaults = {{"_Color", Vector4(1)}}},

        {.Name = "Copy", .Vertex = COPY_VERTEX, .Fragment = COPY_FRAGMENT},
        {.Name = "Postprocessing", .Vertex = COPY_VERTEX, .Fragment = WAVES_FRAGMENT},
        {.Name = "VertexColor", .Vertex = SPRITE_VERTEX, .Fragment = PLAIN_FRAGMENT, .State = BLENDED},
    };
    return sources;
}

}  // namespace qd
