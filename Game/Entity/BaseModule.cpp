#include "Game/Entity/BaseModule.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Data/MapObjectParams.h"
#include "Game/Data/StatusFxParams.h"
#include "Game/Entity/TutorialBuildingRestrictions.h"
#include "Game/Visual/GameFactory.h"
#include "Game/Visual/ScenePass.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxObject.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

BaseGridPositionableController* BaseModule::GridPosController() const {
    return dynamic_cast<BaseGridPositionableController*>(Controller());
}

void BaseModule::Init() {
    Module::Init();
    if (std::exchange(mIsPassedOn, false)) ContinueDrag();
}

// Lets the HUD say how to turn the building that the player holds. This is needed if the building isn't square.
static void ShowHowToTurn(bool isNeeded) { Context::Root().SetItem("dialog.inputtext.isNeeded", isNeeded ? 1 : 0); }

void BaseModule::Dispose() {
    EndHold();
    SafeDispose(mBanking);
    ForgetArm();
    mWork.End();
    InputManager::Inst().UnlockMe(this);
    Module::Dispose();
}

void BaseModule::UpdateController() {
    Module::UpdateController();
    if (mFootprint) FollowPointer();  // the server may have sent a position while the player holds the building
}

const ModuleStatusFxParams* BaseModule::StatusFx() const {
    const auto* looks = dynamic_cast<const ModuleParams*>(GetVisualParams());
    const Template* effects = looks ? looks->ModuleStateFxParams.Get() : nullptr;
    return effects ? effects->Root().Get<ModuleStatusFxParams>() : nullptr;
}

bool BaseModule::IsShieldUp() const { return Controller() && Controller()->Node().GetValueOrElse("health", 1.f) > 0; }

void BaseModule::RenderWork() {
    const auto* module = dynamic_cast<const ModuleController*>(Controller());
    const ProgressWithCostProcess* work = module && !IsMoving() ? module->CurrentProcess() : nullptr;
    const ModuleStatusFxParams* params = work ? StatusFx() : nullptr;
    if (params) mWork.Show(*params, module->Node(), work->Progress(), AbsArea().Center());
    else mWork.End();
}

void BaseModule::ShowFinished(std::string_view activity, bool isCompleted) {
    const ModuleStatusFxParams* params = isCompleted ? StatusFx() : nullptr;
    const auto* shown = params ? params->GetProcessCompleteFx(activity, Controller()->Node()) : nullptr;
    if (!shown) return;
    const FxHandle made = FxManager::Inst().CreateFxObject(shown->FxName, AbsArea().Center());
    if (FxObject* fx = made.Get(); fx && shown->FxTime > 0) fx->SetLiveTime(shown->FxTime);
}

// ---- Input ----

bool BaseModule::OnInputChanged(ACTION_TYPE action) {
    if (!mFootprint) return IsPickup(action) ? ModulePickup() : Module::OnInputChanged(action);
    switch (action) {
        case ACTION_TYPE::ModuleRotate:
        case ACTION_TYPE::ModuleRotateSecondary: return ModuleRotate();
        case ACTION_TYPE::ModuleDrop: return ModuleDrop();
        case ACTION_TYPE::ModuleDrag: return ModuleDrag();
        default: return false;
    }
}

// On touch screens, the selected building can be dragged without a long press. The drag begins once the finger has
// moved some way, as the player could also be about to zoom.
bool BaseModule::IsPickup(ACTION_TYPE action) const {
    if (action == ACTION_TYPE::ModulePickup || action == ACTION_TYPE::ModulePickupSecondary) return true;
    return action == ACTION_TYPE::ModuleDrag && IsSelected() && InputManager::Inst().HasBeenDragged()
        && GfxQualitySettings::Inst().IsAnyTabletPlatform() && InputMap::GetCurrentScheme().Id == Scheme::Mobile_Hyrbid;
}

void BaseModule::OnLockedUpdate() {
    if (mFootprint && InputManager::Inst().IsValidDragDistance()) ModuleDrag();
}

bool BaseModule::OnLockRemoved() {
    if (mFootprint) EndDrag();  // something else needs the input, so the building returns to its old place
    return true;
}

// ---- Moving the building ----

