// How what is drawn mixes with what is there, and what hides it.
#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include <string>

namespace qd {

class Material;

enum class DepthCompare { Never = 1, Less, Equal, LessOrEqual, Greater, NotEqual, GreaterOrEqual, Always };

AlphaBlend AlphaBlendFromName(std::string_view name);              // what effects call themselves: "…add…", "…max…"
std::string BatchKeyOf(std::string_view atlas, AlphaBlend blend);  // each way of mixing is a batch of its own
void SetMaterialAlphaBlendMode(Material& material, AlphaBlend mode);
void SetMaterialZTest(Material& material, DepthCompare compare);

}  // namespace qd
