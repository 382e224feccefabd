#pragma once
#include "Game/Entity/Combat/BeamWeaponVisual.h"
#include "Game/Visual/CombatEntityUI.h"
#include "Game/Visual/Striker.h"
#include <map>

namespace qd {

class CombatComponentController;
class CombatObjectController;
class CombatStrickerController;
class Fittings;
class ObjectController;

// What is seen and heard of the weapons of a ship or building: their flashes, their beams, and the squadrons that it
// sends out.
class ShipWeapons {
public:
    ShipWeapons(CombatObjectController& controller, const ICombatEntity& owner)
        : mController(controller), mOwner(owner) {}
    void Fire(const ObjectController& weapon);  // these two when its controller says so
    void WarmUp(const ObjectController& weapon);
    void Update(float dt, float depth);  // once a frame
    void LoseSquadrons();                // with their carrier, if they are out
    void End();
    std::optional<Vector3> BurnSquadron(const CombatStrickerController& craft) const;  // as `ICombatEntity` asks
private:
    struct Squadron {
        Ref<Striker> Shown;
        Vector2 Place;                                         // between two states of the server
        std::vector<std::array<Ref<GfxShape>, 2>> Darts = {};  // of each craft: its edge and its colour
        Ref<CombatEntityUI> Bars = nullptr;                    // of its craft and their fuel, while it is out
    };
    struct Charge {
        FxHandle Light;
        std::string Slot;
        float Seconds = 0;  // that it takes; 0: as its record says
    };
    void UpdateSquadron(const CombatStrickerController& craft, Squadron& squadron, float dt, float depth) const;
    static void EndMarks(Squadron& squadron);
    static void ShowDarts(Squadron& squadron, CombatEntityType side);
    Ref<SoundInitParams>& SoundOf(std::string_view bank, const CombatComponentController& weapon);
    Charge MakeCharge(const CombatComponentController& weapon) const;
    void FollowCharges();
    void ShowAbilities(const Fittings& fitted);
    CombatObjectController& mController;
    const ICombatEntity& mOwner;
    std::vector<Ref<BeamWeaponVisual>> mBeams;  // in the order of its controller's
    std::vector<Squadron> mSquadrons;
    std::vector<Charge> mCharges;                                      // of weapons that warm up
    std::vector<FxHandle> mAbilities;                                  // in the order of the parts that have them
    std::map<std::string, Ref<SoundInitParams>, std::less<>> mSounds;  // weapons of a kind share theirs
    Ref<SoundInitParams> mWarmup;                                      // the last one, which ends with the shot
};

}  // namespace qd
