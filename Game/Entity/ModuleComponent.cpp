#include "Game/Entity/ModuleComponent.h"
#include "Game/Controllers/Base/Ships/Components.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Entity/Module.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/Random.h"

namespace qd {

void ModuleComponent::InitComponent(Module& module, ObjectController& component, const Vector2& place) {
    mModule = &module;
    SetPos(place);
    const auto* part = dynamic_cast<const IComponentController*>(&component);
    mIsIdle = part && part->DoIdleAnimation();
    mPause = 6 * Random::Shared().Unit();
    mDirection = 360 * Random::Shared().Unit();
    if (auto* weapon = dynamic_cast<CombatComponentController*>(&component)) {
        mDirection = weapon->Direction();
        weapon->OnDirectionChanged.Add<&ModuleComponent::AimAt>(this);
    }
    InitController(component);
    UpdateState();
    SetDirection(mDirection);
}

void ModuleComponent::OnDisplayLoad(Ref<GfxDisplay> display, std::string_view url) {
    ControlledEntity::OnDisplayLoad(std::move(display), url);
    SetDirection(mDirection);
}

void ModuleComponent::SetDirection(float degrees) {
    mDirection = std::fmod(degrees, 360.f);
    if (mDirection < 0) mDirection += 360;
    if (CurrentDisplay()) CurrentDisplay()->SetFrameProgress(mDirection / 360);
}

void ModuleComponent::LookAround(float dt) {
    Random& chance = Random::Shared();
    mTurnTime -= dt;
    mPause -= dt;
    if (mTurnTime > 0) SetDirection(mDirection + mTurnSpeed * dt);
    if (mPause > 0) return;
    mTurnTime = 2 * chance.Unit() + 0.2f;
    mTurnSpeed = (chance.Unit() > 0.5f ? 80.f : -80.f) * (chance.Unit() + 1);
    mPause = mTurnTime + 6 * chance.Unit() + 3;
}

// Turns the shorter way, and quickly, since the weapon fires soon after the server has sent its direction.
void ModuleComponent::TurnToAim(float dt) {
    constexpr float SPEED = 270;
    const float way = std::remainder(*mAim - mDirection, 360.f), most = SPEED * dt;
    if (std::abs(way) <= most) return SetDirection(*std::exchange(mAim, std::nullopt));
    SetDirection(mDirection + std::clamp(way, -most, most));
}

// A part is hidden while its building is under construction or destroyed. Otherwise it has the building's colour and
// depth.
void ModuleComponent::Render(const Vector2& position) {
    GfxDisplay* picture = CurrentDisplay();
    const GfxDisplay* below = mModule ? mModule->CurrentDisplay() : nullptr;
    if (picture) {
        constexpr float DEPTH_STEP = 0.0005f;
        const std::string state = mModule ? mModule->CurrentVisualState() : "";
        const bool isSeen = below && state != "building" && state != "wreck";
        if (picture->IsVisible() != isSeen) picture->SetVisible(isSeen);
        if (isSeen && picture->GetColor() != below->GetColor()) picture->SetColor(below->GetColor());
        if (isSeen && picture->Depth() != below->Depth() + DEPTH_STEP) picture->SetDepth(below->Depth() + DEPTH_STEP);
        if (isSeen && mIsIdle) LookAround(TimeManager::GetDt());
        if (isSeen && mAim) TurnToAim(TimeManager::GetDtScaled());
    }
    ControlledEntity::Render(position);
}

}  // namespace qd
