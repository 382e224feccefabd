#pragma once
#include "Content/Tool/Ships/Mesh.h"
#include "Platform/Base/Json.h"

// The texture that all ships of a faction share. It consists of strips that repeat along their length, and of a few
// single pictures.
namespace qd::ships {

struct Strip {
    const char* Name;
    int Left, Top, Width, Height;
};
// "hull" and "fine" are groups of strips. For a group, returns the strip whose height is closest to `texels`.
const Strip& FindStrip(const std::string& name, float texels);

struct Sheet {
    static constexpr int SIZE = 1024;
    std::vector<uint8_t> Color;   // four bytes a pixel: red, green, blue, glow
    std::vector<uint8_t> Detail;  // four bytes a pixel: normal x, normal y, roughness, metal
};
Sheet PaintSheet(const Json& faction);

// The surroundings that ships reflect, and the soft light that comes from them.
struct Surroundings {
    static constexpr int SIDE = 64;
    // six pictures side by side: +x, -x, +y, -y, +z, -z; the values are square roots of the light
    std::vector<uint8_t> Color;
    std::array<Vector4, 7> Soft;  // soft light from all directions, as the ships' shader expects it
};
// the direction to the light: x leads right, y down the picture, z away from the viewer
extern const Vector3 TO_LIGHT;
Surroundings PaintSurroundings();

}  // namespace qd::ships
