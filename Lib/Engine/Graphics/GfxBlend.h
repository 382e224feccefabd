// The blending and the depth test of materials.
#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include <string>

namespace qd {

class Material;

enum class DepthCompare { Never = 1, Less, Equal, LessOrEqual, Greater, NotEqual, GreaterOrEqual, Always };

AlphaBlend AlphaBlendFromName(std::string_view name);  // by parts of a viewport's name: "…add…", "…max…"
// The key of a batch. Materials that blend by `Max` get a batch of their own.
std::string BatchKeyOf(std::string_view atlas, AlphaBlend blend);
void SetMaterialAlphaBlendMode(Material& material, AlphaBlend mode);
void SetMaterialZTest(Material& material, DepthCompare compare);

}  // namespace qd
