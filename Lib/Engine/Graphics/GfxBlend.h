#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include <string>

namespace qd {

class Material;

enum class DepthCompare { Never = 1, Less, Equal, LessOrEqual, Greater, NotEqual, GreaterOrEqual, Always };

// `Add` or `Max` if the name of a viewport contains "add" or "max", otherwise `Lerp`.
AlphaBlend AlphaBlendFromName(std::string_view name);
// The key of the batch to which an effect belongs. Effects in the same batch are drawn together. Each atlas has a
// batch, and another one for effects that are blended with `Max`.
std::string BatchKeyOf(std::string_view atlas, AlphaBlend blend);
void SetMaterialAlphaBlendMode(Material& material, AlphaBlend mode);
void SetMaterialZTest(Material& material, DepthCompare compare);

}  // namespace qd
