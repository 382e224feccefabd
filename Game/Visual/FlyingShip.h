#pragma once
#include "Game/Visual/ShipHull.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"

namespace qd {

// A hull with burning engines, for ships that no server controls. `Update` must be called in each frame.
class FlyingShip : public Disposable {
public:
    struct Look {
        std::string_view Hull;    // such as "rebel_cruiser"
        std::string_view Engine;  // the name of the effect that burns in each nozzle
        std::string_view Viewport;
        float Scale;
        ShipHull::Form Form = ShipHull::Form::BY_SIZE;
    };
    explicit FlyingShip(const Look& look);
    void Dispose() override;
    // `degrees` is the ship's heading: 0 is to the right, 90 is up the screen.
    void Update(const Vector3& position, float degrees, bool isVisible = true);
    // Lets nearby effects light the hull in this frame.
    void ReceiveLight() {
        if (mHull) mHull->ReceiveLight();
    }

private:
    struct Engine {
        Vector3 Place;  // on the model
        float Size;     // 1 for a nozzle with a radius of 10 units
        FxHandle Fx;
    };
    Ref<ShipHull> mHull;
    std::vector<Engine> mEngines;
    const float mScale;
};

}  // namespace qd
