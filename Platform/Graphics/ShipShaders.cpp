// Shaders of ships, and of effects that replace a ship's normal look for a while.
#include "Platform/Graphics/ShaderTexts.h"

namespace qd {

// Passes the place on the ship on before bones or World move it, so patterns and damage stay fixed
// to the hull and turrets. Multiplying the light by the matrix from the left applies the
// transposed matrix, which undoes a rotation. The angle then picks two neighbouring shares of Sun:
// light from port gives step 2, so the shares are 2 and 3, the low and high four bits of the
// second byte. At step 7.5, shares 7 and 0 are mixed half and half, which closes the circle. The
// remainder by 8 also keeps the index in range if rounding makes step exactly 8.
const char* const SHIP_VERTEX = R"(
// Sun: 8 shares of 4 bits, the light that reaches this corner when it stands at the bow, 45 degrees to port and so on.
// A tangent of half the length marks paint in the owner's colour.
uniform vec4 LightDirection;
#ifdef SKINNED
uniform mat4 Bones[30];                 // matrices of the hull and its turrets
#endif
out vec2 At;
out vec4 Inside;                        // place on the ship; share of the owner's colour
out vec4 Shade;
out vec3 Facing;
out vec4 Along;
out float Sunlit;
void main() {
    At = Uv;
    Shade = Tint;
    mat4 place = World;
#ifdef SKINNED
    place = Bones[int(Bone)];
#endif
    mat3 turn = mat3(place);
    Facing = turn * Normal;
    Along = vec4(turn * Tangent.xyz, sign(Tangent.w));
    Inside = vec4(Position, abs(Tangent.w) < 0.75 && Tangent.w != 0.0 ? 1.0 : 0.0);
    vec3 light = -LightDirection.xyz * turn;                            // the light's direction in the ship's space: bow at -y, port at -x
    float step = fract(atan(-light.x, -light.y) / 6.2831853) * 8.0;
    int first = int(step) % 8, second = (first + 1) % 8;
    ivec4 shares = ivec4(Sun * 255.0 + 0.5);
    float a = float((shares[first / 2] >> (first % 2 * 4)) & 15), b = float((shares[second / 2] >> (second % 2 * 4)) & 15);
    Sunlit = mix(a, b, fract(step)) / 15.0;
    gl_Position = ViewProjection * (place * vec4(Position, 1));
}
)";

// Works in linear light: paint is squared at the start, and the square root at the end converts
// back after the tone curve has pressed the sum below 1. Damage mixes the health of the nearest
// zones with the worst value. If the bow has 0.5 and the rest 1, hurt is 0.5 at the bow (y = -3)
// and still 0.2 at the stern. Burnt places lose paint, shine and glow, also in the alpha channel
// for bloom, while cracks add their own. Shield and highlight come after _Darkenning, so it
// doesn't dim them. A black shield tint adds nothing.
const char* const SHIP_FRAGMENT = R"(
uniform sampler2D _MainTex;             // colour; the alpha channel is glow
uniform sampler2D _BumpMap;             // normal x, normal y, roughness, metal
uniform samplerCube _Cube;              // the surroundings that the hull mirrors
uniform vec4 _Color;
uniform vec4 LightDirection;            // the direction in which the light shines
uniform vec4 LightColor;
uniform float _EmissionDynamicAmount, _Glow;                            // glow while weapons warm up; both are 0 without an effect
uniform vec4 _Health;                   // health of the bow, the middle, the stern and the whole ship
uniform vec4 _MainTint;
uniform vec4 _TeamColor;                // the owner's colour; the last number is its strength
uniform float _Darkenning;              // how dark a wreck is
uniform sampler2D _DynShieldTex;        // the shield's pattern
uniform vec4 _ShieldTint, _ShieldTint2; // black while the shield is down
uniform vec4 _ShieldParam, _ShieldParam2;                               // the pattern's movement, scale and offset along the ship
uniform vec4 _ShieldLerp;               // last number: the mix of the first and the second colour, 0 to 1
uniform vec4 _ShieldHit;                // where the shield was last hit, in the ship's space; the last number fades from 1 to 0
uniform sampler2D _HighlightTex;
uniform float _HighlightFade;
uniform vec4 _CombatSHAr, _CombatSHAg, _CombatSHAb, _CombatSHBr, _CombatSHBg, _CombatSHBb, _CombatSHC;
in vec2 At;
in vec4 Inside;
in vec4 Shade;                          // paint; the alpha channel is the share of the sky's light
in vec3 Facing;
in vec4 Along;
in float Sunlit;                        // the share of the light that reaches this point

const vec3 TO_EYE = vec3(0, 0, -1);     // the cameras of ships are orthographic
const float CUBE_LEVELS = 5.0;

