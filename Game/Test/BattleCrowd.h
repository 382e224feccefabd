#pragma once
#include "Game/Visual/FlyingShip.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include "Lib/Engine/Graphics/GfxText.h"

namespace qd {

class GfxRenderAction;

// The largest battle that the game must draw without delays. The scene `SmallerBattleCrowd` has fewer shots. `./run
// --scene BattleCrowd` starts this one.
class BattleCrowd : public ZelBehaviour {
    DESCRIBED(BattleCrowd, ZelBehaviour)
public:
    FIELD(int, m_Ships) = 200;
    FIELD(int, m_Beams) = 60;
    FIELD(int, m_Shots) = 2000;
    DESCRIBED_END
protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnZelDestroy() override;

private:
    struct Ship {
        Ref<FlyingShip> Shown;
        Vector2 Place;
        float Degrees, Turn;  // the ship's direction, and how many degrees it turns in a second
        Ref<GfxText> Name;
        Ref<GfxShape> Back, Health, Shield;
    };
    struct Beam {
        const Ship &From, &To;
        std::vector<Ref<GfxShape>> Strokes;
    };
    void AddShip(size_t number);
    void Move(Ship& ship, float dt) const;
    void Shoot();

    WeakRef<GfxRenderAction> mPass;
    std::vector<Ship> mShips;
    std::vector<Beam> mBeams;
    std::vector<FxHandle> mShots;
    float mTime = 0;
};
class SmallerBattleCrowd : public BattleCrowd {
    DESCRIBED(SmallerBattleCrowd, BattleCrowd)
    DESCRIBED_END
public:
    SmallerBattleCrowd() { m_Shots = 300; }
};

}  // namespace qd
