#pragma once
#include "Game/Utils/FireLook.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Graphics/Fx/FxGang.h"
#include "QDProto/BattleState.h"

namespace qd {

class IAudioPropertyProvider;

// What a battle says of a squadron now. Places are those of the display.
struct StrikerState {
    comms::ComponentState::FireStatus Status = comms::ComponentState::FireStatus::FS_NONE;
    Vector2 Position{0};
    Vector3 Slot{0};             // the carrier's slot, from which it starts and where it lands
    float Health = 1, Fuel = 0;  // from 0 to 1
    bool IsActive = false, IsLanded = true;
    bool IsConditionalWeapon = false, CanDeploy = true;  // a squadron that a condition launches
    bool IsCarrierDead = false, HasCarrierEscaped = false;
    struct Target {
        Vector2 Position;
        bool IsShip;
    };
    std::optional<Target> Attacked = {};
};

// A squadron of small craft from a ship or building: an effect with a flock that flies with it, shoots, loses members,
// comes home and lands. Its carrier's picture makes it and updates it once a frame. Main thread.
class Striker : public Disposable {
public:
    // The definition "objects.TYPE" names its effect, which depends on the side.
    Striker(std::string_view type, FireSide side, const Vector2& position, const IAudioPropertyProvider* sounds);
    void Dispose() override;
    void Update(const StrikerState& state, float dt, float depth);
    // For a squadron that a beam burns: shows the craft that are left with this health. Answers where the beam ends
    // among them.
    Vector3 Burn(float health);
    FxGang* GetGang() const;  // the effect's flock; null once it is gone
    Vector2 SeenAt() const;   // the middle of its craft, which fly behind the server's position
    // With this health, members from this index on are shown as dead.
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
    void Meet(const StrikerState& state, FxGang& gang, float depth);
    void FollowStatus(const StrikerState& state, FxObject& fx, FxGang& gang, Orders& orders);
    void StayHome(const StrikerState& state, FxObject& fx, FxGang& gang);
    void Launch(const StrikerState& state, FxGang& gang);
    void ShowLosses(const StrikerState& state, FxGang& gang);
    void Attack(const StrikerState& state, FxGang& gang, float dt, Orders& orders);
    Ref<SoundInitParams> PlaySound(std::string_view bank, const Vector2& position) const;
    void PlayFlight(std::string_view bank);

    const std::string mType;
    const IAudioPropertyProvider* mSounds;
    FxHandle mFx;
    Vector2 mPosition;
    bool mIsFirst = true, mSkipFire = true;    // `mSkipFire`: it never shoots in the first frame with a target
    bool mIsAway = false, mIsLanding = false;  // each of these sounds is heard once a sortie
    bool mIsCarrierDead = false;
    Ref<SoundInitParams> mFlightSound;
};

}  // namespace qd
