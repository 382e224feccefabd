#pragma once
#include "Game/Comms/Combat/FakeBattleStates.h"
#include "Game/Test/Scenes/SceneStage.h"
#include "Game/Views/Battle/CombatView.h"
#include <map>

namespace qd {

// A battle in which the ships don't fight. The components of a scene set the positions of the ships, and how damaged
// they look.
class BattleStage : public SceneStage {
public:
    BattleStage(bool isAtBase, int map);
    void Dispose() override;
    CombatView& View() const override { return *mView; }
    void Update(float dt) override;

    struct ShipState {
        std::string Type = {};
        std::vector<std::string> Parts = {};
        Vector2 Place{0}, Forward{1, 0};  // the ship's position and heading on the display
        float Health = 1, Shield = 1;
        bool IsOwn = true, IsHidden = false;  // `IsHidden`: the ship's phase screen, a second shield, is on
    };
    uint32_t AddShip();
    void SetShip(uint32_t ship, const ShipState& state);
    void RemoveShip(uint32_t ship);

private:
    void AddState();
    struct Known {
        ShipState State;
        bool IsTold = false, HasScreen = false;
    };
    std::map<uint32_t, Known> mShips;
    const Ref<FakeBattleStates> mStates;
    Ref<CombatController> mBattle;
    Ref<CombatView> mView;
    const bool mIsAtBase;
    const int mMap;
    uint32_t mNextShip = 1, mTime = 0;
    float mUntilNext = 0;
};

}  // namespace qd
