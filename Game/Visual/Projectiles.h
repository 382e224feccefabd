#pragma once
#include "Game/Utils/ShotVisual.h"
#include "Lib/Engine/Audio/IAudioPropertyProvider.h"
#include "Lib/Engine/Graphics/Fx/FxObject.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include "QDProto/Forward.h"
#include <map>

namespace qd {

// Shows the shots of a battle and their hits, with sounds. The server sends where each shot is and how it ends. Main
// thread.
class Projectiles : public Disposable, public IAudioPropertyProvider {
public:
    void processProjectileState(const comms::ProjectileState& state, ShooterSide side);
    void Dispose() override;
    void Update();
    // the id of the ship or building that was hit, and the hit's position on the display
    Event<uint32_t, Vector2> OnHit;
    // Whether hits on this ship must always be shown, for example because it is the player's own.
    Slot<bool(uint32_t id)> IsWatched;
    struct Seen {
        Vector2 Aside{0};  // from the ship's true position to the place where it is shown
        float Radius = 45;
    };
    // Finds the ship at this position of the display.
    Slot<Seen(const Vector2& place)> ShipAt;
    FxHandle Find(uint32_t id) const;               // finds a shot by the server's id
    size_t Count() const { return mShots.size(); }  // includes shots that have ended but aren't removed yet
    bool HasAudioProperty(std::string_view key, std::string_view value) const override;

private:
    static constexpr Logger log = Log::GetLoggerForClass<Projectiles>();
    void CreateFxObject(const comms::ProjectileState& state, ShooterSide side);
    void AddField(const FxHandle& shot, float radius, ShooterSide side);
    void ProcessState(FxObject& shot, const comms::ProjectileState& state);
    void ChooseEnd(FxObject& shot, const comms::ProjectileState& state);
    void AttachSounds(FxObject& shot);
    Vector2 ImpactPoint(const Vector2& ship, uint32_t shot) const;
    Vector2 TargetOf(const comms::ProjectileState& state, bool isShip) const;
    float CrowdScaleOn(uint32_t ship);

    struct Field {
        FxHandle Shot;
        Ref<GfxShape> Ring;
        Vector2 Radius;
    };
    std::vector<Field> mFields;
    std::map<uint32_t, FxHandle> mShots;
    size_t mCountToClean = 64;
    struct Hits {
        double Time = 0;
        float Count = 0;  // the number of recent hits, which falls with time
    };
    std::map<uint32_t, Hits> mHits;  // by the id of the ship that was hit
    std::string mType, mCategory;    // of the newest shot, to choose its sounds
};

}  // namespace qd
