#pragma once
#include "Game/Controllers/PendingOrder.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Shapes.h"

namespace qd {

// If the server doesn't answer an order quickly, shows a spinner where the player has pressed. There is one object for
// the whole game. Main thread.
class OrderSpinner : public ZelBehaviour {
    DESCRIBED(OrderSpinner, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Spinner);
    DESCRIBED_END
protected:
    void OnCreated() override;
    void OnLateFrame() override;
private:
    void OnPressed(bool isDown);
    void OnOrder(PendingOrder& order);

    WeakRef<PendingOrder> mOrder;
    Vector2 mPlace{};
    double mPressedAt = -1, mOrderedAt = 0;
    bool mHadBase = false;  // whether there was a base when the order was sent; there is none before the login
};

}  // namespace qd
