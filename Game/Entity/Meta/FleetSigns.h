#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Game/Entity/Meta/MapLoop.h"
#include "Game/Visual/FleetModifiers.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

class MetaFleetController;

// What is heard and flashes at a fleet on a map: its engines, when it begins to chase one of the player's, repairs, and
// its end.
class FleetSigns : public Disposable {
public:
    explicit FleetSigns(MetaFleetController& fleet);
    void Dispose() override;
    // Once a frame, with where the fleet is seen and one unit of the interface there.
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
    double mMovedAt = 0, mStoppedAt = 0, mRepairedUntil = 0;  // seconds; 0: hasn't happened
    bool mIsNew = true;
    Ref<MapLoop> mPursuit;
    Ref<FleetModifiers> mModifiers;
    FxHandle mRepair, mLeftAlone;
};

}  // namespace qd