bool BaseModule::ModulePickup() {
    const bool isRepaired = CurrentVisualState().find("repairing") != std::string::npos;
    if (!TutorialBuildingRestrictions::Current().CanMove || !GridPosController() || isRepaired || !GetLayer()
        || !GetLayer()->GetCamera() || !InputManager::Inst().SetLocked(this))
        return false;
    InputManager::Inst().SetLastProcessedAction("ModulePickup");
    GridPosController()->IsInOriginalOrientation = true;
    mGrip = PointerWorldPosition() - Area().Center();
    ContinueDrag();
    PlaySoundHere("uimodulemove");
    OnModulePickup.Raise();
    return true;
}

void BaseModule::EndHold() {
    if (mFootprint) ShowHowToTurn(false);
    mFootprint.reset();
}

void BaseModule::ContinueDrag() {
    mFootprint.emplace(*Iso(), *this);
    ShowHowToTurn(OnGrid()->GridSize().x != OnGrid()->GridSize().y);
    UIManager::Inst().OnDialogTagLoaded.Add<&BaseModule::HandleOnDialogTagLoaded>(this);
    // No sound of a move is played here, as the player hasn't moved the building yet.
    if (mFootprint->SetToGridPositionFromWorld(PointerWorldPosition() - mGrip)) OnPlaced.Raise();
    FollowPointer();
    SortPicture();
}

void BaseModule::PassDragTo(BaseObject& next) {
    auto* module = dynamic_cast<BaseModule*>(&next);
    if (!mFootprint || !module) return;
    EndHold();  // otherwise `OnLockRemoved` would move the building back
    module->mGrip = mGrip;
    module->mIsPassedOn = true;
    InputManager::Inst().SetLocked(module);
}

bool BaseModule::ModuleDrag() {
    InputManager::Inst().SetLastProcessedAction("ModuleDrag");
    KeepHeldModuleOnScreen();
    FollowPointer();
    return true;
}

Vector2 BaseModule::PointerWorldPosition() const {
    return Vector2(GetLayer()->GetCamera()->ScreenToWorld({InputManager::Inst().AbsoluteCurrentPosition(), 0}));
}

void BaseModule::FollowPointer() {
    const Vector2 ground = PointerWorldPosition() - mGrip;
    mPos = ground + PICKUP_OFFSET - Iso()->getIsoOffsetFromSize(OnGrid()->GridSize());
    if (CurrentDisplay()) CurrentDisplay()->ForceRefresh();
    if (!mFootprint->SetToGridPositionFromWorld(ground)) return;
    PlaySoundHere("uimodulemovesnap");
    OnPlaced.Raise();
}

void BaseModule::KeepHeldModuleOnScreen() const {
    constexpr float BORDER = 0.15f, SPEED = 3, SECONDS = 0.5f;
    if (!TutorialBuildingRestrictions::Current().DragMovesCamera) return;
    const ISceneView* view = ISceneView::Current();
    ScrollCamera* camera = view ? view->GetScrollCamera() : nullptr;
    const Vector2 screen(Screen::Width(), Screen::Height()), pointer = InputManager::Inst().AbsoluteCurrentPosition();
    const Vector2 beyond = max(pointer - screen * (1 - BORDER), Vector2(0))
        + min(pointer - screen * BORDER, Vector2(0));
    if (camera && beyond != Vector2(0)) camera->LerpToOffset(beyond * SPEED, SECONDS);
}

bool BaseModule::ModuleRotate() {
    InputManager::Inst().SetLastProcessedAction("ModuleRotate");
    const Vector2 size = OnGrid()->GridSize();
    if (size.x == size.y) return true;
    Turn();
    PlaySoundHere("uimodulemoverotate");
    return true;
}

void BaseModule::Turn() {
    BaseGridPositionableController& object = *GridPosController();
    object.IsInOriginalOrientation = !object.IsInOriginalOrientation;
    object.SetGridRot(1 - object.GridRot());
    if (mFootprint) mFootprint->Refresh();
    const Vector2 size = object.GridSize();
    object.SetGridSize({size.y, size.x});
}

bool BaseModule::ModuleDrop() {
    if (!mFootprint) return false;
    InputManager::Inst().SetLastProcessedAction("ModuleDrop");
    const Ref<BaseGridPositionableController> object = GridPosController();
    const Vector2 to = mFootprint->GridPos();
    const bool isLegal = mFootprint->Legal(),
               isMoved = isLegal && (to != object->GridPos() || !object->IsInOriginalOrientation);
    PlaySoundHere(isLegal ? "uimodulemovecomplete" : "uiwarning");
    if (isMoved) {
        object->SetGridPos(to);
        object->Comms()->Move(object->Id(), static_cast<int>(to.x), static_cast<int>(to.y), object->GridRot());
        object->AwaitPlace();
        (void)New<PendingOrder>(PendingOrder::From::ELSEWHERE)->BeginWithAck(object->Id());
    }
    EndDrag();
    if (isLegal) ShowPlaced();
    if (isMoved) OnModulePlaced.Raise(*this);
    return true;
}

