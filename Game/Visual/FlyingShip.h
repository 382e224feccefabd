#pragma once
#include "Game/Visual/ShipHull.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"

namespace qd {

// A hull with burning engines, for whoever shows ships that no server knows of. It must be told where it is in each
// frame.
class FlyingShip : public Disposable {
public:
    struct Look {
        std::string_view Hull;    // such as "rebel_cruiser"
        std::string_view Engine;  // the effect of each nozzle
        std::string_view Viewport;
        float Scale;
        ShipHull::Form Form = ShipHull::Form::BY_SIZE;
    };
    explicit FlyingShip(const Look& look);
    void Dispose() override;
    // Seen from 45 degrees above the plane on which it flies; 0 degrees: to the right.
    void Update(const Vector3& position, float degrees, bool isVisible = true);
    // Lights the hull by the effects around it, in this frame.
    void ReceiveLight() {
        if (mHull) mHull->ReceiveLight();
    }

private:
    struct Engine {
        Vector3 Place;  // on the model
        float Size;     // effects are made for nozzles of 10 units
        FxHandle Fx;
    };
    Ref<ShipHull> mHull;
    std::vector<Engine> mEngines;
    const float mScale;
};

}  // namespace qd
