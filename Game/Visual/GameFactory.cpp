/*
 * Looks up definitions by name in three parameter sets and turns them into strokes ready to be
 * drawn, or hands out the definition itself. A name that isn't found gives null.
 */
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

template <class Set, class T> static const T* Find(
    const Set* set, const std::vector<T> Set::* list, std::string_view name) {
    // There may be no set, which counts as not found. The result points into the set's own list.
    if (!set) return nullptr;
    const auto found = std::ranges::find(set->*list, name, &T::Name);
    return found == (set->*list).end() ? nullptr : &*found;
}

Ref<GfxShape> GameFactory::CreateShape(std::string_view name, std::string_view viewport, int shapeShareId) {
    const ShapeParams* params = Find(mShapes.Data(), &ShapesParams::Shapes, name);
    if (!params) return log.Error("There is no shape ", name), nullptr;
    auto shape = New<GfxShape>();
    // A shape was found, so `Data()` can't be null here.
    shape->Init(PartOf(*mShapes.Data(), *params), viewport, shapeShareId);
    return shape;
}

Ref<const BeamWeaponParams> GameFactory::CreateBeamWeapon(std::string_view url) const {
    constexpr std::string_view ENDING = "/descriptor.txt";
    // "laser/descriptor.txt" looks for "laser". A name without the ending finds nothing.
    const BeamWeaponParams* beam = url.ends_with(ENDING)
        ? Find(mBeamWeapons.Data(), &BeamWeaponsParams::Beams, url.substr(0, url.size() - ENDING.size()))
        : nullptr;
    return beam ? PartOf(*mBeamWeapons.Data(), *beam) : nullptr;
}

std::vector<Ref<GfxShape>> GameFactory::CreateBeamShapes(const Ref<const BeamWeaponParams>& beam) {
    std::vector<Ref<GfxShape>> shapes;
    // The strokes keep the order of `Shapes`, because `DrawnBeam` uses the same index for a stroke
    // and its definition.
    for (const ShapeParams& stroke : beam->Shapes) {
        shapes.push_back(New<GfxShape>());
        shapes.back()->Init(PartOf(beam.Header(), stroke), beam->Viewport);
        shapes.back()->SetStartSegment({beam->StartSegmentLength, beam->StartSegmentCount, beam->StartSegmentFunc});
        shapes.back()->SetEndSegment({beam->EndSegmentLength, beam->EndSegmentCount, beam->EndSegmentFunc});
    }
    return shapes;
}

// A crowd scale of 1 keeps the full width, 0.5 gives 0.675 and 0 gives 0.35.
float GameFactory::ScaleOfBeams() { return std::lerp(0.35f, 1.0f, FxManager::Inst().CrowdScale()); }

const ModuleFireArcParams* GameFactory::GetModuleFireArcParams(std::string_view name) const {
    const ModuleFireArcParams* found = Find(mFireArcs.Data(), &ModuleFireArcsParams::FireArcs, name);
    if (!found) log.Remote("ERROR.MISSING_ModuleFireArc", "failed to find ModuleFireArcParams: ", name);
    return found;
}

}  // namespace qd
