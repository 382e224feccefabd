#pragma once
#include "Game/Controllers/GridPositionable.h"
#include "Game/Controllers/ObjectController.h"
#include "QDProto/Forward.h"

namespace qd {

class CombatController;
class FittedParts;
class IBattleComms;

struct BattleFrame {
    uint32_t Time = 0;     // the client's time, see `BattleClock`
    uint32_t Step = 0;     // milliseconds since the last frame; 0 while the battle hasn't begun or is paused
    bool HasBegun = true;  // false before the battle begins and after it ends
};

// An object of a battle whose values come from the server's `BattleState` messages: a ship, a building, one of their
// parts, a beam or a squadron. `CombatController` creates these objects. They stay until the end of the battle, even if
// the ship or building is destroyed.
class CombatObjectController : public ObjectController {
public:
    static constexpr uint32_t NO_INDEX = ~0u;

    Ref<CombatController> Controller() const;
    Ref<IBattleComms> Comms() const;

    uint32_t ServerIndex() const { return mServerIndex; }
    void SetServerIndex(uint32_t index) { mServerIndex = index; }
    uint32_t Side() const { return mSide; }
    void SetSide(uint32_t side) { mSide = side; }
    bool IsFriendlySide() const;

    virtual void Update(const BattleFrame&) {}
    virtual FittedParts* Fitted() { return nullptr; }  // the parts of a ship or building; null for other objects
protected:
    bool HasSoundCategory(std::string_view category) const;
private:
    uint32_t mServerIndex = NO_INDEX, mSide = 0;
};

// An object on the grid of the attacked base.
class CombatGridPositionalController : public CombatObjectController, public IGridPositionableController {};

class CombatBonusNodeController : public CombatGridPositionalController {
public:
    void Init() override;
    void ProcessState(const comms::ModuleState& state);
};

}  // namespace qd
