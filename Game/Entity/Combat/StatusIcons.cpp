#include "Game/Entity/Combat/StatusIcons.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Data/StatusFxParams.h"
#include "Game/Visual/ScenePass.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"

namespace qd {

static constexpr float SECONDS_OF_RING = 5;  // how long the animation of an icon's ring runs

StatusIcons::StatusIcons(StatusModifiers& status, std::string_view looks) : mLooks(looks) {
    status.OnStatusModifiersUpdate.Add<&StatusIcons::OnModifier>(this);
    status.OnProcessStatusCommand.Add<&StatusIcons::OnCommand>(this);
    status.RepeatFirstCommands();
}

void StatusIcons::FollowTriggers(CombatShipController& ship) {
    mShip = &ship;
    ship.Triggers.OnConditionalTriggerEffectUpdated.Add<&StatusIcons::OnTrigger>(this);
    ship.Fitted()->OnEquip.Add<&StatusIcons::OnEquip>(this);
    const std::string hidden = ship.Node().GetValueOrElse("type.hiddenConditionalEquipment", "");
    for (const std::string_view component : Split(hidden, ';')) AddConditionalIcon(std::string(component));
    for (const Ref<CombatComponentController>& component : ship.Fitted()->Components()) OnEquip(*component);
}

void StatusIcons::OnEquip(CombatComponentController& component) {
    if (!component.Node().GetValueOrElse("type.conditionalTrigger", "").empty())
        AddConditionalIcon(component.Node().GetValueOrElse("type.type", ""));
}

void StatusIcons::AddConditionalIcon(const std::string& component) {
    const Context* redirect = component.empty()
        ? nullptr
        : Context::Root().Exists("objects." + component + ".conditionalTriggerRedirect");
    if (!redirect || mConditionalIcons.contains(component)) return;
    mConditionalIcons[component] = {
        redirect->GetValueOrElse("triggerEffect", ""), redirect->GetValueOrElse("pendingIconShowDependency", "")};
    ShowConditionalIcon(component, 1);
}

void StatusIcons::ShowConditionalIcon(std::string_view component, float strength) {
    const auto found = mConditionalIcons.find(component);
    const Ref<CombatShipController> ship = mShip.Hold();
    if (found == mConditionalIcons.end() || found->second.Icon.empty() || !ship) return;
    const bool canCome = found->second.Needs.empty() || ship->Node().GetValueOrElse(found->second.Needs, 1.f) > 0;
    OnModifier(found->second.Icon, canCome ? strength : 0);
}

void StatusIcons::Dispose() {
    SafeDispose(mRow);
    Disposable::Dispose();
}

void StatusIcons::OnModifier(std::string_view modifier, float left) {
    if (!mRow && left <= 0) return;
    if (!mRow) {
        const RealtimeParameters<IconStatusParam> looks(mLooks);
        mRow = New<StatusEffects>(
            looks.Data() ? looks.Data()->StatusFxPlacements : std::vector<FxPlacementStatusParam>());
    }
    mRow->EffectsUpdate(modifier, left, SECONDS_OF_RING);
}

void StatusIcons::OnCommand(std::string_view modifier, const StatusModifiers::Parameters& command) {
    if (mRow) mRow->ProcessCommand(modifier, command);
}

// Some components change a ship for a while when a condition is met. The ring around the component's icon shows how
// soon the change begins, and then how soon it ends. Some components have a second icon for the time before the change.
void StatusIcons::OnTrigger(const ShipTriggeredEffects::ConditionalTriggerEffect& effect) {
    const auto waiting = mConditionalIcons.find(effect.ComponentID);
    if (waiting != mConditionalIcons.end() && !waiting->second.Icon.empty()) {
        const bool isOn = !effect.IsBuildingUp() && effect.Progress() > 0;
        if (waiting->second.Icon != effect.EffectActionState && !effect.EffectActionState.empty())
            OnModifier(effect.EffectActionState, isOn ? effect.Progress() : 0);
        return ShowConditionalIcon(effect.ComponentID, isOn ? 0 : std::max(1 - std::max(effect.BuildUp, 0.f), 0.01f));
    }
    if (!effect.EffectActionState.empty())
        OnModifier(
            effect.EffectActionState, effect.IsBuildingUp() ? std::max(effect.BuildUp, 0.01f) : effect.Progress());
}

void StatusIcons::Update(const Vector2& beside) {
    const ScrollCamera* camera = mRow && ISceneView::Current() ? ISceneView::Current()->GetScrollCamera() : nullptr;
    if (!camera) return;
    // In units of the interface: `WIDTH` is the width of an icon, and `FIRST_ICON` is the distance from the bars to the
    // middle of the first icon.
    constexpr float HEIGHT = 30, WIDTH = 31, FIRST_ICON = 18;
    const float pixel = UIEffectsPass::InterfaceUnit(*camera->GameCamera()),
                half = WIDTH / 2 * static_cast<float>(mRow->Count());
    mRow->SetVisible(true);
    mRow->RenderFX(beside + Vector2((FIRST_ICON + half) * pixel, HEIGHT), -1, pixel);
}

void StatusIcons::Hide() {
    if (!mRow) return;
    mRow->SetVisible(false);
    mRow->RenderFX(Vector2(0), -1);
}

}  // namespace qd
