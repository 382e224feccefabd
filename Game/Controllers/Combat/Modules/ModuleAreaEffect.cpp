/*
 * Takes the state of a minefield or cloud from a server message and places the building on the
 * grid. The position comes either as a cell or as a centre in the server's units, 100 to a cell.
 * Values missing from the message keep their earlier state.
 */
#include "Game/Controllers/Combat/Modules/ModuleAreaEffect.h"
#include "Game/Controllers/Combat/CombatObjectController.h"

namespace qd {

ModuleAreaEffect::ModuleAreaEffect(CombatGridPositionalController& module)
    : mModule(module), mMineState(module, "minestate") {}

// Takes over the path of a file from the server. A path with ".." is ignored, as it could lead out of the game's
// content folder.
static void TakePath(const auto& told, std::string_view ending, std::string& path) {
    if (told.Specified() && told->find("..") == std::string::npos) path = *told + std::string(ending);
}

void ModuleAreaEffect::UpdateFrom(const comms::ModuleState& state) {
    state.isDynamicNebula.CopyTo(mIsDynamicNebula);
    TakePath(state.dynamicDescriptor, "/descriptor.txt", mDynamicDescriptor);
    TakePath(state.dynamicFXDescriptor, "", mDynamicFXDescriptor);
    TakePlace(state);
    if (state.minefieldStatus.Specified()) mMineState.Set(static_cast<int>(*state.minefieldStatus));
    state.nebulafieldStatus.CopyTo(mCloudStatus);
    state.warmUpState.CopyTo(mWarmUp);
}

void ModuleAreaEffect::TakePlace(const comms::ModuleState& state) {
    constexpr float CELL = 100;
    if (state.gridX.Specified() && state.gridY.Specified())
        mModule.SetGridPos({static_cast<float>(state.gridX), static_cast<float>(state.gridY)});
    if (state.aoeSize.Specified()) {
        mDynamicAoeSize = state.aoeSize / 2;
        mModule.SetGridSize(Vector2(state.aoeSize / CELL));
    }
    // The spawn point is the cloud's centre, while the grid position is its corner, so half the
    // size is subtracted. This needs the new size from the step above: with an `aoeSize` of 400
    // the size is 4 cells, and a spawn point of 1000, 600 gives 8, 4. It also replaces a position
    // taken from `gridX` and `gridY`.
    if (state.spawnX.Specified() && state.spawnY.Specified())
        mModule.SetGridPos(Vector2(float{state.spawnX}, float{state.spawnY}) / CELL - mModule.GridSize() / 2.f);
}

}  // namespace qd
