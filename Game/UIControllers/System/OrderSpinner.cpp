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
    constexpr float SAME_PLACE = 40;  // presses that are nearer to each other are for the same thing
    const Vector2 place = Pointer::Shared().WorldPosition();
    if (isDown && distance(place, mPlace) > SAME_PLACE) mOrder = nullptr;
    if (!mOrder) mPlace = place;
    mPressedAt = World::Current().Now();
}

void OrderSpinner::OnOrder(PendingOrder& order) {
    constexpr double MAX_DELAY = 0.2;  // seconds; a later order wasn't given by that press
    const double now = World::Current().Now();
    if (mPressedAt < 0 || now > mPressedAt + MAX_DELAY || (mOrder && mOrder->IsWaiting())) return;
    mOrder = &order;
    mOrderedAt = now;
    mHadBase = HasBase();
}

// The spinner appears only after a moment, as most answers come sooner.
void OrderSpinner::OnLateFrame() {
    constexpr double DELAY = 0.7;  // seconds
    constexpr float OFFSET = 38;   // towards the middle of the screen, so that it doesn't cover the text of a button
    if (Input::Shared().WasKeyPressed(KeyCode::ESCAPE)) mOrder = nullptr;  // the key may close the dialog of the order
    const bool isLate = mOrder && mOrder->IsWaiting() && World::Current().Now() > mOrderedAt + DELAY
        && !doors::Hud::IsLoadingScreenActive() && HasBase() == mHadBase;  // else the connection is lost
    if (isLate && !m_Spinner->IsActive())
        m_Spinner->SetPosition({mPlace.x, mPlace.y + (mPlace.y > 0 ? -OFFSET : OFFSET), m_Spinner->Position().z});
    m_Spinner->SetActive(isLate);
}

}  // namespace qd
