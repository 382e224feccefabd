#pragma once
#include "Game/Utils/FireLook.h"
#include "Lib/Engine/Audio/IAudioPropertyProvider.h"
#include "Lib/Engine/Graphics/Fx/FxObject.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include "QDProto/Forward.h"
#include <map>

namespace qd {

// The shots of a battle. The server says where each is and how it ends; here each is an effect that flies there,
// sounds, and ends in the effect of its hit. A view has one. Main thread.
class Projectiles : public Disposable, public IAudioPropertyProvider {
public:
    void processProjectileState(const comms::ProjectileState& state, FireSide side);
    void Dispose() override;
    void Update();                   // once a frame
    Event<uint32_t, Vector2> OnHit;  // the object's id, and where on the screen's ground
    // the player's own or chosen ship: its hits are seen in any crowd
    Slot<bool(uint32_t id)> IsWatched;
    struct Seen {
        Vector2 Aside{0};  // of its place
        float Radius = 45;
    };
    // how the player sees the ship that is at this place of the display
    Slot<Seen(const Vector2& place)> ShipAt;
    FxHandle Find(uint32_t id) const;               // by the server's id
    size_t Count() const { return mShots.size(); }  // some may have ended
    bool HasAudioProperty(std::string_view key, std::string_view value) const override;

private:
    static constexpr Logger log = Log::GetLoggerForClass<Projectiles>();
    void CreateFxObject(const comms::ProjectileState& state, FireSide side);
    void AddField(const FxHandle& shot, float radius, FireSide side);
    void ProcessState(FxObject& shot, const comms::ProjectileState& state);
    void ChooseEnd(FxObject& shot, const comms::ProjectileState& state);
    void AttachSounds(FxObject& shot);
    Vector2 SpotOn(const Vector2& ship, uint32_t shot) const;
    Vector2 TargetOf(const comms::ProjectileState& state, bool isShip) const;
    float RoomOn(uint32_t ship);

    struct Field {
        FxHandle Shot;
        Ref<GfxShape> Ring;
        Vector2 Radius;
    };
    std::vector<Field> mFields;  // around shots that carry one along
    std::map<uint32_t, FxHandle> mShots;
    size_t mCountToClean = 64;
    struct Hits {
        double Time = 0;
        float Count = 0;  // fading
    };
    std::map<uint32_t, Hits> mHits;  // by whom they hit
    std::string mType, mCategory;    // of the shot whose sounds are chosen
};

}  // namespace qd
