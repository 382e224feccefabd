// Shaders of planets and stars: the globe, the atmosphere and the light around a star.
#include "Platform/Graphics/ShaderTexts.h"

namespace qd {

const char* const GLOBE_VERTEX = R"(
uniform vec4 _MainTex_ST;
uniform vec4 Eye;                       // the camera's place; if the last number is 0, the direction to it
out vec2 At;
out vec2 Whole;
out vec3 Facing;
out vec3 ToEye;
void main() {
    At = Uv * _MainTex_ST.xy + _MainTex_ST.zw;
    Whole = Uv;
    Facing = mat3(World) * Normal;
    vec4 place = World * vec4(Position, 1);
    ToEye = Eye.xyz - place.xyz * Eye.w;
    gl_Position = ViewProjection * place;
}
)";

#define GLOBE_INPUT \
    "uniform sampler2D _MainTex; uniform vec4 _Color; in vec2 At; in vec2 Whole; in vec3 Facing; in vec3 ToEye;"

// The picture's alpha channel says how much light the ground reflects: seas reflect it, land doesn't.
const char* const PLANET_FRAGMENT = GLOBE_INPUT R"(
uniform sampler2D _GlowTex;             // the lights of the night side
uniform vec4 _RimColor;                 // the air's colour; its opacity says how thick the air is
uniform vec4 _LightDir;                 // direction to the planet's star; 0: the scene's light is used
uniform vec4 _Brightness;               // factors for the planet's colours and opacity
uniform vec4 LightDirection;
uniform vec4 LightColor;
#ifdef HAS_LIGHTS
// Cities are points of light from nearby; from afar they are one glow.
float Lamps(vec2 at) {
    vec2 place = at * vec2(1500.0, 750.0), cell = floor(place), wide = fwidth(place);
    float chance = fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453);
    vec2 lamp = vec2(0.5) + (fract(vec2(chance * 37.0, chance * 91.0)) - 0.5) * 0.6;
    float point = smoothstep(0.42, 0.08, distance(fract(place), lamp)) * step(0.35, chance) * (0.5 + chance) * 3.2;
    return mix(point, 1.0, smoothstep(0.45, 1.1, max(wide.x, wide.y)));
}
#endif
void main() {
    vec3 n = normalize(Facing), eye = normalize(ToEye);
    vec3 toLight = dot(_LightDir, _LightDir) > 0.001 ? normalize(vec3(_LightDir.xy, _LightDir.z - 0.35)) : -LightDirection.xyz;
    vec4 ground = texture(_MainTex, At);
    ground.rgb = max(ground.rgb * 1.8 - texture(_MainTex, At, 2.0).rgb * 0.8, 0.0) * _Color.rgb;      // sharpens the coasts
    float facing = clamp(dot(n, eye), 0.0, 1.0), sun = dot(n, toLight), day = smoothstep(-0.12, 0.55, sun);
    vec3 color = ground.rgb * ground.rgb * (day * 1.5 + 0.012);
    vec3 middle = normalize(toLight + eye);
    color += ground.a * pow(max(dot(n, middle), 0.0), 60.0) * vec3(1.0, 0.9, 0.75) * day * 0.7 * _Brightness.rgb;
#ifdef HAS_LIGHTS
    color += texture(_GlowTex, At).rgb * Lamps(At) * smoothstep(0.1, -0.15, sun) * 1.4;
#endif
    vec3 air = _RimColor.rgb * _RimColor.rgb;
    float haze = pow(1.0 - facing, 2.6) * _RimColor.a;
    color = mix(color, air * (day * 1.3 + 0.02), clamp(haze, 0.0, 0.85));
    color += air * pow(1.0 - facing, 6.0) * _RimColor.a * smoothstep(-0.3, 0.5, sun);
    float dusk = (sun + 0.02) * 9.0;
    color += vec3(0.9, 0.25, 0.05) * exp(-dusk * dusk) * haze * 0.2;
    color *= LightColor.rgb * _Brightness.rgb;
    Result = vec4(sqrt(color / (1.0 + max(max(color.r, color.g), color.b) * 0.25)), 1);
}
)";

