#pragma once
#include "Game/Entity/BaseObject.h"
#include "Game/Entity/ModuleRange.h"
#include "Game/Entity/ModuleShield.h"

namespace qd {

class ModuleComponent;
struct EquipedComponent;

// A building in the player's base or in a battle, with its visible parts, its shield, and a ring that shows how far its
// weapons reach.
class Module : public BaseObject {
public:
    void Init() override;
    void Dispose() override;
    void Render(const Vector2& position) override;
protected:
    virtual bool IsShieldSeen() const { return true; }
    virtual bool IsShieldUp() const { return true; }
    virtual bool IsRangeSeen() const { return false; }
    virtual std::string_view RangeLook() const { return "default"; }
    // the range of all weapons together; `Max` is 0 if there are none
    virtual ModuleFireArcMesh::Ranges WeaponRange() const;
    void OnEquipComponent(const EquipedComponent& entry);
private:
    void OnEquipLoaded(Ref<Entity> entity, std::string_view slot, ObjectController& component);
    void RenderShield();
    void RenderRange();
    std::map<std::string, Ref<ModuleComponent>, std::less<>> mSlotComponents;
    ModuleShield mShield;
    Ref<ModuleRange> mRange;  // null until the range is first shown
};

}  // namespace qd
