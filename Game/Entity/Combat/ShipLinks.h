#pragma once
#include "Game/Controllers/Combat/Ships/ShipVitals.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class ICombatEntity;

// What flows between a ship and others: damage that a friend takes over runs along a beam for a second, and armour that
// heals from an enemy's wounds draws plates from there. Main thread.
class ShipLinks : public Disposable {
public:
    ShipLinks(ShipVitals& vitals, const ICombatEntity& ship);
    void Dispose() override;
    void Update(float dt);  // once a frame
    size_t Count() const { return mLinks.size(); }
private:
    struct Plate {
        FxHandle Fx;
        Vector2 From;
    };
    struct Link {
        enum class Kind { DAMAGE, ARMOUR } What;
        int Target;                // a ship's number; -1: nobody who is still there
        Vector2 Place;             // of the other end
        float Duration, Time = 0;  // seconds
        std::vector<Ref<GfxShape>> Beam = {};
        FxHandle Here = {}, There = {};
        std::vector<Plate> Plates = {};  // on their way
    };
    void OnDamageAllocationOccurred(uint32_t target, float amount);
    void OnArmorHeal(const ShipVitals::ArmorHeal& heal);
    void Begin(Link link);
    static void End(Link& link);
    bool Show(Link& link, float dt) const;  // false: it is over
    void ShowPlates(Link& link, const Vector2& here) const;
    const ICombatEntity* Find(int target) const;
    const ICombatEntity& mShip;
    std::vector<Link> mLinks;
};

}  // namespace qd