vec3 Surroundings(vec3 n) {             // soft light from all sides: environment, explosions, shots
    vec4 a = vec4(n, 1), b = vec4(n.x * n.y, n.y * n.z, 3.0 * n.z * n.z - 1.0, n.z * n.x);
    return max(vec3(dot(_CombatSHAr, a) + dot(_CombatSHBr, b), dot(_CombatSHAg, a) + dot(_CombatSHBg, b),
                    dot(_CombatSHAb, a) + dot(_CombatSHBb, b)) + _CombatSHC.rgb * (n.x * n.x - n.y * n.y), 0.0);
}

float Noise(vec2 p) {
    vec2 cell = floor(p), part = fract(p);
    part = part * part * (3.0 - 2.0 * part);
    vec4 corner = fract(sin(vec4(0, 1, 57, 58) + dot(cell, vec2(1, 57))) * 43758.5453);
    return mix(mix(corner.x, corner.y, part.x), mix(corner.z, corner.w, part.x), part.y);
}
// How burnt it is here, and how much glows in the cracks.
vec2 Damage() {
    float along = clamp(Inside.y / 3.0, -1.0, 1.0);                     // place between bow and stern
    vec3 zone = vec3(max(-along, 0.0), 1.0 - abs(along), max(along, 0.0));
    float worst = min(min(_Health.r, _Health.g), min(_Health.b, _Health.a)), hurt = 1.0 - mix(dot(zone, _Health.rgb), worst, 0.4);
    if (hurt < 0.03) return vec2(0);
    vec2 place = Inside.xy + Inside.z * 0.7;
    float spread = 0.55 * Noise(place * 1.3) + 0.3 * Noise(place * 3.7) + 0.15 * Noise(place * 9.0);
    float burnt = smoothstep(0.0, 0.22, hurt * 0.95 - spread + 0.05);
    float crack = 1.0 - abs(2.0 * (0.7 * Noise(place * 4.1 + 7.0) + 0.3 * Noise(place * 11.0)) - 1.0);
    return vec2(burnt, smoothstep(0.93, 0.99, crack) * smoothstep(0.5, 1.0, burnt) * smoothstep(0.4, 0.65, Noise(place * 1.1 + 3.0)));
}

vec3 Shield(vec4 tint, vec4 param) {
    vec4 pattern = texture(_DynShieldTex, fract(vec2(Inside.y * 0.1 * param.y + param.z, Inside.x * 0.1 + param.x)));
    return tint.rgb * tint.a * pattern.rgb * pattern.a;
}

float Cells(vec2 p) {                   // the lines between hexagons
    const vec2 STEP = vec2(1, 1.7320508);
    vec2 a = mod(p, STEP) - STEP * 0.5, b = mod(p - STEP * 0.5, STEP) - STEP * 0.5, q = abs(dot(a, a) < dot(b, b) ? a : b);
    return smoothstep(0.36, 0.5, max(dot(q, STEP * 0.5), q.x));
}

void main() {
    vec4 base = texture(_MainTex, At), detail = texture(_BumpMap, At);
    vec2 damage = Damage();
    vec2 bump = detail.xy * 2.0 - 1.0;
    vec3 up = normalize(Facing), along = normalize(Along.xyz - up * dot(up, Along.xyz)), across = cross(up, along) * Along.w;
    vec3 n = normalize(along * bump.x + across * bump.y + up * sqrt(max(1.0 - dot(bump, bump), 0.05)));
    float rough = clamp(detail.z, 0.08, 1.0), metal = detail.w;

    vec3 coat = mix(Shade.rgb, _TeamColor.rgb * (0.4 + 0.6 * max(max(Shade.r, Shade.g), Shade.b)), Inside.w * _TeamColor.a);
    vec3 paint = base.rgb * coat * _Color.rgb * _MainTint.rgb * (1.0 - 0.72 * damage.x);
    rough = mix(rough, 0.95, damage.x * 0.7);
    base.a *= 1.0 - damage.x;
    paint *= paint;                                                     // converts screen colours to linear light
    vec3 diffuse = paint * (1.0 - metal * 0.8), shine = mix(vec3(0.045), paint, metal);

    float open = Shade.a, shadow = smoothstep(0.15, 0.85, Sunlit) * smoothstep(0.0, 0.4, open);
    vec3 toLight = -LightDirection.xyz, middle = normalize(toLight + TO_EYE);
    float lit = max(dot(n, toLight), 0.0) * shadow, facing = clamp(dot(n, TO_EYE), 0.0, 1.0);
    float nh = max(dot(n, middle), 0.0), lh = max(dot(toLight, middle), 0.1), a = rough * rough, a2 = a * a;
    float spread = nh * nh * (a2 - 1.0) + 1.0;
    float gleam = min(a2 / (4.0 * spread * spread * lh * lh * (rough + 0.5)), 12.0);
    vec3 color = (diffuse + shine * gleam) * LightColor.rgb * lit;

    color += diffuse * Surroundings(n) * open * open;
    vec3 mirrored = textureLod(_Cube, reflect(-TO_EYE, n), rough * CUBE_LEVELS).rgb;
    float edge = pow(1.0 - facing, 4.0);
    color += mirrored * mirrored * 2.2 * (shine + (1.0 - rough) * edge * 0.3) * smoothstep(0.1, 0.8, open);
    color += vec3(0.22, 0.42, 0.8) * edge * open * 0.55 * max(0.35 + n.y, 0.0);    // a blue light from below

    vec3 glow = base.rgb * base.rgb * base.a * Shade.rgb * (2.4 + 5.0 * (_EmissionDynamicAmount + _Glow));
    color = color * (1.0 - base.a * 0.7) + glow + vec3(3.2, 0.85, 0.12) * damage.y;
    color *= 1.0 - clamp(_Darkenning, 0.0, 1.0);
    vec3 shield = Shield(_ShieldTint, _ShieldParam);
#ifdef DUAL_SHIELD_COLOR
    shield = mix(shield, Shield(_ShieldTint2, _ShieldParam2), _ShieldLerp.w);
#endif
    float rim = 1.0 - facing, outline = 1.0 - clamp(dot(up, TO_EYE), 0.0, 1.0);
    vec2 fromHit = Inside.xy - _ShieldHit.xy;
    float blow = _ShieldHit.w * exp(-0.4 * dot(fromHit, fromHit));
    color += shield * (0.04 + 0.9 * outline * outline + Cells(Inside.xy * 1.8) * (0.12 + 4.0 * blow) + 1.6 * blow);
    color += texture(_HighlightTex, fract(Inside.xy * 0.1)).rgb * _HighlightFade * (0.2 + rim);
    color *= 0.62;
    color = color * (2.51 * color + 0.03) / (color * (2.43 * color + 0.59) + 0.14);
    Result = vec4(sqrt(clamp(color, 0.0, 1.0)), 1);
#ifdef GLOW_IN_ALPHA                    // a later step adds bloom by the alpha channel
    Result.a = clamp(base.a * max(max(Shade.r, Shade.g), Shade.b), 0.0, 1.0);
#endif
}
)";

