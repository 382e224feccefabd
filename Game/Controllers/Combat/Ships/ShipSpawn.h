#pragma once
#include "Platform/Base/Event.h"
#include "QDProto/Forward.h"
#include <string>

namespace qd {

// During a battle, a ship can create other ships. Such a new ship grows for some seconds, while the ship that creates
// it shows an effect.
class ShipSpawn {
public:
    bool ShipWasSpawned() const { return mShipSpawned; }
    bool ShipSpawningComplete() const { return mStep == Step::DONE; }
    const std::string& ShipSpawnEffect() const { return mShipSpawnEffect; }

    void UpdateFrom(const comms::ShipState& state);
    void TellParent(const comms::CombatEntityState& entity);
    void Update(uint32_t step);

    // Raised when another ship has created this one. The value is the name of the visual effect to show.
    Event<std::string_view> OnShipSpawned;
    Event<> OnShipSpawnComplete;
    // Raised by the ship that creates another one. The value is the number of seconds until the new ship appears.
    Event<float> OnOpening;
    Event<std::string_view, float> OnParentShipPlaySpawnEffect;
private:
    enum class Step { NONE, RUNNING, DONE } mStep = Step::NONE;
    bool mShipSpawned = false;
    float mShipIdleTime = 0, mSpawnTimer = 0;  // seconds
    std::string mShipSpawnEffect;
};

}  // namespace qd
