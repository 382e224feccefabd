#include "Game/Script/BaseCommands.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/BaseModule.h"
#include "Game/Entity/TutorialBuildingRestrictions.h"
#include "Game/Script/ScriptOverrides.h"
#include "Game/Script/SwitchCommands.h"
#include "Game/Views/Base/BaseView.h"
#include "Game/Views/Base/GridPlacementManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Script/ScriptInstance.h"

namespace qd {

// ---- What scripts can switch off ----

template <auto RULE> static void SwitchRule(std::string_view, bool isOn) {
    TutorialBuildingRestrictions::Current().*RULE = isOn;
}

static void SwitchPlacementLock(std::string_view, bool isOn) {
    if (isOn) TutorialBuildingRestrictions::Current().OnlyPlace.reset();
}

static void SwitchCompletion(std::string_view id, bool isOn) {
    if (auto* module = FindInBase<ModuleController>(id)) module->DisableProgressCompleteAndReset(!isOn);
}

template <auto SWITCH, bool IS_ON> void BaseCommands::Put() { ScriptOverrides::Switch(SWITCH, IS_ON); }

ScriptCommands BaseCommands::GetCommands() const {
    using B = BaseCommands;
    static constexpr ScriptCommand COMMANDS[] = {
        ScriptCommand::Of<&B::FocusOnBuilding>("focusOnBuilding"),
        ScriptCommand::Of<&B::FocusOnGridCell>("focusOnGridCell"),
        ScriptCommand::Of<&B::LockBuildingPlacement>("lockBuildingPlacement"),
        ScriptCommand::Of<&B::ClearBuildingPlacementLock>("clearBuildingPlacementLock"),
        ScriptCommand::Of<&B::Put<&SwitchRule<&TutorialBuildingRestrictions::CanPlace>, false>>(
            "disableBuildingPlacement"),
        ScriptCommand::Of<&B::Put<&SwitchRule<&TutorialBuildingRestrictions::CanPlace>, true>>(
            "enableBuildingPlacement"),
        ScriptCommand::Answered<&B::WaitForModulePlace>("waitForModulePlace"),
        ScriptCommand::Of<&B::Put<&SwitchRule<&TutorialBuildingRestrictions::DragMovesCamera>, false>>(
            "disableCameraMoveOnModuleDrag"),
        ScriptCommand::Of<&B::Put<&SwitchRule<&TutorialBuildingRestrictions::DragMovesCamera>, true>>(
            "enableCameraMoveOnModuleDrag"),
        ScriptCommand::Of<&B::Put<&SwitchRule<&TutorialBuildingRestrictions::CanSelect>, false>>("disableModuleSelect"),
        ScriptCommand::Of<&B::Put<&SwitchRule<&TutorialBuildingRestrictions::CanSelect>, true>>("enableModuleSelect"),
        ScriptCommand::Of<&B::Put<&SwitchRule<&TutorialBuildingRestrictions::CanMove>, false>>("disableModuleMove"),
        ScriptCommand::Of<&B::Put<&SwitchRule<&TutorialBuildingRestrictions::CanMove>, true>>("enableModuleMove"),
        ScriptCommand::Of<&B::PreventCompletion>("preventCompletion"),
        ScriptCommand::Of<&B::AllowCompletion>("allowCompletion"),
        ScriptCommand::Answered<&B::WaitForBaseControllerEntities>("waitForBaseControllerEntities"),
        ScriptCommand::Of<&B::SelectModule>("selectModule"),
        ScriptCommand::Of<&B::SetHomePlanetContext>("setHomePlanetContext"),
        ScriptCommand::Of<&B::SetNextModuleToUnpoweredLocation>("setNextModuleToUnpoweredLocation"),
        ScriptCommand::Answered<&B::WaitForModuleInUnpoweredLocation>("waitForModuleInUnpoweredLocation"),
        ScriptCommand::Of<&B::EnableInputOnUnpoweredModule>("enableInputOnUnpoweredModule"),
        ScriptCommand::Of<&B::DisableInputOnUnpoweredModule>("disableInputOnUnpoweredModule"),
        ScriptCommand::Of<&B::PlayUnpoweredMove>("playUnpoweredMoveModuleSquence"),
        ScriptCommand::Of<&B::PointArrowAtUnpoweredModule>("pointArrowAtUnpoweredModule"),
        ScriptCommand::Of<&B::PointArrowModeAtUnpoweredModule>("pointArrowModeAtUnpoweredModule"),
        ScriptCommand::Of<&B::LockBuildingPlacementToPoweredLocation>("lockBuildingPlacementToPoweredLocation"),
        ScriptCommand::Answered<&B::LoadFollowDialogAt<false>>("loadFollowDialogAtUnpoweredLocation"),
        ScriptCommand::Of<&B::ShowFootprint<false>>("showFootprintAtUnpoweredLocation"),
        ScriptCommand::Of<&B::PointArrow<false>>("pointArrowAtUnpoweredLocation"),
        ScriptCommand::Of<&B::PointArrowMode<false>>("pointArrowMoveAtUnpoweredLocation"),
        ScriptCommand::Answered<&B::LoadFollowDialogAt<true>>("loadFollowDialogAtPoweredLocation"),
        ScriptCommand::Of<&B::ShowFootprint<true>>("showFootprintAtPoweredLocation"),
        ScriptCommand::Of<&B::PointArrow<true>>("pointArrowAtPoweredLocation"),
        ScriptCommand::Of<&B::PointArrowMode<true>>("pointArrowMoveAtPoweredLocation"),
        ScriptCommand::Of<&B::SetNextModuleToUnpoweredLocationClosestTo>("setNextModuleToUnpoweredLocationClosestTo"),
        ScriptCommand::Of<&B::SetModuleCTAfx>("setModuleCTAfx"),
        ScriptCommand::Of<&B::ClearModuleCTAfx>("clearModuleCTAfx"),
        ScriptCommand::Of<&B::PlayUnpoweredMoveWithFx>("playUnpoweredMoveModuleSquenceWithFx"),
        ScriptCommand::Of<&B::SetPoweredLocationTo>("setPoweredLocationTo"),
        ScriptCommand::Of<&B::PlayModuleMove>("playModuleMoveSequenceWithFx"),
        ScriptCommand::Of<&B::FocusOnSelectedBuilding>("focusOnSelectedBuilding"),
    };
    return COMMANDS;
}

void BaseCommands::Dispose() {
    EndModuleMove();
    ScriptFunctionLibrary::Dispose();
}

BaseModule* BaseCommands::FindModule(Text id) const {
    const auto* view = GetView<BaseView>(IfOtherView::LOGGED);
    const Ref<BaseController> base = view ? doors::RootView::Base() : nullptr;
    const auto* controller = base ? base->FindObj<ModuleController>(id) : nullptr;
    auto* module = controller ? dynamic_cast<BaseModule*>(view->GetEntityFromController(*controller)) : nullptr;
    if (base && !module)
        log.Error(this, controller ? "Unable to find entity for module: " : "Unable to find module: ", id);
    return module;
}

// ---- The camera, and what the player may do ----

void BaseCommands::FocusOnBuilding(Text id, float time) {
    auto* view = GetView<BaseView>(IfOtherView::SILENT);
    const Entity* entity = view ? Instance().GetEntity(id) : nullptr;
    if (entity) view->ScrollToBaseObject(*entity, time);
}

void BaseCommands::FocusOnGridCell(Vector2 cell, Vector2 size, float time) {
    const auto* view = GetView<GameView>(IfOtherView::LOGGED);
    if (view) view->GetScrollCamera()->LerpTo(view->Iso().cartGridToIsoCellCenter(cell + (size - 1.f) / 2.f), time);
}

void BaseCommands::FocusOnSelectedBuilding(float time) {
    const auto* view = GetView<BaseView>(IfOtherView::SILENT);
    const auto* chosen = view ? dynamic_cast<const ControlledEntity*>(view->SelectedEntity()) : nullptr;
    if (chosen && chosen->Controller()) return FocusOnBuilding(chosen->Controller()->Id(), time);
    constexpr Text NOTHING = "Attempting to focus on current context menu target, but context menu target is null";
    log.Error(this, NOTHING);
    log.Remote("ERROR.ScriptFunctionBaseLibrary.FocusOnSelectedBuilding", NOTHING);
}

void BaseCommands::LockBuildingPlacement(Vector2 cell, Vector2 size) {
    if (!GetView<BaseView>(IfOtherView::LOGGED)) return;
    TutorialBuildingRestrictions::Current().OnlyPlace = Rect(cell.x, cell.y, size.x, size.y);
    ScriptOverrides::Switch(&SwitchPlacementLock, false);
}

void BaseCommands::ClearBuildingPlacementLock() { ScriptOverrides::Switch(&SwitchPlacementLock, true); }

void BaseCommands::SetCompletion(Text id, bool isAllowed) {
    if (FindInBase<ModuleController>(id)) ScriptOverrides::Switch(&SwitchCompletion, isAllowed, id);
    else log.Error(this, "Unable to find module: ", id);
}

// ---- Waits ----

void BaseCommands::WaitForModulePlace() {
    if (!GetView<BaseView>(IfOtherView::LOGGED)) return;
    const auto wait = New<ScriptWait>();
    BaseModule::OnModulePlaced.Add<&ScriptWait::Finish>(wait.Get());
    Instance().WaitFor(wait);
}

void BaseCommands::WaitForBaseControllerEntities(Text ids) {
    Instance().WaitFor(New<ScriptWaitUntil>([ids = std::string(ids)] {
        const auto* view = BaseView::Current();
        return view && std::ranges::all_of(Split(ids, ','), [&](Text id) {
            const auto* object = FindInBase(id);
            return id.empty() || (object && view->GetEntityFromController(*object));
        });
    }));
}

// ---- Single buildings ----

void BaseCommands::SelectModule(Text id) {
    if (BaseModule* module = FindModule(id)) module->Choose();
}

void BaseCommands::SetHomePlanetContext(Text path) {
    auto* view = GetView<BaseView>(IfOtherView::LOGGED);
    const Context* planet = Context::Root().Exists(path);
    if (view && planet) view->ShowPlanet(planet);
    else if (view) log.Error(this, "Unable to find home planet context: ", path);
}

void BaseCommands::SetModuleCTAfx(Text id, Text effect) {
    ClearModuleCTAfx(id);
    BaseModule* module = FindModule(id);
    if (module) SwitchCommands::ShowFxOfScript(*module, id, mCallsToAction.emplace(id, effect).first->second);
}

void BaseCommands::ClearModuleCTAfx(Text id) {
    const auto effect = mCallsToAction.extract(std::string(id));
    BaseModule* module = effect ? FindModule(id) : nullptr;
    if (module) module->RemoveFxGroup(effect.mapped());
}

// ---- A building that is first placed without power ----

void BaseCommands::SetNextModuleToUnpoweredLocation() {
    mTarget.reset();
    mFoundUnpoweredLocation = false;
    mPlaces = {};
    BaseView::OverridePlacement.Set<&BaseCommands::ChoosePlace>(this);
}

void BaseCommands::SetNextModuleToUnpoweredLocationClosestTo(Vector2 cell) {
    SetNextModuleToUnpoweredLocation();
    mTarget = trunc(cell);
}

std::optional<Vector2> BaseCommands::ChoosePlace(ModuleController& module, const GridPlacementManager& places) {
    BaseView::OverridePlacement.Clear();  // the building after this one is placed as usual
    const GridPlacementManager::Unpowered found = places.SelectTutorialUnpoweredLocation(mTarget);
    mPlaces = {found.Cell, found.Powered, trunc(module.GridSize())};
    mUnpoweredModuleId = module.Id();
    mFoundUnpoweredLocation = true;
    return places.IsValidEmptyPosition(found.Cell) ? std::optional(found.Cell) : std::nullopt;
}

void BaseCommands::WaitForModuleInUnpoweredLocation() {
    Instance().WaitFor(New<ScriptWaitUntil>([self = WeakRef(this)] { return !self || self->mFoundUnpoweredLocation; }));
}

void BaseCommands::EnableInputOnUnpoweredModule() {
    if (BaseModule* module = FindModule(mUnpoweredModuleId)) Instance().InputLock().ManualEnableInputOnEntity(*module);
}

void BaseCommands::DisableInputOnUnpoweredModule() {
    if (BaseModule* module = FindModule(mUnpoweredModuleId)) Instance().InputLock().RemoveManualEnableInput(*module);
}

// ---- Arrows and marks at these places ----

PointingCommands* BaseCommands::Pointing() const {
    auto* found = Instance().GetActiveLibrary<PointingCommands>();
    if (!found) log.Error(this, "Common library is not currently active");
    return found;
}

static PointingCommands::Hides ArrowHideMode(bool autoHide) {
    return autoHide ? PointingCommands::Hides::ON_RESUME : PointingCommands::Hides::NEVER;
}

void BaseCommands::PointArrowModeAtUnpoweredModule(ArrowDir dir, bool autoHide, Text mode) {
    PointingCommands* pointing = Pointing();
    BaseModule* module = pointing ? FindModule(mUnpoweredModuleId) : nullptr;
    if (module) pointing->PointArrowAtEntity(*module, dir, ArrowHideMode(autoHide), mode);
}

template <bool POWERED> void BaseCommands::LoadFollowDialogAt(Text name, Text path) {
    const Vector2 cell = POWERED ? mPlaces.Powered : mPlaces.Unpowered;
    if (PointingCommands* pointing = Pointing())
        pointing->LoadFollowDialogAtGridPosition(name, path, static_cast<int>(cell.x), static_cast<int>(cell.y));
}

template <bool POWERED> void BaseCommands::ShowFootprint(Text name, Color32 color) {
    const Vector2 cell = POWERED ? mPlaces.Powered : mPlaces.Unpowered;
    if (PointingCommands* pointing = Pointing())
        pointing->ShowFootprintAt(name, cell.x, cell.y, mPlaces.Size.x, mPlaces.Size.y, color);
}

template <bool POWERED> void BaseCommands::PointArrowMode(ArrowDir dir, bool autoHide, Text mode) {
    if (PointingCommands* pointing = Pointing())
        pointing->PointArrowAtGridPos(
            mPlaces.MiddleOf(POWERED ? mPlaces.Powered : mPlaces.Unpowered), dir, ArrowHideMode(autoHide), mode);
}

// ---- Dragging a building to a place with power: an arrow points at it, then at the place ----

void BaseCommands::PlayModuleMove(Text whileStanding, Text whileDragged, Text moduleId, Text effect) {
    EndModuleMove();
    PointingCommands* pointing = Pointing();
    BaseModule* module = pointing ? FindModule(moduleId) : nullptr;
    if (!module) return;
    mMove = Move{module, {}, std::string(whileStanding), std::string(whileDragged), std::string(effect)};
    if (const IGridPositionableController* place = module->OnGrid()) mPlaces.Size = trunc(place->GridSize());
    pointing->GetArrow(
        PointingCommands::ArrowCall::Make<&BaseCommands::OnMoveArrow>(this), PointingCommands::Hides::ON_RESUME);
}

void BaseCommands::OnMoveArrow(ArrowDialogController* arrow) {
    if (!mMove || !mMove->Module) return;
    mMove->Arrow = arrow;
    arrow->SetArrowDir(ArrowDir::Down);
    arrow->SetArrowMode({});
    arrow->Object().SetActive(true);
    doors::Hud::SelectObject(nullptr);
    mMove->Module->OnModulePickup.Add<&BaseCommands::OnModulePickup>(this);
    mMove->Module->OnModuleDrop.Add<&BaseCommands::OnModuleDrop>(this);
    OnModuleDrop();
}

void BaseCommands::ShowMove(bool isCarried) {
    if (!mMove || !mMove->Module || !mMove->Arrow) return;
    if (isCarried) mMove->Arrow->SetGridPosTarget(mPlaces.MiddleOf(mPlaces.Powered));
    else mMove->Arrow->SetEntityTarget(mMove->Module.Get());
    for (const auto& [dialogs, isSeen] :
        {std::pair(mMove->WhileDragged, isCarried), {mMove->WhileStanding, !isCarried}})
        for (const Text name : Split(dialogs, ','))
            if (const DialogController* dialog = Instance().Dialogs().GetDialog(name))
                dialog->Object().SetActive(isSeen);
    if (mMove->Effect.empty()) return;
    if (isCarried) mMove->Module->RemoveFxGroup(mMove->Effect);
    else mMove->Module->CreateFxGroup(mMove->Effect);
}

void BaseCommands::EndModuleMove() {
    const std::optional<Move> move = std::exchange(mMove, std::nullopt);
    if (!move || !move->Module) return;
    move->Module->OnModulePickup.Remove<&BaseCommands::OnModulePickup>(this);
    move->Module->OnModuleDrop.Remove<&BaseCommands::OnModuleDrop>(this);
    if (!move->Effect.empty()) move->Module->RemoveFxGroup(move->Effect);
}

}  // namespace qd