// Draws a ship from a flat picture, without light or normals, and reads just two outputs of the
// vertex shader, At and Shade. The bias of -0.8 picks a sharper mip level than usual. The factor
// 1.12 brightens the colour but leaves the texture's opacity alone. Shade.a goes through Faded
// instead of a plain product, because with "MULTIPLIED" the colours must shrink together with the
// opacity.
const char* const SHIP_SPRITE_FRAGMENT = R"(
uniform sampler2D _MainTex;
in vec2 At;
in vec4 Shade;
void main() {
    Result = Faded(texture(_MainTex, At, -0.8) * vec4(Shade.rgb * 1.12, 1), Shade.a);
}
)";

// Needs the outputs of SHIP_VERTEX. The camera looks along z, so edge grows from 0 where the
// surface faces it to 1 at the outline. There the rim colour covers 95 percent of the body, and 45
// percent in the middle. Bands run along the ship: with a number of 1 they repeat every 4 units,
// and the minimum of 0.5 limits this to 8. Raising the movement shifts them towards the stern.
// With _Alpha at 0.5 and no band, opacity runs from 0.275 in the middle to 0.775 at the outline.
// Bands are added on top, so they stay visible even if _Alpha is 0.
const char* const PHASE_FRAGMENT = R"(
uniform sampler2D _MainTex;
uniform sampler2D _BumpMap;
uniform vec4 _RimColor, _RimColor2;
uniform vec4 _RimLerp;                  // last number: the mix of the first and the second colour, 0 to 1
uniform vec4 _PrimeShiftParam;          // the bands' movement, number, offset and strength
uniform float _Alpha;
in vec2 At;
in vec4 Shade;
in vec3 Facing;
in vec4 Along;
in vec4 Inside;
void main() {
    vec2 bump = texture(_BumpMap, At).xy * 2.0 - 1.0;
    vec3 up = normalize(Facing), along = normalize(Along.xyz - up * dot(up, Along.xyz)), across = cross(up, along) * Along.w;
    vec3 n = normalize(along * bump.x + across * bump.y + up * sqrt(max(1.0 - dot(bump, bump), 0.05)));
    float edge = 1.0 - abs(n.z), rim = edge * edge;
    vec3 color = mix(_RimColor.rgb, _RimColor2.rgb, _RimLerp.w);
    float band = fract(Inside.y * 0.25 * max(_PrimeShiftParam.y, 0.5) + _PrimeShiftParam.z - _PrimeShiftParam.x);
    float shift = _PrimeShiftParam.w * smoothstep(0.0, 0.9, band) * smoothstep(1.0, 0.9, band);
    vec4 base = texture(_MainTex, At);
    vec3 body = base.rgb * Shade.rgb * (0.35 + 0.3 * Shade.a) + base.rgb * base.a;
    Result = vec4(mix(body, color, 0.45 + 0.5 * rim) + color * (rim + shift * 0.8), clamp(_Alpha * (0.55 + rim) + shift, 0.0, 1.0));
}
)";

}  // namespace qd
