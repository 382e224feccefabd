#pragma once
#include "Platform/Base/Event.h"
#include "QDProto/Forward.h"
#include <string>

namespace qd {

// For a ship that another one makes in the battle, which is seen to grow for some seconds, and for a ship that makes
// others.
class ShipSpawn {
public:
    bool ShipWasSpawned() const { return mShipSpawned; }
    bool ShipSpawningComplete() const { return mStep == Step::DONE; }
    const std::string& ShipSpawnEffect() const { return mShipSpawnEffect; }

    void TakeIn(const comms::ShipState& state);
    void TellParent(const comms::CombatEntityState& entity);
    void Update(uint32_t step);

    Event<std::string_view> OnShipSpawned;  // with its effect
    Event<> OnShipSpawnComplete;
    Event<float> OnOpening;  // so many seconds before it sends one out
    Event<std::string_view, float> OnParentShipPlaySpawnEffect;
private:
    enum class Step { NONE, RUNNING, DONE } mStep = Step::NONE;
    bool mShipSpawned = false;
    float mShipIdleTime = 0, mSpawnTimer = 0;  // seconds
    std::string mShipSpawnEffect;
};

}  // namespace qd
