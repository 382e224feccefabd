#pragma once
#include "Content/Tool/Ships/Mesh.h"
#include "Platform/Base/Json.h"

// The texture that all ships of a faction share: strips that repeat along their length, and a few single pictures.
namespace qd::ships {

struct Strip {
    const char* Name;
    int Left, Top, Width, Height;
};
// Finds a strip by its name. "hull" and "fine" are groups of strips, of which it returns the one nearest to a width in
// texels.
const Strip& FindStrip(const std::string& name, float texels);

struct Sheet {
    static constexpr int SIZE = 1024;
    std::vector<uint8_t> Color;   // red, green, blue, glow
    std::vector<uint8_t> Detail;  // normal x, normal y, roughness, metal
};
Sheet PaintSheet(const Json& faction);

// The surroundings that ships mirror, and the soft light that comes from them.
struct Surroundings {
    static constexpr int SIDE = 64;
    std::vector<uint8_t> Color;   // six pictures side by side: +x, -x, +y, -y, +z, -z; square roots of the light
    std::array<Vector4, 7> Soft;  // soft light, in the form in which the effect system passes it to lit ships
};
extern const Vector3 TO_LIGHT;  // the direction to the light: x right, y down the picture, z away from the eye
Surroundings PaintSurroundings();

}  // namespace qd::ships
