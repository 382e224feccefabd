#pragma once
#include "Game/Controllers/GridPositionable.h"
#include "Game/Controllers/ObjectController.h"
#include "QDProto/Forward.h"

namespace qd {

class CombatController;
class Fittings;
class IBattleComms;

// One frame of a battle, in whole milliseconds.
struct BattleFrame {
    uint32_t Time = 0;     // the battle's time that the player sees now
    uint32_t Step = 0;     // milliseconds since the last frame; 0 while the battle's time stands still
    bool HasBegun = true;  // false before the battle begins and after it ends
};

// An object of a battle that the server's states describe: a ship, a building, a part of one, a beam, a squadron.
// `CombatController` creates it and finds it by its id. It lasts as long as the battle, even if the ship or building is
// destroyed.
class CombatObjectController : public ObjectController {
public:
    static constexpr uint32_t NO_INDEX = ~0u;

    Ref<CombatController> Controller() const;
    Ref<IBattleComms> Comms() const;  // sends the player's orders

    uint32_t ServerIndex() const { return mServerIndex; }
    void SetServerIndex(uint32_t index) { mServerIndex = index; }
    uint32_t Side() const { return mSide; }
    void SetSide(uint32_t side) { mSide = side; }
    bool IsFriendlySide() const;

    virtual void Update(const BattleFrame&) {}
    virtual Fittings* Fitted() { return nullptr; }  // the parts of a ship or building; null for other objects
protected:
    // whether the object's definition has this category of sounds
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
