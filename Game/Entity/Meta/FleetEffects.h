#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Game/Entity/Meta/MapSoundLoop.h"
#include "Game/Visual/FleetModifiers.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

class MetaFleetController;

// Sounds and short effects at a fleet on a map: when it starts, stops, is repaired or lost, and when it begins to chase
// one of the player's fleets.
class FleetEffects : public Disposable {
public:
    explicit FleetEffects(MetaFleetController& fleet);
    void Dispose() override;
    // Call it once a frame. `seen` is the fleet's position on the display. `unit` is the length of one unit of the
    // interface on the display.
    void Render(const Vector2& seen, float unit);
private:
    void Play(std::string_view bank) const;
    void OnActivityStateChanged(std::string_view old, std::string_view next);
    void OnMove();
    void OnRemove(std::string_view reason);
    void OnAggressionStateChange(int old, int next, std::string_view target);
    void OnThiefStateChange(bool isThief);
    void OnPlayShareCargo() const;
    void OnMetaRepairCompleted();
    void OnMessage(ObjectController::MessageForView message, ObjectController& fleet) const;
    void Show(std::string_view effect) const;
    void ShowModifiers(std::string_view modifiers);
    const WeakRef<MetaFleetController> mFleet;
    Vector2 mSeen{};
    float mUnit = 1;
    // in seconds: when the fleet last started and stopped, and until when its repair is shown
    double mMovedAt = 0, mStoppedAt = 0, mRepairedUntil = 0;
    bool mIsNew = true;
    Ref<MapSoundLoop> mPursuit;
    Ref<FleetModifiers> mModifiers;
    FxHandle mRepair, mProtection;
};

}  // namespace qd
