#pragma once
#include "Game/Controllers/Combat/Ships/ShipVitals.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class ICombatEntity;

// Effects between two ships. When a friend takes over damage, a beam is shown for a second. When damage to an enemy
// repairs this ship's armour, armour plates fly over from the enemy. Main thread.
class ShipLinkEffects : public Disposable {
public:
    ShipLinkEffects(ShipVitals& vitals, const ICombatEntity& ship);
    void Dispose() override;
    void Update(float dt);
    size_t Count() const { return mLinks.size(); }
private:
    struct Plate {
        FxHandle Fx;
        Vector2 From;
    };
    struct Link {
        enum class Kind { DAMAGE, ARMOUR } What;
        int Target;  // the other ship's number in the battle; -1 once it no longer exists
        Vector2 Place;
        float Duration, Time = 0;  // seconds
        std::vector<Ref<GfxShape>> Beam = {};
        FxHandle Here = {}, There = {};
        std::vector<Plate> Plates = {};
    };
    void OnDamageAllocationOccurred(uint32_t target, float amount);
    void OnArmorHeal(const ShipVitals::ArmorHeal& heal);
    void Begin(Link link);
    static void End(Link& link);
    bool Show(Link& link, float dt) const;  // false when the link is over
    void ShowPlates(Link& link, const Vector2& here) const;
    const ICombatEntity* Find(int target) const;
    const ICombatEntity& mShip;
    std::vector<Link> mLinks;
};

}  // namespace qd
