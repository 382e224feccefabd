#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class CombatShipController;
class IsoCartXForms;

// How far a ship shoots, and to which sides: one sector for each kind of its weapon slots, on the ground. Only the primary one of those that the
// player has chosen shows it.
class ShipReach : public Disposable {
public:
    void Update(const Vector2& place, CombatShipController& ship, const IsoCartXForms& iso, bool isShown);
    void Dispose() override;
private:
    struct Sector {
        std::string Slot;                               // the kind
        float Arc, Direction;                           // radians, from the ship's heading
        float Range = 0;
        Ref<GfxShape> Fill = nullptr, Edge = nullptr;
    };
    void FindSectors(CombatShipController& ship);
    std::vector<Sector> mSectors;
    bool mIsShown = false;
};

}  // namespace qd
