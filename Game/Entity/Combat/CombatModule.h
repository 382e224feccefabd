#pragma once
#include "Game/Entity/Combat/AreaHazardEffects.h"
#include "Game/Entity/Combat/IBattleForEntities.h"
#include "Game/Entity/Combat/ShipRing.h"
#include "Game/Entity/Combat/ShipWeapons.h"
#include "Game/Entity/Combat/StatusIcons.h"
#include "Game/Entity/Module.h"
#include "Game/Utils/ICombatEntity.h"
#include "Game/Visual/CombatEntityUI.h"
#include "Game/Visual/PipRenderer.h"

namespace qd {

class CombatModuleController;

// A building of an attacked base. It looks like the same building in its owner's base, and also shows the fire of its
// weapons. Once it is attacked or damaged, bars show its health and its shield.
class CombatModule : public Module, public ICombatEntity {
public:
    CombatModuleController* ModuleController() const;
    void Init() override;
    void Dispose() override;
    void Render(const Vector2& position) override;
    bool OnInputChanged(ACTION_TYPE action) override {
        return IBattleForEntities::Current() && IBattleForEntities::Current()->OnBuildingAction(*this, action);
    }
    // Set while the player's selected ships attack the building: it then has a ring, and shows how far it shoots.
    void SetTargeted(bool value);
    bool IsTargeted() const { return mTargetRing != nullptr; }
    bool HasBars() const { return mBars && mBars->IsVisible(); }
    void ShowRangeBriefly() { mReachTime = 3; }  // shows for 3 seconds how far the building shoots

    // ---- ICombatEntity ----
    bool IsDead() const override;
    bool HasEscaped() const override { return false; }
    Vector3 DrawnPlace() const override { return {AbsArea().Center(), 0}; }
    HullShape Shape() const override;
    Vector3 GetWeaponSlotPosition(std::string_view slot) const override;
    Vector2 GetServerPos() const override { return Iso()->isoToServerCoords(AbsArea().Center()); }
    float GetServerRadius() const override;
    std::optional<Vector3> BurnSquadron(const CombatStrickerController& craft) const override {
        return mWeapons ? mWeapons->BurnSquadron(craft) : std::nullopt;
    }
    bool CheckInFireArc(const FireArc& arc) const override;
    Vector2 GetServerRotation() const override { return {1, 0}; }
protected:
    void RegisterForControllerEvents() override;
private:
    void OnMessageFromController(ObjectController::MessageForView message, ObjectController& sender);
    void EndParts();
    void ShowBars(const CombatModuleController& module, const Vector2& top);
    std::unique_ptr<ShipWeapons> mWeapons;
    void OnShipSpawnedFromModule(std::string_view effect, float seconds);
    void OnAggroIdleUpdated();
    bool IsShieldUp() const override;
    // A lost building shows no range. `mWeapons` is null then, but `mReachTime` may still be above 0, as it isn't
    // updated any more.
    bool IsRangeSeen() const override { return mWeapons && mReachTime > 0; }
    std::string_view RangeLook() const override;
    ModuleFireArcMesh::Ranges WeaponRange() const override;
    PipRenderer::PipType PipType() const;
    Ref<CombatEntityUI> mBars;  // null until the building is first attacked or damaged
    Ref<StatusIcons> mIcons;
    Ref<AreaHazardEffects> mField;  // the effects of a minefield or cloud
    Ref<PipRenderer> mPip;          // the building's mark at the edge of the screen; null for most buildings
    Ref<ShipRing> mTargetRing;      // null while the player's selected ships don't attack the building
    double mMadeAt = 0;             // game time in seconds
    float mReachTime = 0;
};

}  // namespace qd
