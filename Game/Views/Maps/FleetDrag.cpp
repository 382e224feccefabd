#include "Game/Views/Maps/FleetDrag.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/Meta/MetaFleet.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

static constexpr Color32 MOVES(0xBD, 0xEE, 0xFF), ATTACKS(0xFF, 0x7A, 0x40), NOWHERE(0xFF, 0xFF, 0xFF, 0x4C);

FleetDrag::FleetDrag(MetaView& view) : mView(view) { mRing->SetVisible(false); }

void FleetDrag::Dispose() {
    End();
    mRoute->Dispose();
    mRing->Dispose();
    Disposable::Dispose();
}

void FleetDrag::Begin(MetaFleet& fleet) {
    End();
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const ProxyFleet* own = fleets ? fleets->GetFleetFromMetaId(fleet.Shown()->Id()) : nullptr;
    if (!own || !InputManager::Inst().LockCurrent()) return;
    doors::Hud::SelectObject(nullptr);
    fleets->SelectFleet(own->Id());
    AudioEngine::PlayBank("uiselectobject");
    mFleet = &fleet;
    mIsRunning = true;
}

void FleetDrag::End() {
    if (!std::exchange(mIsRunning, false)) return;
    mRoute->Hide();
    mRing->SetVisible(false);
    mRing->SetChosen(false);
    InputManager::Inst().UnlockMe(InputManager::Inst().LockedEvent());
}

static Vector2 Finger() { return InputManager::Inst().AbsoluteCurrentPosition(); }

MetaObject* FleetDrag::Target() const {
    MetaObject* touched = mView.FindTouched(Finger());
    return touched == mFleet.Get() ? nullptr : touched;
}

bool FleetDrag::IsCancelledHere() const {
    return mView.FindTouched(Finger()) == mFleet.Get() || Pointer::Shared().LastHit().Object;
}

void FleetDrag::Update(float /*dt*/) {
    constexpr float RING = 0.6f, PLACE = 16, BORDER = 0.08f, SPEED = 2, SECONDS = 0.4f;
    if (!mIsRunning) return;
    if (!mFleet || !mFleet->Shown() || !mFleet->TakesOrders()) return End();
    const MetaObject* target = Target();
    const Vector2 to = target ? target->Pos() : mView.ScreenToGamePos(Finger(), mView.GameCamera());
    Color32 color = mView.ShownController().Geometry().Contains(to) ? MOVES : NOWHERE;
    if (target) color = target->IsFoe() ? ATTACKS : MOVES;
    mRoute->SetColor(color);
    mView.ShowRoute(*mRoute, mFleet->Pos(), to);
    mRing->SetVisible(!IsCancelledHere());
    mRing->SetChosen(target);
    mRing->SetColor(color);
    mRing->Show(mView.ToGroundPlane(to), (target ? target->SeenSize() * RING : PLACE) * mView.InterfaceUnit(),
        mView.InterfaceUnit());
    // The camera moves when the finger comes near the border of the screen.
    const Vector2 screen = mView.GameCamera().TargetSize(),
                  beyond = max(Finger() - screen * (1 - BORDER), Vector2(0))
        + min(Finger() - screen * BORDER, Vector2(0));
    if (beyond != Vector2()) mView.ScrollBy(-beyond * SPEED, Finger(), SECONDS);
}

// Gives the order, unless the finger has ended on the fleet itself or on the HUD.
void FleetDrag::Finish() {
    const Ref<MetaObject> target = Target();
    const Vector2 to = mView.ScreenToGamePos(Finger(), mView.GameCamera());
    const bool isOrder = mFleet && mFleet->TakesOrders() && !IsCancelledHere();
    End();
    if (isOrder && (target || mView.ShownController().Geometry().Contains(to))) mView.Send(target.Get(), to);
}

}  // namespace qd
