/*
 * Registers the described types for the looks of map objects and picks the effects that apply to
 * them. When a meta object is initialised, it resolves its template references and appends the
 * shared placements to its own, so later searches need only one list.
 */
#include "Game/Data/MapObjectParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(FxPlacementParams)
DESCRIBE(FxCollectionParams)
DESCRIBE(MetaObjectParams)
DESCRIBE(ModuleParams)
DESCRIBE_RECORD(FleetFormationParams::Formation)
DESCRIBE(FleetFormationParams)
DESCRIBE_RECORD(ModuleFireArcParams::Item)
DESCRIBE_RECORD(ModuleFireArcParams)
DESCRIBE(ModuleFireArcsParams)

Vector2 FxPlacementParams::Direction() const {
    if (!HasAngle()) return {};
    const float angle = glm::radians(Angle);
    return {std::cos(angle), std::sin(angle)};
}

// All three conditions must hold. A caller that passes `All` as the view matches only placements
// that are themselves marked `All`.
bool FxPlacementParams::IsFor(std::string_view state, std::string_view skin, ViewFlag view) const {
    return (State == "default" || State == state) && (Skin.empty() || Skin == skin)
        && (DisplayInView == ViewFlag::All || DisplayInView == view);
}

template <class T> static Ref<const T> OnRootOf(const TemplateRef& reference) {
    const Template* found = reference.Get();
    return found ? found->Root().Get<T>() : nullptr;
}

void MetaObjectParams::OnInit() {
    VisualParams::OnInit();
    // Guards against a second initialisation, which would append the shared placements again: 2
    // own and 3 shared ones would grow from 5 to 8.
    if (std::exchange(mHasInherited, true)) return;
    mStatusFx = OnRootOf<MetaStatusFxParams>(MetaStatusFXParams);
    mSpecialFxPlacements = OnRootOf<FxCollectionParams>(InheritedFxPlacements);
    if (mSpecialFxPlacements)
        FxPlacements.insert(
            FxPlacements.end(), mSpecialFxPlacements->FxPlacements.begin(), mSpecialFxPlacements->FxPlacements.end());
}

const FxPlacementParams* ModuleParams::GetFxPlacementWithName(std::string_view name) const {
    const auto found = std::ranges::find(FxPlacements, name, &FxPlacementParams::ActionState);
    return found == FxPlacements.end() ? nullptr : &*found;
}

}  // namespace qd
