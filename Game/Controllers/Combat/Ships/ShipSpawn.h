#pragma once
#include "Platform/Base/Event.h"
#include "QDProto/Forward.h"
#include <string>

namespace qd {

// Ships that make other ships in the battle: the new ship is seen to grow for some seconds, and its maker shows an
// effect.
class ShipSpawn {
public:
    bool ShipWasSpawned() const { return mShipSpawned; }
    bool ShipSpawningComplete() const { return mStep == Step::DONE; }
    const std::string& ShipSpawnEffect() const { return mShipSpawnEffect; }

    void TakeIn(const comms::ShipState& state);
    void TellParent(const comms::CombatEntityState& entity);
    void Update(uint32_t step);

    Event<std::string_view> OnShipSpawned;  // the effect to show
    Event<> OnShipSpawnComplete;
    Event<float> OnOpening;  // the seconds until the maker sends a ship out
    Event<std::string_view, float> OnParentShipPlaySpawnEffect;
private:
    enum class Step { NONE, RUNNING, DONE } mStep = Step::NONE;
    bool mShipSpawned = false;
    float mShipIdleTime = 0, mSpawnTimer = 0;  // seconds
    std::string mShipSpawnEffect;
};

}  // namespace qd
