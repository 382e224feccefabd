// How what is drawn mixes with what is there, and what hides it.
#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include <string_view>

namespace qd {

class Material;

enum class DepthCompare { Never = 1, Less, Equal, LessOrEqual, Greater, NotEqual, GreaterOrEqual, Always };

AlphaBlend AlphaBlendFromName(std::string_view name);   // what effects call themselves: "…add…", "…max…"
void SetMaterialAlphaBlendMode(Material& material, AlphaBlend mode);
void SetMaterialZTest(Material& material, DepthCompare compare);

}  // namespace qd
