#pragma once
#include "Game/Comms/Combat/ToldStates.h"
#include "Game/Test/Scenes/SceneStage.h"
#include "Game/Views/Battle/CombatView.h"
#include <map>

namespace qd {

// A battle in which nobody fights: its ships are where the components say, and as whole.
class BattleStage : public SceneStage {
public:
    BattleStage(bool isAtBase, int map);
    void Dispose() override;
    CombatView& View() const override { return *mView; }
    void Update(float dt) override;

    struct ShipState {
        std::string Type = {};                // its definition
        std::vector<std::string> Parts = {};  // those of what it has fitted
        Vector2 Place{0}, Forward{1, 0};      // on the display
        float Health = 1, Shield = 1;
        bool IsOwn = true, IsHidden = false;  // behind its phase screen
    };
    uint32_t AddShip();  // its number in the battle
    void SetShip(uint32_t ship, const ShipState& state);
    void RemoveShip(uint32_t ship);

private:
    void TellState();
    struct Known {
        ShipState State;
        bool IsTold = false, HasScreen = false;
    };
    std::map<uint32_t, Known> mShips;
    const Ref<ToldStates> mStates;
    Ref<CombatController> mBattle;
    Ref<CombatView> mView;
    const bool mIsAtBase;
    const int mMap;
    uint32_t mNextShip = 1, mTime = 0;
    float mUntilNext = 0;
};

}  // namespace qd
