#include "Game/UIControllers/System/OrderSpinner.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(OrderSpinner)

static bool HasBase() { return static_cast<bool>(doors::RootView::Base()); }

void OrderSpinner::OnCreated() {
    m_Spinner->SetActive(false);
    Pointer::Shared().OnPressed.Add<&OrderSpinner::OnPressed>(this);
    PendingOrder::OnBegun.Add<&OrderSpinner::OnOrder>(this);
}

void OrderSpinner::OnPressed(bool isDown) {
    constexpr float SAME_PLACE = 40;  // presses that are closer together than this count as presses on the same button
    const Vector2 place = Pointer::Shared().WorldPosition();
    if (isDown && distance(place, mPlace) > SAME_PLACE) mOrder = nullptr;
    if (!mOrder) mPlace = place;
    mPressedAt = World::Current().Now();
}

void OrderSpinner::OnOrder(PendingOrder& order) {
    // If an order is sent within this number of seconds after a press, the press has caused it.
    constexpr double MAX_DELAY = 0.2;
    const double now = World::Current().Now();
    if (mPressedAt < 0 || now > mPressedAt + MAX_DELAY || (mOrder && mOrder->IsWaiting())) return;
    mOrder = &order;
    mOrderedAt = now;
    mHadBase = HasBase();
}

// Shows the spinner after a short delay, since most answers come sooner.
void OrderSpinner::OnLateFrame() {
    constexpr double DELAY = 0.7;  // seconds
    // the spinner is moved towards the middle of the screen, so that it doesn't cover the button's text
    constexpr float OFFSET = 38;
    // the Back key may have closed the dialog for which the order was sent
    if (Input::Shared().WasKeyPressed(KeyCode::ESCAPE)) mOrder = nullptr;
    const bool isLate = mOrder && mOrder->IsWaiting()
        && World::Current().Now() > mOrderedAt + DELAY
        // if the base has been removed since the order, no answer will come
        && !doors::Hud::IsLoadingScreenActive() && HasBase() == mHadBase;
    if (isLate && !m_Spinner->IsActive())
        m_Spinner->SetPosition({mPlace.x, mPlace.y + (mPlace.y > 0 ? -OFFSET : OFFSET), m_Spinner->Position().z});
    m_Spinner->SetActive(isLate);
}

}  // namespace qd
