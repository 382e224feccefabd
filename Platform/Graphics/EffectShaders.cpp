// Shaders of light effects: glowing sprites, trails, shields and waves of hot air.
#include "Platform/Graphics/ShaderTexts.h"

namespace qd {

// Draws sprites. If they add light, their brightest parts become white, as in the centre of a glow.
const char* const GLOW_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform sampler2D _AlphaTex;
in vec2 At;
in vec4 Shade;
void main() {
    vec4 picture = texture(_MainTex, At);
#ifdef USE_ALPHA_TEXTURES
    picture.a *= texture(_AlphaTex, At).r;
#endif
    Result = picture * Shade;
#ifdef ADDED
    float heat = Result.a * max(max(picture.r, picture.g), picture.b);
    heat *= heat;
    Result.rgb += (1.0 - Result.rgb) * heat * heat * 0.9;
#endif
#ifdef COMPARED
    Result = vec4(Result.rgb * Result.a, 0);
#endif
}
)";

// Hot air and shock waves distort the picture behind them. The mask says how thick the hot air is at each point. Where
// the thickness changes, the picture is shifted, by a different distance for each colour.
const char* const WAVES_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform sampler2D _MaskTex;
in vec2 At;
float Thickness(vec2 at) { vec4 mask = texture(_MaskTex, at); return max(max(mask.r, mask.g), mask.b); }
void main() {
    vec2 near = 1.5 / vec2(textureSize(_MaskTex, 0));
    vec2 slope = vec2(Thickness(At + vec2(near.x, 0.0)) - Thickness(At - vec2(near.x, 0.0)), Thickness(At + vec2(0.0, near.y)) - Thickness(At - vec2(0.0, near.y)));
    vec2 shift = slope * 0.06;
    Result = texture(_MainTex, At - shift);
    if (dot(shift, shift) > 1e-8) Result.rb = vec2(texture(_MainTex, At - shift * 0.85).r, texture(_MainTex, At - shift * 1.15).b);
}
)";

// Each vertex of a trail has these values:
// - Uv: the time at which this part of the trail was made, and the part's brightness
// - Tangent.x: the v coordinate in the texture
// - Tangent.y and Tangent.z: the u coordinate when the part is new, and when it vanishes
// - Tangent.w: the seconds until the part has vanished
const char* const TRAIL_VERTEX = R"(
uniform float _CurrentTime;
out vec2 At;
out vec4 Shade;
void main() {
    float age = clamp((_CurrentTime - Uv.x) / max(Tangent.w, 0.001), 0.0, 1.0);
    At = vec2(mix(Tangent.y, Tangent.z, age), Tangent.x);
    Shade = vec4(1, 1, 1, Uv.y * (1.0 - age) * (1.0 - age));
    gl_Position = ViewProjection * (World * vec4(Position, 1));
}
)";

// Each vertex of a shield has these values:
// - Tangent: the first colour, and the shield's thickness
// - Normal: the second colour
// - Uv and Uv1: the places in the pattern for the first and the second colour
const char* const SHIELD_VERTEX = R"(
uniform float Room;                     // how many times larger the viewport is than the picture
out vec4 At;
out vec4 First;
out vec3 Next;
out vec2 Seen;
void main() {
    At = vec4(Uv, Uv1);
    First = Tangent;
    Next = Normal;
    gl_Position = ViewProjection * (World * vec4(Position, 1));
    Seen = gl_Position.xy / gl_Position.w * Room * 0.5 + 0.5;
}
)";

const char* const SHIELD_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform sampler2D _DynShieldTex;        // the picture of what the shield covers
uniform vec4 _ShieldLerp;               // last number: the mix of the first and the second colour, 0 to 1
uniform float _ScrollOffset;
in vec4 At;
in vec4 First;
in vec3 Next;
in vec2 Seen;

float Cells(vec2 at) {                  // lines between hexagons: 1 on them
    at *= vec2(14.0, 8.0);
    vec2 side = vec2(1.0, 1.7320508), a = mod(at, side) - side * 0.5, b = mod(at - side * 0.5, side) - side * 0.5;
    vec2 near = abs(dot(a, a) < dot(b, b) ? a : b);
    return smoothstep(0.40, 0.49, max(dot(near, side * 0.5), near.x));
}
vec4 Pattern(vec2 at) {
    vec4 picture = texture(_MainTex, at + vec2(0.0, _ScrollOffset));
    float wave = 0.5 + 0.5 * cos(6.2831853 * (at.y * 2.0 - _ScrollOffset));
    return vec4(picture.rgb, picture.a * (0.22 + 0.5 * Cells(at) * (0.35 + wave) + 0.25 * wave * wave));
}

void main() {
    float next = _ShieldLerp.w;
    vec4 pattern = mix(Pattern(At.xy), Pattern(At.zw), next);
    float rim = First.a * First.a;
    Result = vec4(pattern.rgb * mix(First.rgb, Next, next), clamp(pattern.a * First.a + rim * 0.45, 0.0, 1.0));
    Result.rgb += (1.0 - Result.rgb) * rim * rim * 0.5;
#ifdef HAS_BUILDINGS
    vec4 covered = texture(_DynShieldTex, Seen);
    Result.rgb += covered.rgb * 0.35;
    Result.a *= 0.75 + 0.6 * covered.a;
#endif
}
)";

}  // namespace qd
