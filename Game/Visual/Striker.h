#pragma once
#include "Game/Utils/ShotVisual.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Graphics/Fx/FxGang.h"
#include "QDProto/BattleState.h"

namespace qd {

class IAudioPropertyProvider;

// The state of a squadron in a battle. Positions are those of the display.
struct StrikerState {
    comms::ComponentState::FireStatus Status = comms::ComponentState::FireStatus::FS_NONE;
    Vector2 Position{0};
    Vector3 Slot{0};             // the position of the carrier's slot from which the squadron starts and where it lands
    float Health = 1, Fuel = 0;  // from 0 to 1
    bool IsActive = false, IsLanded = true;
    // `IsConditionalWeapon`: the squadron only starts under a condition. `CanDeploy`: the condition is met.
    bool IsConditionalWeapon = false, CanDeploy = true;
    bool IsCarrierDead = false, HasCarrierEscaped = false;
    struct Target {
        Vector2 Position;
        bool IsShip;
    };
    std::optional<Target> Attacked = {};
};

// A squadron: small craft that start from their carrier, a ship or building, and land on it again. The carrier's entity
// creates the squadron and updates it once a frame. Main thread.
class Striker : public Disposable {
public:
    // `type` is the id of the squadron's definition, which names a visual effect. Each side has its own look.
    Striker(std::string_view type, ShooterSide side, const Vector2& position, const IAudioPropertyProvider* sounds);
    void Dispose() override;
    void Update(const StrikerState& state, float dt, float depth);
    // Call it when a beam hits the squadron. The craft that are lost at this health explode. Returns the position of
    // the craft at which the beam ends.
    Vector3 ExplodeLostMembers(float health);
    FxGang* GetGang() const;  // the group of craft, or null once its effect has ended
    Vector2 SeenAt() const;   // the middle of its craft, which fly a little behind the server's position
    // The index of the first craft that is shown as lost when the squadron has this health.
    static int FirstDeadMemberIndex(const FxGang& gang, float health);
    enum class Dying { SILENT, EXPLODING };
    void SetGangMemberIntensityFromIndex(int index, float intensity, Dying dying);
private:
    static constexpr Logger log = Log::GetLoggerForClass<Striker>();
    struct Orders {
        FxGang::TargetType Target = FxGang::TargetType::OrbitParent2D;
        FxGang::SimulationType Simulation = FxGang::SimulationType::Simulate;
        FxGang::ActionType Action = FxGang::ActionType::Follow;
    };
    static bool LacksCraft(const StrikerState& state, const FxGang& gang);
    void ShowInFlight(const StrikerState& state, FxGang& gang, float depth);
    void FollowStatus(const StrikerState& state, FxObject& fx, FxGang& gang, Orders& orders);
    void WaitInCarrier(const StrikerState& state, FxObject& fx, FxGang& gang);
    void Launch(const StrikerState& state, FxGang& gang);
    void ShowLosses(const StrikerState& state, FxGang& gang);
    void Attack(const StrikerState& state, FxGang& gang, float dt, Orders& orders);
    Ref<SoundInitParams> PlaySound(std::string_view bank, const Vector2& position) const;
    void PlayFlight(std::string_view bank);

    const std::string mType;
    const IAudioPropertyProvider* mSounds;
    FxHandle mFx;
    Vector2 mPosition;
    // `mSkipFire` keeps the squadron from shooting in the first frame in which it has a target.
    bool mIsFirst = true, mSkipFire = true;
    // keep the sounds of starting and landing from being played twice in a flight
    bool mIsAway = false, mIsLanding = false;
    bool mIsCarrierDead = false;
    Ref<SoundInitParams> mFlightSound;
};

}  // namespace qd
