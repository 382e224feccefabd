#pragma once
#include "Game/Controllers/PendingOrder.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Shapes.h"

namespace qd {

// Shows a spinner where the player has pressed, while the order that this press has given waits for the server's
// answer. It hides when the answer comes, or when the player presses elsewhere. There is one for the whole game. Main
// thread.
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
    bool mHadBase = false;  // whether there was a base when the order was given: before the login there is none
};

}  // namespace qd
