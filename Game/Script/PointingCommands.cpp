#include "Game/Script/PointingCommands.h"
#include "Game/Script/DialogCommands.h"
#include "Game/UIControllers/Tutorial/AnimatedOverlays.h"
#include "Game/Views/Base/GridMarks.h"
#include "Game/Views/GameView.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

ScriptCommands PointingCommands::GetCommands() const {
    using P = PointingCommands;
    static constexpr ScriptCommand COMMANDS[] = {
        ScriptCommand::Of<&P::PointArrowAt>("pointArrowAt"),
        ScriptCommand::Of<&P::PointArrowModeAt>("pointArrowModeAt"),
        ScriptCommand::Of<&P::PointArrowAtCell>("pointArrowAtGridPos"),
        ScriptCommand::Of<&P::PointArrowModeAtCell>("pointArrowModeAtGridPos"),
        ScriptCommand::Answered<&P::LoadFollowDialogAtEntity>("loadFollowDialogAtEntity"),
        ScriptCommand::Answered<&P::LoadFollowDialogAtEntityOnUILayer>("loadFollowDialogAtEntityOnUILayer"),
        ScriptCommand::Answered<&P::LoadFollowDialogAtGridPosition>("loadFollowDialogAtGridPosition"),
        ScriptCommand::Answered<&P::LoadPositionTweenDialogFromTargets>("loadPositionTweenDialogFromTargets"),
        ScriptCommand::Of<&P::ShowFootprintAt>("showFootprintAt"),
        ScriptCommand::Of<&P::HideFootprint>("hideFootprint"),
    };
    return COMMANDS;
}

void PointingCommands::Dispose() {
    for (const std::string& name : std::vector(mFootprints)) HideFootprint(name);
    ScriptFunctionLibrary::Dispose();
    mWaitingForArrow = nullptr;
    if (const Ref<ArrowDialogController> arrow = std::exchange(mArrow, nullptr)) arrow->Close();
}

// ---- The arrow ----

void PointingCommands::GetArrow(Ref<ArrowCall> use, Hides hides) {
    constexpr std::string_view TAG = "tutArrow", PATH = "UIAssets/Templates/NUX/Common/PC-TutorialArrow.template";
    mHides = hides;
    if (mArrow) return use->Process(mArrow.Get());
    mWaitingForArrow = std::move(use);
    if (!std::exchange(mIsArrowLoading, true))
        UIManager::Inst().QueueDialog(TAG, PATH, DialogLoadCall::Make<&PointingCommands::OnArrowLoaded>(nullptr, this),
            DialogCommands::TUTORIAL_LAYER, 0);
}

// If the script has ended meanwhile, the arrow is closed.
void PointingCommands::OnArrowLoaded(SceneObject* arrow, PointingCommands& asker) {
    asker.mIsArrowLoading = false;
    auto* found = arrow ? arrow->Get<ArrowDialogController>() : nullptr;
    DebugUtils::Assert(found || !arrow, "Unable to find arrow dialog controller");
    if (!found) return;
    if (asker.IsDisposed()) return found->Close();
    asker.mArrow = found;
    asker.Instance().Dialogs().UpdatePausedDialogState(found);
    if (const Ref<ArrowCall> use = std::exchange(asker.mWaitingForArrow, nullptr)) use->Process(found);
}

void PointingCommands::OnResumeServer() {
    if (mArrow && std::exchange(mHides, Hides::NEVER) == Hides::ON_RESUME) mArrow->Object().SetActive(false);
}

void PointingCommands::OnPauseStateChanged(bool isPaused) {
    if (isPaused) Instance().Dialogs().UpdatePausedDialogState(mArrow.Get());
}

static void Turn(ArrowDialogController& arrow, ArrowDialogController::ArrowDir dir, std::string_view mode) {
    arrow.SetArrowDir(dir);
    arrow.SetArrowMode(mode);
    arrow.Object().SetActive(true);
}

void PointingCommands::PointArrowModeAt(Text target, ArrowDir dir, bool autoHide, Text mode) {
    GetArrow(ArrowCall::Make<&PointingCommands::AimAtTarget>(this, target, dir, mode), When(autoHide));
}

// `target` is the path of an entity in the view, or a list of script ids of interface elements. The arrow points to the
// first element of the list that is visible.
void PointingCommands::AimAtTarget(ArrowDialogController* arrow, Text target, ArrowDir dir, Text mode) {
    Entity* entity = ScriptIDRegistry::Inst().GetObject(target) ? nullptr : Instance().GetEntity(target);
    if (entity) return AimAtEntity(arrow, entity, dir, mode);
    arrow->SetTargets(target);
    Turn(*arrow, dir, mode);
}

void PointingCommands::PointArrowAtEntity(Entity& entity, ArrowDir dir, Hides hides, Text mode) {
    GetArrow(ArrowCall::Make<&PointingCommands::AimAtEntity>(this, WeakRef(&entity), dir, mode), hides);
}

void PointingCommands::AimAtEntity(ArrowDialogController* arrow, WeakRef<Entity> entity, ArrowDir dir, Text mode) {
    if (!entity) return arrow->Object().SetActive(false);
    arrow->SetEntityTarget(entity.Get());
    Turn(*arrow, dir, mode);
}