void BaseModule::ShowPlaced() const {
    const Vector2 size = OnGrid()->GridSize();
    if (FxObject* fx = FxManager::Inst().CreateFxObject("modules/placed", AbsArea().Center()).Get())
        fx->IntensityMultiplier = (size.x + size.y) / 2;
    const auto [left, top, bottom, right] = Corners();
    // The building hides the two upper sides of its ground, so dust rises only along the two lower ones.
    for (const auto& [from, to] : {std::pair(left, bottom), {right, bottom}})
        for (const float share : {0.f, 0.35f, 0.7f, 1.f})
            FxManager::Inst().CreateFxObject("modules/dust", mix(from, to, share));
}

void BaseModule::EndDrag() {
    EndHold();
    UIManager::Inst().OnDialogTagLoaded.Remove<&BaseModule::HandleOnDialogTagLoaded>(this);
    if (!GridPosController()->IsInOriginalOrientation) Turn();
    UpdateController();
    if (CurrentDisplay()) CurrentDisplay()->ForceRefresh();
    InputManager::Inst().UnlockMe(this);
    OnModuleDrop.Raise();
}

void BaseModule::SortPicture() {
    constexpr float IN_FRONT = 1;
    if (mFootprint && CurrentDisplay()) CurrentDisplay()->SetDepth(IN_FRONT);
    else Module::SortPicture();
}

// ---- Mines ----

namespace {

// The effects that are shown when a mine is emptied, and the script id of the counter to which they fly.
struct ResourceCollectEffects {
    std::string_view Mine, Burst, Flight, Counter;
};

constexpr ResourceCollectEffects COLLECT_EFFECTS[] = {
    {"ore", "fxsystem/bank_anims/ore_bank_01", "bank_anims/ore_path", "hud.Ore"},
    {"zyn", "fxsystem/bank_anims/zynth_bank_01", "bank_anims/zyn_path", "hud.Zyn"},
    {"gold", "fxsystem/module_aoe/banking_gold_01", "bank_anims/coin_path", "hud.Coins"},
    {"", "fxsystem/bank_anims/stella_bank_01", "bank_anims/rads_path", "hud.Rads"},
};

const ResourceCollectEffects& CollectEffectsOf(const ObjectController& mine) {
    const std::string type = dynamic_cast<const GoldMineController*>(&mine)
        ? "gold"
        : mine.Node().GetValueOrElse("type.type", "");
    return *std::ranges::find_if(COLLECT_EFFECTS,
        [&](const ResourceCollectEffects& known) { return FindIgnoringCase(type, known.Mine) != type.npos; });
}

// The position of a resource's counter, in the units of `UIEffectsPass`. It is found each time, as counters move aside
// when another one is shown.
Vector2 PlaceOfCounter(std::string_view id) {
    const SceneObject* counter = ScriptIDRegistry::Inst().GetObject(id);
    const InterfaceRoot* interface = counter ? InterfaceRoot::Of(*counter) : nullptr;
    const Camera* camera = interface ? interface->GetCamera() : nullptr;
    if (!camera) return {0, -UIEffectsPass::HEIGHT / 2};
    return UIEffectsPass::FromViewport(Vector2(camera->WorldToViewport(counter->Position())), camera->Aspect());
}

}  // namespace

void BaseModule::RegisterForControllerEvents() {
    Module::RegisterForControllerEvents();
    if (auto* module = dynamic_cast<ModuleController*>(Controller())) {
        module->OnIsPoweredChanged.Add<&BaseModule::OnIsPoweredChanged>(this);
        module->OnEquip.Add<&BaseModule::OnEquipComponent>(this);
        module->OnEquipmentChange.Add<&BaseModule::OnEquipmentChange>(this);
        module->OnBaseProperty.Add<&BaseModule::OnBaseProperty>(this);
        module->OnActivityRemoved.Add<&BaseModule::ShowFinished>(this);
    }
    mMine = dynamic_cast<ProductionModuleController*>(Controller());
    if (mMine) {
        mMine->OnResourcesBanked.Add<&BaseModule::OnResourcesBanked>(this);
        mMine->OnMiningArmDirectionChanged.Add<&BaseModule::ForgetArm>(this);
    }
    if (auto* mine = dynamic_cast<GoldMineController*>(Controller()))
        mine->OnGoldBanked.Add<&BaseModule::OnResourcesBanked>(this);
}

