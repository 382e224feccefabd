// How materials combine colours and test the depth.
#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include <string>

namespace qd {

class Material;

enum class DepthCompare { Never = 1, Less, Equal, LessOrEqual, Greater, NotEqual, GreaterOrEqual, Always };

AlphaBlend AlphaBlendFromName(std::string_view name);  // judges by parts of a viewport's name, such as "add" and "max"
// The key of a batch. Batches whose colours are combined by `Max` are separate from others.
std::string BatchKeyOf(std::string_view atlas, AlphaBlend blend);
void SetMaterialAlphaBlendMode(Material& material, AlphaBlend mode);
void SetMaterialZTest(Material& material, DepthCompare compare);

}  // namespace qd
