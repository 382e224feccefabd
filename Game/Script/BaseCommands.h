#pragma once
#include "Game/Script/PointingCommands.h"

namespace qd {

class BaseModule;
class GridPlacementManager;
class ModuleController;

// Commands for lessons in the player's base. They limit what can be done with buildings, choose the place of the next
// building, and let the player drag a building to a place with power.
class BaseCommands : public ScriptFunctionLibrary {
    using Text = std::string_view;
    using ArrowDir = PointingCommands::ArrowDir;
public:
    ScriptCommands GetCommands() const override;
    void Dispose() override;
    void OnResumeServer() override { EndModuleMove(); }
private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseCommands>();
    void FocusOnBuilding(Text id, float time);
    void FocusOnGridCell(Vector2 cell, Vector2 size, float time);
    void FocusOnSelectedBuilding(float time);
    void LockBuildingPlacement(Vector2 cell, Vector2 size);
    void ClearBuildingPlacementLock();
    void LockBuildingPlacementToPoweredLocation() { LockBuildingPlacement(mPlaces.Powered, mPlaces.Size); }
    template <auto SWITCH, bool IS_ON> void Put();
    void WaitForModulePlace();
    void PreventCompletion(Text id) { SetCompletion(id, false); }
    void AllowCompletion(Text id) { SetCompletion(id, true); }
    void SetCompletion(Text id, bool isAllowed);
    void WaitForBaseControllerEntities(Text ids);
    void SelectModule(Text id);
    void SetHomePlanetContext(Text path);
    void SetModuleCTAfx(Text id, Text effect);
    void ClearModuleCTAfx(Text id);

    // ---- A building that is first placed without power ----

    void SetNextModuleToUnpoweredLocation();
    void SetNextModuleToUnpoweredLocationClosestTo(Vector2 cell);
    void WaitForModuleInUnpoweredLocation();
    void EnableInputOnUnpoweredModule();
    void DisableInputOnUnpoweredModule();
    void SetPoweredLocationTo(int x, int y) { mPlaces.Powered = {x, y}; }
    void PlayUnpoweredMove(Text unpowered, Text powered) { PlayModuleMove(unpowered, powered, mUnpoweredModuleId, {}); }
    void PlayUnpoweredMoveWithFx(Text unpowered, Text powered, Text effect) {
        PlayModuleMove(unpowered, powered, mUnpoweredModuleId, effect);
    }
    void PlayModuleMove(Text whileStanding, Text whileDragged, Text moduleId, Text effect);
    void PointArrowAtUnpoweredModule(ArrowDir dir, bool autoHide) {
        PointArrowModeAtUnpoweredModule(dir, autoHide, {});
    }
    void PointArrowModeAtUnpoweredModule(ArrowDir dir, bool autoHide, Text mode);
    template <bool POWERED> void LoadFollowDialogAt(Text name, Text path);
    template <bool POWERED> void ShowFootprint(Text name, Color32 color);
    template <bool POWERED> void PointArrow(ArrowDir dir, bool autoHide) { PointArrowMode<POWERED>(dir, autoHide, {}); }
    template <bool POWERED> void PointArrowMode(ArrowDir dir, bool autoHide, Text mode);

    std::optional<Vector2> ChoosePlace(ModuleController& module, const GridPlacementManager& places);
    PointingCommands* Pointing() const;
    BaseModule* FindModule(Text id) const;
    void OnMoveArrow(ArrowDialogController* arrow);
    void OnModulePickup() { ShowMove(true); }
    void OnModuleDrop() { ShowMove(false); }
    void ShowMove(bool isCarried);
    void EndModuleMove();

    // effects that draw the player's attention to buildings, by the building's id
    std::map<std::string, std::string, std::less<>> mCallsToAction;
    struct Places {
        Vector2 Unpowered{}, Powered{};
        Vector2 Size{1};  // the size of the building, in cells
        Vector2 MiddleOf(const Vector2& place) const { return place + (Size - 1.f) / 2.f; }
    } mPlaces;
    std::optional<Vector2> mTarget;  // the script looks for a place without power near this cell
    std::string mUnpoweredModuleId;
    bool mFoundUnpoweredLocation = false;
    struct Move {
        WeakRef<BaseModule> Module;
        WeakRef<ArrowDialogController> Arrow;
        // `WhileStanding` and `WhileDragged` are the names of dialogs, separated by commas.
        std::string WhileStanding, WhileDragged, Effect;
    };
    std::optional<Move> mMove;  // set until the player has moved the building and the script continues
};

}  // namespace qd
