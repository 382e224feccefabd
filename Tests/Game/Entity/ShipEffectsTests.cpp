/*
 * Tests that a ship shows more fires as its health falls and loses them again when it is repaired.
 */
#include "Game/Entity/Combat/ShipEffects.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Tests/Support/GfxStage.h"

namespace qd {

TEST(ShipEffects, ARepairedShipStopsBurning) {
    constexpr std::string_view FIRE = R"({"components": [{"is": "FxParams", "Params": {"EventsTime": 100000}}]})";
    const World scene;
    const GfxStage stage({{"GameAssets/FX/ships/burning.template", std::string(FIRE)},
        {"GameAssets/FX/ships/smoking.template", std::string(FIRE)}});
    ShipEffects effects;
    effects.Init(std::vector<Vector3>(3));
    // With three places for fires, health 0.7 must give one fire both on the way down and on the
    // way up.
    for (const auto& [health, fires] : {std::pair(0.7f, 1u), {0.2f, 3u}, {0.52f, 2u}, {0.7f, 1u}, {1.f, 0u}}) {
        effects.Update({}, {1, 0, 0, 0}, 20, health);
        FxManager::Inst().Update(0.01f);
        EXPECT_EQ(FxManager::Inst().GetNumObjects(), fires) << health;
    }
    FxManager::RecreateSingleton();
}

}  // namespace qd