void PointingCommands::PointArrowAtGridPos(const Vector2& cell, ArrowDir dir, Hides hides, Text mode) {
    GetArrow(ArrowCall::Make<&PointingCommands::AimAtCell>(this, cell, dir, mode), hides);
}

void PointingCommands::AimAtCell(ArrowDialogController* arrow, Vector2 cell, ArrowDir dir, Text mode) {
    if (!GetView<GameView>(IfOtherView::LOGGED)) return;
    arrow->SetGridPosTarget(cell);
    Turn(*arrow, dir, mode);
}

// ---- Overlays that follow something ----

void PointingCommands::LoadFollowDialog(Text name, Text path, int layer, Ref<DialogLoadCall> onLoad) {
    if (DialogController* dialog = Instance().Dialogs().GetDialog(name)) return onLoad->Process(&dialog->Object());
    Instance().Dialogs().Load(
        {.Name = std::string(name), .Path = std::string(path), .Layer = layer, .OnLoad = std::move(onLoad)});
}

void PointingCommands::LoadFollowDialogAtEntity(Text name, Text path, Text target) {
    LoadFollowDialog(name, path, DialogCommands::TUTORIAL_LAYER,
        DialogLoadCall::Make<&PointingCommands::FollowTarget>(this, target));
}

void PointingCommands::LoadFollowDialogAtEntityOnUILayer(Text name, Text path, Text target, Text layer) {
    const int found = Instance().GetActiveLibrary<DialogCommands>()->FindLayer(layer);
    LoadFollowDialog(name, path, found, DialogLoadCall::Make<&PointingCommands::FollowTarget>(this, target));
}

void PointingCommands::FollowTarget(SceneObject* dialog, Text target) {
    auto* overlay = dialog->Get<FollowEntityDialog>();
    SceneObject* object = ScriptIDRegistry::Inst().GetObject(target);
    Entity* entity = object ? nullptr : Instance().GetEntity(target);
    if (!overlay) return;
    if (object) overlay->SetSceneObjectTarget(object);
    else if (entity) overlay->SetEntityTarget(entity);
    else log.Error(this, "Unable to find entity: ", target);
    dialog->SetActive(object || entity);
}

void PointingCommands::LoadFollowDialogAtGridPosition(Text name, Text path, int x, int y) {
    LoadFollowDialog(name, path, DialogCommands::TUTORIAL_LAYER,
        DialogLoadCall::Make<&PointingCommands::FollowCell>(this, Vector2(x, y)));
}

void PointingCommands::FollowCell(SceneObject* dialog, Vector2 cell) {
    auto* overlay = dialog->Get<FollowEntityDialog>();
    if (overlay && GetView<GameView>(IfOtherView::LOGGED)) overlay->SetGridPosTarget(cell);
}

void PointingCommands::LoadPositionTweenDialogFromTargets(Text name, Text path, Text from, Text to) {
    SceneObject *first = ScriptIDRegistry::Inst().GetObject(from), *last = ScriptIDRegistry::Inst().GetObject(to);
    if (!first || !last) return log.Error(this, "Unable to find scriptable object: ", first ? to : from);
    Instance().Dialogs().Load({.Name = std::string(name),
        .Path = std::string(path),
        .Layer = DialogCommands::TUTORIAL_LAYER,
        .OnLoad = DialogLoadCall::Make<&PointingCommands::TweenBetween>(this, WeakRef(first), WeakRef(last))});
}

void PointingCommands::TweenBetween(SceneObject* dialog, WeakRef<SceneObject> from, WeakRef<SceneObject> to) {
    auto* tween = dialog->GetInSubtree<PositionTween>(Inactive::INCLUDE);
    if (!tween) return log.Error(this, "The dialog has nothing that moves it: ", dialog->Name());
    if (!from || !to) return;
    const SceneObject* parent = tween->Object().Parent();
    const auto beside = [&](const SceneObject& object) {
        return parent ? parent->ToLocal(object.Position()) : object.Position();
    };
    tween->SetFrom(beside(*from));
    tween->SetTo(beside(*to));
    tween->ResetToBeginning();
    tween->PlayForward();
    if (auto* hand = dialog->Get<EditEquipmentAnimationController>()) hand->Init(*from, *to);
}

// ---- Marks on the ground ----

std::string PointingCommands::MarkName(Text name) const { return Instance().Id() + "." + std::string(name); }

static void RefreshMarks() {
    if (auto* view = dynamic_cast<GameView*>(ISceneView::Current())) view->RequestRefresh();
}

void PointingCommands::ShowFootprintAt(Text name, float x, float y, float width, float height, Color32 color) {
    if (std::ranges::find(mFootprints, name) == mFootprints.end()) mFootprints.emplace_back(name);
    GridMarks::Hints.insert_or_assign(MarkName(name), GridMarks::Hint{{x, y}, {width, height}, color});
    RefreshMarks();
}

void PointingCommands::HideFootprint(Text name) {
    std::erase(mFootprints, name);
    if (GridMarks::Hints.erase(MarkName(name)) > 0) RefreshMarks();
}

}  // namespace qd
