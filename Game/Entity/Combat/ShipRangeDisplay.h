#pragma once
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class CombatShipController;
class ICombatEntity;
class IsoCartXForms;

// Shows a ship's ranges on the ground: a sector of a circle for each kind of weapon slot, and rings, such as the range
// of the ship's squadrons.
class ShipRangeDisplay : public Disposable {
public:
    // Call this once a frame. `strength` goes from 0, hidden, to 1. If there is a target, only the sectors that reach
    // it are bright.
    void Update(const Vector2& place, CombatShipController& ship, const IsoCartXForms& iso, float strength,
        const ICombatEntity* target);
    // Once a frame. Some carriers make ships near them stronger. A ring shows how near, also while no ranges are shown.
    void UpdateBoost(const Vector2& place, const CombatShipController& ship, const IsoCartXForms& iso, bool isHere);
    void Dispose() override;
private:
    struct Sector {
        std::string Slot;
        float Arc, Direction;  // radians; the direction is measured from the ship's heading
        float From = 0, To = 0;
        Ref<GfxShape> Fill = nullptr, Edge = nullptr;
    };
    void FindSectors(CombatShipController& ship);
    static float BrightnessOf(
        const Sector& sector, const CombatShipController& ship, float base, const ICombatEntity& target);
    Sector& Find(std::string_view slot, float arc, float direction, std::string_view fill, std::string_view edge);
    std::vector<Sector> mSectors;
    Ref<GfxShape> mBoost;
    float mStrength = 0;
    int mFramesLeft = 0;  // frames until the ship's weapons are checked again
};

}  // namespace qd