void BaseModule::OnIsPoweredChanged(bool isPowered) {
    if (isPowered || !dynamic_cast<const ModuleController&>(*Controller()).IsPlacement())
        PlaySoundHere(isPowered ? "uimodulemovecompletepowered" : "uimodulemovecompleteunpowered");
    OnPlaced.Raise();  // the view now draws the new power lines
}

// Raises `OnPlaced` so that the view looks for the picture of the new skin.
void BaseModule::OnEquipmentChange(const EquipedComponent& last, const EquipedComponent& next) {
    const bool isSkin = next.Component && next.Component->IsModuleSkin();
    if (!isSkin && !(last.Component && last.Component->IsModuleSkin())) return;
    const auto* skin = isSkin ? dynamic_cast<const ObjectController*>(next.Component.Get()) : nullptr;
    Controller()->Node().SetItem("skin", skin ? skin->Node().GetValueOrElse("type.type", "") : std::string());
    OnPlaced.Raise();
}

// `OnEquipmentChange` is only raised when a part replaces another one. A building's first skin is noticed here.
void BaseModule::OnBaseProperty(std::string_view name, const Value&) {
    if (name == "skin") OnPlaced.Raise();
}

void BaseModule::OnResourcesBanked(int amount) {
    constexpr float SECONDS_APART = 0.15f, SPEED = 850;
    const bool isGold = dynamic_cast<GoldMineController*>(Controller()) != nullptr;
    const ResourceCollectEffects& banking = CollectEffectsOf(*Controller());
    if (!mBanking) mBanking = New<BankingAnimator>(banking.Flight, SECONDS_APART, SPEED);
    mBanking->StartNewInstances(isGold ? amount + 10 : amount / 10000 + 3);
    FxManager::Inst().CreateFxObject(banking.Burst, AbsArea().Center());
    AudioEngine::Inst().Play(AudioEngine::Inst().GetSoundFromEventName(isGold ? "ui_bank_coins" : "ui_bank_all"));
    if (!isGold) OnBanked.Raise(*this, amount);
}

// Draws the arm of a mine: a beam while it digs, dashes while it waits.
void BaseModule::RenderArm() {
    static constexpr struct {
        std::string_view Waits, Digs;
    } ARMS[] = {{"miningarms/lb_red", "miningarms/lb_green"}, {"miningarms/lb_red", "miningarms/lt"},
        {"miningarms/rb_red", "miningarms/rb_green"}, {"miningarms/rb_red", "miningarms/rt"}};

    const ProductionModuleController* mine = mMine.Get();
    const BonusNodeController* deposit = mine && !IsMoving() ? mine->Deposit() : nullptr;
    if (!deposit || mine->GetMiningArmDirection() == MiningArmDirection::None) return ForgetArm();
    const auto& arm = ARMS[static_cast<size_t>(mine->GetMiningArmDirection())];
    const bool digs = mine->MiningArmActive() && deposit->GetCurrentContextMenuState() == "normal";
    if (digs != std::exchange(mArmDigs, digs)) ForgetArm();
    if (!mMiningArm) mMiningArm = GameFactory::Inst().CreateShape(digs ? arm.Digs : arm.Waits, "buildingstop1");
    if (!mMiningArm) return;
    const Vector2 to = deposit->GridPos() + 0.5f,
                  from = clamp(to, mine->GridPos() + 0.3f, mine->GridPos() + mine->GridSize() - 0.3f);
    mMiningArm->SetLine(Iso()->cartToIso(from * Iso()->TileSize()), Iso()->cartToIso(to * Iso()->TileSize()));
    mMiningArm->Update(TimeManager::GetDt());
}

void BaseModule::Render(const Vector2& position) {
    Module::Render(position);
    RenderArm();
    RenderWork();
    const Camera* camera = mBanking && GetLayer() ? GetLayer()->GetCamera() : nullptr;
    if (camera)
        mBanking->Update(UIEffectsPass::FromGame(AbsArea().Center(), *camera),
            PlaceOfCounter(CollectEffectsOf(*Controller()).Counter));
}

}  // namespace qd
