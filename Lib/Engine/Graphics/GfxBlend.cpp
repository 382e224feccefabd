/*
 * Picks a blend mode from a name, builds batch keys, and writes the settings for blending and
 * depth testing into a material's shader properties.
 */
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Platform/Graphics/Material.h"

namespace qd {

AlphaBlend AlphaBlendFromName(std::string_view name) {
    // The search is case-sensitive, and "add" wins if a name contains both words.
    if (name.find("add") != name.npos) return AlphaBlend::Add;
    return name.find("max") != name.npos ? AlphaBlend::Max : AlphaBlend::Lerp;
}

std::string BatchKeyOf(std::string_view atlas, AlphaBlend blend) {
    return std::string(atlas) + (blend == AlphaBlend::Max ? " compared" : "");
}

void SetMaterialAlphaBlendMode(Material& material, AlphaBlend mode) {
    static const Property OPERATION = "_BlendOp", SOURCE = "_AlphaSrcBlend", TARGET = "_AlphaDstBlend";

    // The numeric value of the mode picks the row, so the rows must stay in the order of
    // `AlphaBlend`, and a new mode needs its own row.
    constexpr struct {
        int Operation, Source, Target;
    } CODES[] = {{0, 1, 0}, {0, 5, 10}, {0, 5, 1}, {4, 1, 1}};

    const auto& codes = CODES[static_cast<size_t>(mode)];
    material.Set(OPERATION, codes.Operation);
    material.Set(SOURCE, codes.Source);
    material.Set(TARGET, codes.Target);
}

void SetMaterialZTest(Material& material, DepthCompare compare) {
    static const Property DEPTH_TEST = "_ZTest";
    material.Set(DEPTH_TEST, static_cast<int>(compare));
}

}  // namespace qd