// A ring around the globe. Its texture coordinate v is 0 at the ground and 1 in space.
const char* const ATMOSPHERE_FRAGMENT = GLOBE_INPUT R"(
uniform vec4 _LightDir;
uniform vec4 _Brightness;
uniform vec4 LightDirection;
void main() {
    vec3 toLight = dot(_LightDir, _LightDir) > 0.001 ? normalize(_LightDir.xyz) : -LightDirection.xyz;
    float height = clamp(Whole.y, 0.0, 1.0), thick = exp(-height * 4.5) * (1.0 - height);
    float lit = smoothstep(-0.35, 0.7, dot(normalize(Facing), toLight));
    vec4 picture = texture(_MainTex, At);
    Result = vec4(picture.rgb * _Color.rgb + thick * thick * 0.25, picture.a * _Color.a * thick * lit * _Brightness.a);
}
)";

const char* const STAR_FRAGMENT = GLOBE_INPUT R"(
uniform vec4 _ScrollSpeed;              // how far the star's surface has moved
float Value(vec3 p) {
    vec3 cell = floor(p), part = fract(p);
    part = part * part * (3.0 - 2.0 * part);
    vec4 low = vec4(0, 1, 57, 58) + dot(cell, vec3(1, 57, 113)), high = low + 113.0;
    low = fract(sin(low) * 43758.5453), high = fract(sin(high) * 43758.5453);
    vec4 mixed = mix(low, high, part.z);
    return mix(mix(mixed.x, mixed.y, part.x), mix(mixed.z, mixed.w, part.x), part.y);
}
void main() {
    vec3 n = normalize(Facing);
    float facing = clamp(dot(n, normalize(ToEye)), 0.0, 1.0);
    vec2 moved = _ScrollSpeed.xy;
    vec3 place = vec3(sin(Whole.x * 6.2831853), cos(Whole.x * 6.2831853), (Whole.y - 0.5) * 3.0);
    float slow = Value(place * 4.0 + vec3(moved, 0) * 6.0), fast = Value(place * 11.0 - vec3(moved.yx, slow) * 9.0 + slow * 2.0);
    float grain = abs(Value(place * 26.0 + fast * 2.0) * 2.0 - 1.0);
    float heat = 0.35 + 0.45 * slow + 0.35 * fast * fast + 0.18 * (1.0 - grain);
    vec3 picture = texture(_MainTex, At + moved * 0.1).rgb * _Color.rgb;
    vec3 color = picture * heat * (0.45 + 0.75 * facing);                                  // the star is darker at its edge
    color += (1.0 - picture) * pow(heat, 5.0) * 0.7 * facing;
    color += picture * pow(1.0 - facing, 3.0) * 0.9;
    Result = vec4(clamp(color, 0.0, 1.0), 1);
}
)";

// The light around a star, on a flat ring or square. It is brightest in the middle of the picture.
const char* const FLARE_FRAGMENT = GLOBE_INPUT R"(
uniform float _SpeedModifier;
void main() {
    vec2 way = Whole * 2.0 - 1.0;
    float far = length(way), angle = atan(way.y, way.x);
    float rays = 0.5 + 0.25 * sin(angle * 7.0 + _SpeedModifier * 2.0) + 0.25 * sin(angle * 13.0 - _SpeedModifier * 3.0);
    float glow = pow(clamp(1.0 - far, 0.0, 1.0), 2.4) * (0.75 + 0.5 * rays * far);
    vec4 picture = texture(_MainTex, At) * _Color;
    Result = vec4(picture.rgb + (1.0 - picture.rgb) * pow(glow, 3.0), picture.a * clamp(glow, 0.0, 1.0));
}
)";

}  // namespace qd
