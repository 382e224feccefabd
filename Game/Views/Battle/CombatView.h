#pragma once
#include "Game/Controllers/Combat/IBattleScene.h"
#include "Game/Entity/Combat/IBattleForEntities.h"
#include "Game/Views/Battle/BattleArea.h"
#include "Game/Views/Battle/BattleCamera.h"
#include "Game/Views/Battle/BattleMusic.h"
#include "Game/Views/Battle/BattleSpacing.h"
#include "Game/Views/GameView.h"
#include "Game/Views/ViewInitParams.h"
#include "Game/Visual/Projectiles.h"

namespace qd {

class BattleGestures;
class BattleOrders;
class BattleRadar;
class BaseWalls;
class CombatController;
class Ship;

// A battle that the player fights or watches, or a replay. The view is created once the server has described the whole
// battle.
class CombatView : public GameView, public IBattleScene, public IBattleForEntities {
public:
    CombatView(CombatController& battle, CombatInitParams init);
    static CombatView* Current() { return dynamic_cast<CombatView*>(ISceneView::Current()); }
    // Call this before anything that leaves the shown view. If the player leads ships in a battle, `leave` is processed
    // once they have agreed to leave it, otherwise at once.
    static void AskToLeave(Ref<Call> leave);
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Update(float dt) override;
    void Dispose() override;

    CombatController& BattleController() const { return *mBattle; }
    const CombatInitParams& InitParams() const { return mInitParams; }
    const std::vector<WeakRef<Ship>>& AllShips() const { return mAllShips; }
    Ship* GetShipFromId(uint32_t id) const;  // `id` is the server's number; null if the ship no longer exists
    BattleMusic& Music() const { return *mMusic; }
    BattleOrders& Orders() const { return *mOrders; }
    const BaseWalls& Walls() const { return *mWalls; }
    const BattleArea& Area() const { return *mArea; }
    BattleRadar& Radar() const { return *mRadar; }

    bool IsBattle() const override { return true; }
    void ScrollTo(const Vector2& place);
    void ScrollToShip(Ship& ship);  // also follows the ship until the player moves the camera
    bool OnShipAction(Ship& ship, ACTION_TYPE action) override;
    bool OnBuildingAction(const ControlledEntity& building, ACTION_TYPE action) override;
    const ICombatEntity* FindEntity(uint32_t id) const override;
    const SceneBackground& Space() const override { return Background(); }
    bool HideShipArcs() const override;
    bool OnEmptySpaceAction(ACTION_TYPE action) override;
    bool OnLockRemoved() override;
    bool AcceptsNearTouch(const Entity& entity) const override;
    void SetScrollPos(Vector2& position, SceneObject& camera) override;
    void OnCreateControllerObject(ObjectController& object) override;

    // ---- IBattleScene ----
    void Restart() override;
    void ProcessProjectileState(const comms::ProjectileState& state, ShooterSide side) override;
    void ProcessWallState(const comms::BarrierConnection& wall) override;
    void SetParticipantShipsHighlightState(int slot, bool isHighlighted) override;
    bool IsJoiningFleetHighlighted(int slot) const override;
    bool InitShipWarped() const override { return mInitShipWarped; }
protected:
    Surroundings GetSurroundings() const override;
    bool LeaveView() override;
    void OnObjectShown(BaseObject& object, bool isNew) override;
private:
    void OnShipLoaded(Ref<Entity> entity, ObjectController& object, MultiStageCallback* stage);
    void OnProjectileHit(uint32_t id, const Vector2& place);
    bool IsAtBase() const;
    bool IsWatched(uint32_t id) const;
    Projectiles::Seen ShipAt(const Vector2& place) const;
    void CallShipWrap();
    void MarkTargetedBuildings() const;
    void ShowSurroundings();
    bool IsFightSeen() const;
    Rect ShipsArea() const;

    const Ref<CombatController> mBattle;
    const CombatInitParams mInitParams;
    WeakRef<BattleArea> mArea;
    WeakRef<BattleCamera> mBattleCamera;
    WeakRef<BattleMusic> mMusic;
    WeakRef<BattleRadar> mRadar;
    Ref<BattleOrders> mOrders;
    Ref<BattleGestures> mGestures;
    Ref<Projectiles> mProjectiles;
    std::vector<WeakRef<Ship>> mAllShips;
    BattleSpacing mSpacing;
    WeakRef<BaseWalls> mWalls;
    // whether the ships of a participant are highlighted, by the participant's slot in the battle
    std::map<int, bool> mJoiningFleets;
    bool mInitShipWarped = false;
};

}  // namespace qd
