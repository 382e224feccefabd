#include "Game/UIControllers/System/OrderMark.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(OrderMark)

static bool HasBase() { return static_cast<bool>(doors::RootView::Base()); }

void OrderMark::OnCreated() {
    m_Mark->SetActive(false);
    Pointer::Shared().OnPressed.Add<&OrderMark::OnPressed>(this);
    PendingOrder::OnBegun.Add<&OrderMark::OnOrder>(this);
}

void OrderMark::OnPressed(bool isDown) {
    constexpr float SAME_PLACE = 40;  // presses that are nearer to each other are for the same thing
    const Vector2 place = Pointer::Shared().WorldPosition();
    if (isDown && distance(place, mPlace) > SAME_PLACE) mOrder = nullptr;
    if (!mOrder) mPlace = place;
    mPressedAt = World::Current().Now();
}

void OrderMark::OnOrder(PendingOrder& order) {
    constexpr double AT_ONCE = 0.2;  // seconds; a later order doesn't come of that press
    const double now = World::Current().Now();
    if (mPressedAt < 0 || now > mPressedAt + AT_ONCE || (mOrder && mOrder->IsWaiting())) return;
    mOrder = &order;
    mOrderedAt = now;
    mHadBase = HasBase();
}

// The mark appears only after a moment, as most answers come sooner.
void OrderMark::OnLateFrame() {
    constexpr double USUAL = 0.7;  // seconds
    constexpr float ASIDE = 38;    // towards the middle of the screen: the words of a button stay to be read
    if (Input::Shared().WasKeyPressed(KeyCode::ESCAPE)) mOrder = nullptr;  // the key may close the dialog of the order
    const bool isLate = mOrder && mOrder->IsWaiting() && World::Current().Now() > mOrderedAt + USUAL
        && !doors::Hud::IsLoadingScreenActive() && HasBase() == mHadBase;  // else the connection is lost
    if (isLate && !m_Mark->IsActive())
        m_Mark->SetPosition({mPlace.x, mPlace.y + (mPlace.y > 0 ? -ASIDE : ASIDE), m_Mark->Position().z});
    m_Mark->SetActive(isLate);
}

}  // namespace qd
