#include "Game/Visual/Striker.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

using enum comms::ComponentState::FireStatus;

Striker::Striker(std::string_view type, ShooterSide side, const Vector2& position, const IAudioPropertyProvider* sounds)
    : mType(type), mSounds(sounds), mPosition(position) {
    const Context* node = Context::Root().Exists("objects." + mType);
    const std::string effect = node ? ShotVisualOf(*node, side) : "";
    if (effect.empty()) log.Error("Striker type has no descriptor: ", mType);
    else mFx = FxManager::Inst().CreateFxObject(effect, position);
}

void Striker::Dispose() {
    mFx.End();
    if (mFlightSound) mFlightSound->Stop();
    mFlightSound = nullptr;
    Disposable::Dispose();
}

FxGang* Striker::GetGang() const {
    const FxObject* fx = mFx.Get();
    return fx ? fx->Gang.Get() : nullptr;
}

Vector2 Striker::SeenAt() const {
    const FxGang* gang = GetGang();
    return gang ? gang->AverageCenter().value_or(mPosition) : mPosition;
}

// ---- The craft of the squadron ----

int Striker::FirstDeadMemberIndex(const FxGang& gang, float health) {
    const auto count = static_cast<float>(gang.Members().size());
    const auto alive = static_cast<int>(std::ceil(std::clamp(health, 0.0f, 1.0f) * count));
    return alive > 0 ? alive : gang.VisibleMembersOnDead;
}

void Striker::SetGangMemberIntensityFromIndex(int index, float intensity, Dying dying) {
    const Ref<FxGang> gang = GetGang();
    if (!gang) return;
    const std::string& explosion = gang->Projectile().FxDeath;
    for (auto i = static_cast<size_t>(std::max(index, 0)); i < gang->Members().size(); ++i) {
        FxGang::Member& member = gang->Members()[i];
        if (intensity <= 0 && dying == Dying::EXPLODING && member.IsAlive() && !explosion.empty()) {
            FxManager::Inst().CreateFxObject(explosion, Vector2(member.Position));
            if (!mIsCarrierDead) PlaySound("fighterexplode", Vector2(member.Position));
        }
        member.Intensity = intensity;
    }
}

Vector3 Striker::ExplodeLostMembers(float health) {
    const Ref<FxGang> gang = GetGang();
    if (!gang || gang->Members().empty()) return {mPosition, 0};
    const int dead = FirstDeadMemberIndex(*gang, health);
    SetGangMemberIntensityFromIndex(dead, 0, Dying::EXPLODING);
    const auto last = static_cast<size_t>(std::max(dead - 1, 0));
    return gang->Members()[std::min(last, gang->Members().size() - 1)].Position;
}

void Striker::ShowLosses(const StrikerState& state, FxGang& gang) {
    SetGangMemberIntensityFromIndex(FirstDeadMemberIndex(gang, state.Health), 0, Dying::EXPLODING);
}

// ---- Updates in each frame ----

void Striker::Update(const StrikerState& state, float dt, float depth) {
    FxObject* fx = mFx.Get();
    if (!fx) return;
    fx->SetPosition(state.Position);
    fx->PosZ = depth;
    if (state.Position != mPosition) fx->Dir = state.Position - mPosition;
    mPosition = state.Position;
    const Ref<FxGang> gang = fx->Gang;
    if (!gang) return;
    if (const bool isFirst = std::exchange(mIsFirst, false); isFirst || LacksCraft(state, *gang))
        ShowInFlight(state, *gang, depth);

    Orders orders;
    FollowStatus(state, *fx, *gang, orders);
    const bool isHome = state.Status == FS_NONE || state.Status == FS_AFTER || state.Status == FS_LANDING;
    if ((isHome || state.IsCarrierDead || state.Health <= 0) && mFlightSound)
        std::exchange(mFlightSound, nullptr)->FadeOut();
    if (state.IsCarrierDead) {
        SetGangMemberIntensityFromIndex(0, 0, Dying::EXPLODING);
        mFx.End();
        mIsCarrierDead = true;
        return;
    }
    Attack(state, *gang, dt, orders);
    // 0 hides the whole squadron
    fx->Intensity = state.Status == FS_NONE || FirstDeadMemberIndex(*gang, state.Health) < 1 ? 0 : 1;
    if (gang->CurrentTargetType() != orders.Target) gang->SetCurrentTargetType(orders.Target);
    if (gang->CurrentActionType() != orders.Action) gang->SetCurrentActionType(orders.Action);
    gang->CurrentSimulationType = orders.Simulation;
    SoundObject* sound = mFlightSound ? mFlightSound->Sound().Get() : nullptr;
    if (sound) sound->OnPosChanged(mPosition.x, mPosition.y);
}

