#pragma once
#include "Game/Entity/Combat/BeamWeaponVisual.h"
#include "Game/Visual/CombatEntityUI.h"
#include "Game/Visual/Striker.h"
#include <map>

namespace qd {

class CombatComponentController;
class CombatObjectController;
class CombatStrickerController;
class FittedParts;
class ObjectController;

// The visible weapons of a ship or building, with their sounds: flashes, beams, and squadrons.
class ShipWeapons {
public:
    ShipWeapons(CombatObjectController& controller, const ICombatEntity& owner)
        : mController(controller), mOwner(owner) {}
    void Fire(const ObjectController& weapon);
    void WarmUp(const ObjectController& weapon);
    void Update(float dt, float depth);
    void LoseSquadrons();  // call it when the carrier is lost: its squadrons explode
    void End();
    // shows that a beam destroys craft; returns where the beam ends
    std::optional<Vector3> BurnSquadron(const CombatStrickerController& craft) const;
private:
    struct Squadron {
        Ref<Striker> Shown;
        Vector2 Place;  // where the squadron is drawn; it follows the server's positions smoothly
        // the marks for craft while the camera is far away; each consists of an edge and a coloured inside
        std::vector<std::array<Ref<GfxShape>, 2>> Darts = {};
        Ref<CombatEntityUI> Bars = nullptr;  // the squadron's health and fuel, while it is flying
    };
    struct Charge {
        FxHandle Light;
        std::string Slot;
        float Seconds = 0;  // how long the effect lasts; 0: as long as its settings say
    };
    void UpdateSquadron(const CombatStrickerController& craft, Squadron& squadron, float dt, float depth) const;
    static void EndMarks(Squadron& squadron);
    static void ShowDarts(Squadron& squadron, CombatEntityType side);
    Ref<SoundInitParams>& SoundOf(std::string_view bank, const CombatComponentController& weapon);
    Charge MakeCharge(const CombatComponentController& weapon) const;
    void FollowCharges();
    void ShowAbilities(const FittedParts& fitted);
    CombatObjectController& mController;
    const ICombatEntity& mOwner;
    std::vector<Ref<BeamWeaponVisual>> mBeams;  // in the order of `FittedParts::BeamWeapons`
    std::vector<Squadron> mSquadrons;
    std::vector<Charge> mCharges;
    std::vector<FxHandle> mAbilities;  // for each part of the ship, the visible effect of its ability
    std::map<std::string, Ref<SoundInitParams>, std::less<>> mSounds;
    Ref<SoundInitParams> mWarmup;  // the sound of the last weapon that warmed up, which ends with the shot
};

}  // namespace qd