// Whether fewer craft are shown than the squadron has, because it was launched while the battle wasn't shown.
bool Striker::LacksCraft(const StrikerState& state, const FxGang& gang) {
    if (state.IsCarrierDead || (state.IsConditionalWeapon && !state.CanDeploy)) return false;
    return std::ranges::count_if(gang.Members(), &FxGang::Member::IsAlive) < FirstDeadMemberIndex(gang, state.Health);
}

// Shows craft that are already flying when the player comes to the battle.
void Striker::ShowInFlight(const StrikerState& state, FxGang& gang, float depth) {
    if (state.Status != FS_FIRE && state.Status != FS_BURST_DELAY && state.Status != FS_RETURNING) return;
    gang.InitPositions({mPosition, depth});
    SetGangMemberIntensityFromIndex(0, 1, Dying::SILENT);
    SetGangMemberIntensityFromIndex(FirstDeadMemberIndex(gang, state.Health), 0, Dying::SILENT);
    mIsAway = state.Status != FS_RETURNING;
}

void Striker::FollowStatus(const StrikerState& state, FxObject& fx, FxGang& gang, Orders& orders) {
    switch (state.Status) {
        case FS_NONE: orders.Action = FxGang::ActionType::Idle; return WaitInCarrier(state, fx, gang);
        case FS_BEFORE:
            if (!std::exchange(mIsAway, true)) PlayFlight("squadronlaunch");
            return Launch(state, gang);
        case FS_FIRE:  // `Attack` decides when the craft shoot
        case FS_BURST_DELAY: return ShowLosses(state, gang);
        case FS_AFTER:
        case FS_LANDING:  // the craft fly to their slot and disappear there
            if (!std::exchange(mIsLanding, true)) PlaySound("squadronland", mPosition);
            ShowLosses(state, gang);
            fx.SetPosition(Vector2(state.Slot));
            fx.PosZ = state.Slot.z;
            if (state.HasCarrierEscaped || state.IsCarrierDead) SetGangMemberIntensityFromIndex(0, 0, Dying::SILENT);
            orders = {FxGang::TargetType::Parent, FxGang::SimulationType::StopAtTarget, FxGang::ActionType::Idle};
            return;
        case FS_RETURNING:
            ShowLosses(state, gang);
            mIsLanding = false;
            if (std::exchange(mIsAway, false)) PlayFlight("squadronreturn");
            return;
        case FS_CANCEL: return;
    }
}

void Striker::WaitInCarrier(const StrikerState& state, FxObject& fx, FxGang& gang) {
    mIsAway = false;  // a squadron that was lost never lands, so this is also reset here
    fx.SetPosition(Vector2(state.Slot));
    const bool isOut = state.IsConditionalWeapon ? state.IsActive || state.Fuel > 0 : !state.IsLanded && state.Attacked;
    if (!isOut) gang.ForceStraightToHull = true;
    else if (state.IsConditionalWeapon && state.CanDeploy) gang.InitPositions({Vector2(state.Slot), fx.PosZ});
}

void Striker::Launch(const StrikerState& state, FxGang& gang) {
    if (state.IsConditionalWeapon && !state.CanDeploy) return SetGangMemberIntensityFromIndex(0, 0, Dying::SILENT);
    if (!state.IsConditionalWeapon || (state.IsActive && state.Fuel <= 0)) gang.InitPositions(state.Slot);
    SetGangMemberIntensityFromIndex(0, 1, Dying::SILENT);
}

void Striker::Attack(const StrikerState& state, FxGang& gang, float dt, Orders& orders) {
    constexpr float SWITCHOVER_SPEED = 10;
    gang.TargetSwitchoverSpeed = SWITCHOVER_SPEED;
    // Some servers still send a target for a squadron that is landing.
    if (!state.Attacked || state.Status == FS_LANDING) return;
    orders.Action = FxGang::ActionType::Attack;
    orders.Target = FxGang::TargetType::ParentVariation;
    if (std::exchange(mSkipFire, false)) return;
    FxObject* shot = gang.FireProjectiles(state.Attacked->Position,
                             state.Attacked->IsShip ? FxObject::TargetShip : FxObject::None, dt)
                         .Get();
    if (!shot) return;
    shot->HitSound = AudioEngine::Inst().GetSoundFromBankName("weaponhit", mSounds);
    PlaySound("weaponfire", mPosition);
}

// ---- Sounds ----

Ref<SoundInitParams> Striker::PlaySound(std::string_view bank, const Vector2& position) const {
    const Ref<SoundInitParams> sound = AudioEngine::Inst().GetSoundFromBankName(bank, mSounds);
    if (!sound->IsValid) return nullptr;
    sound->SetPos({position, 0});
    AudioEngine::Inst().Play(sound);
    return sound;
}

void Striker::PlayFlight(std::string_view bank) {
    if (mFlightSound) mFlightSound->Stop();  // only one such sound is heard at a time
    mFlightSound = PlaySound(bank, mPosition);
}

}  // namespace qd
