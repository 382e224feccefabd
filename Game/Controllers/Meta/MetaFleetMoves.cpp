// The flights and warps of a fleet, and how long each takes.
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

// ---- Position ----

Vector2 MetaFleetController::Pos() const { return mMotion.PosAt(TimeManager::GetTimeSeconds()); }

Vector2 MetaFleetController::PosIn(float seconds) const {
    return mMotion.PosAt(TimeManager::GetTimeSeconds() + static_cast<double>(seconds));
}

float MetaFleetController::DisplayRotation() const { return mMotion.FacingAt(TimeManager::GetTimeSeconds()); }

bool MetaFleetController::IsMoving() const { return !mMotion.IsOver(TimeManager::GetTimeSeconds()); }

// True only on a planet's map: elsewhere the cast gives null, so there is no base to compare with.
// A fleet that has already arrived doesn't count, because IsMoving() is false by then. The course
// needn't end exactly on the base: an end 1.5 away counts, one exactly 2 away doesn't.
bool MetaFleetController::FliesHome() const {
    constexpr float SAME_PLACE = 2;
    const auto* planet = dynamic_cast<const PlanetController*>(Controller().Get());
    const Ref<MetaObjectController> home = planet ? planet->PlayerBaseController.Hold() : nullptr;
    return home && IsMoving() && distance(EndPos(), home->Pos()) < SAME_PLACE;
}

void MetaFleetController::SetPos(Vector2 pos) {
    mMotion.PlaceAt(pos);
    OnPosChanged.Raise(pos);
}

bool MetaFleetController::OnUpdate(float deltaTime) {
    MetaObjectController::OnUpdate(deltaTime);
    // Checked again here, because an event handler may have disposed the fleet during the base
    // class's update.
    if (mIsSelected && !IsDisposed()) CalculateCanJump();
    // True means that no motion is left to follow. SetMove, DriftIfWreck and ResponseOnFleetIdle
    // therefore call RegisterForUpdate again.
    return IsDisposed() || mMotion.IsStill(TimeManager::GetTimeSeconds());
}

// Writes whether the fleet can jump to the place that the player has tapped. The place must be far enough away.
void MetaFleetController::CalculateCanJump() const {
    // Each early return leaves "canJump" at its last value instead of setting it to 0.
    if (!IsOwnedByLocalPlayer() || doors::RootView::CurrentViewType() != ViewType::Sector
        || !Controller()->IsSectorMap())
        return;
    const Context* component = HasAbility("jumpBoost");
    if (!component) return;
    const float distance = Controller()->Geometry().Distance(Pos(), doors::Hud::GetContextMenuTargetPoint());
    // The distance must exceed the minimum: with a minimum of 100, a tap at 100 gives 0 and one at
    // 101 gives 1.
    Context::Root().SetItem(
        "meta.contextMenu.canJump", distance > component->GetValueOrElse("jumpBoost_minJumpRange", 0.f) ? 1 : 0);
}

void MetaFleetController::ResponseOnFleetMoved(LineSubject, int x, int y, float facing) {
    // Set before SetPos, whose event lets handlers read the new facing.
    mMotion.Face(facing);
    SetPos({x, y});
}

void MetaFleetController::ResponseOnFleetIdle(LineSubject, int x, int y, float facing) {
    const double now = TimeManager::GetTimeSeconds();
    mMotion.TurnTo(facing, now);
    mMotion.Arrive({x, y}, now);
    DriftIfWreck();
    EndFlight();
    OnPosChanged.Raise(Pos());
    // If the fleet has a target, a fight may begin now. So the state `Peace` begins two seconds later.
    if (IsOwnedByLocalPlayer()) OnPeaceStateChange.Raise(PeaceState::Peace, Target() ? 2.f : 0.f);
    // Must follow the peace event. It forgets the target, and without a target the delay above
    // would be 0 instead of 2 seconds.
    ResetState();
    SetAggregateTime(0);
    RegisterForUpdate();
}

void MetaFleetController::ResponseOnInstanceMove(
    LineSubject, int x, int y, int endX, int endY, float progress, float duration, float orderTime) {
    // Forgotten before SetMove looks at the target, so leaving a hostile fleet alone by a plain
    // move raises `Peace` at once.
    ForgetTarget();
    SetMove({x, y}, {endX, endY}, progress, duration / 1000);
    SetAggregateTime(orderTime);
}

void MetaFleetController::ResponseOnInstanceIntercept(LineSubject, Text target, SkippedToken, int x, int y, int endX,
    int endY, float progress, float duration, float orderTime) {
    SetMove({x, y}, {endX, endY}, progress, duration / 1000);
    // Must follow SetMove, which forgets the current target through ResetState and would drop the
    // new one too.
    SetTarget(target);
    SetAggregateTime(orderTime);
}

void MetaFleetController::SetMove(Vector2 from, Vector2 to, float progress, float seconds) {
    if (IsOwnedByLocalPlayer() && !IsHostile(Target())) OnPeaceStateChange.Raise(PeaceState::Peace, 0);
    EndFlight();
    ResetState();
    // After ResetState, which sets the state to idle.
    SetActivityState(ACTIVITY_MOVE);
    mMotion.Fly(Controller()->Geometry(), from, to, progress, seconds, TimeManager::GetTimeSeconds());
    // Takes the same progress and seconds as the motion, so both run in step.
    mActivity.Start(seconds, progress, nullptr);
    RegisterForUpdate();
    OnPosChanged.Raise(Pos());
    OnMove.Raise(from, to);
}

void MetaFleetController::ResetState() {
    ForgetTarget();  // first, so that event handlers for the other changes don't find the old target any more
    SetActivityState(ACTIVITY_IDLE);
    if (mJoin.IsRunning()) mJoin.Stop();
}

void MetaFleetController::EndFlight() {
    if (mActivity.IsRunning()) mActivity.Stop();
    WarpDest.Set(0);
}

// Keeps the target and the activity state; the callers set the state themselves.
void MetaFleetController::StayWhereItIs() {
    mMotion.Stop(TimeManager::GetTimeSeconds());
    EndFlight();
}

void MetaFleetController::DriftIfWreck() {
    const double now = TimeManager::GetTimeSeconds();
    const bool isWreck = Health() == 0 && IsOwnedByNobody();
    // Repeated messages about a drifting wreck end here, so its drift isn't started anew.
    if (isWreck == mMotion.IsDrifting()) return;
    // No longer a wreck: it keeps the facing that it has reached by now.
    if (!isWreck) return mMotion.Face(mMotion.FacingAt(now));
    mMotion.DriftForever(now);
    RegisterForUpdate();
}

// ---- Warps ----

void MetaFleetController::ResponseOnInstanceWarpOut(LineSubject, int destination, float progress, float duration,
    float orderTime, SkippedToken, int look, int isUninterruptable) {
    constexpr float WARP_FADE_TIME = 0.5f;  // Seconds. The fleet disappears this long before the warp ends.
    const float seconds = duration / 1000;
    StayWhereItIs();
    // Set before the state, since IsBeyondRecall() reads both.
    mIsWarpUninterruptable = isUninterruptable != 0;
    SetActivityState(ACTIVITY_WARP);
    // After StayWhereItIs, which resets the destination to 0.
    WarpDest.Set(destination);
    const auto fade = New<ProgressProcess>();
    if (IsOwnedByLocalPlayer()) fade->InvInterval = 0;
    // A duration of 8000 is 8 seconds, so this countdown lasts 7.5 and then sets WarpDest back to
    // 0.
    mActivity.Start(
        fade, seconds - WARP_FADE_TIME, progress, Call::Make<&MetaFleetController::OnPreWarpComplete>(this));
    // Before the return below, so that the player's escorts get their time too.
    SetAggregateTime(orderTime);
    // An escort warps together with the fleet that it escorts, and has no warp of its own.
    if (EscortState() != 0 && !IsEscortTarget()) return;
    Controller()->Warps().OnFleetWarpOut(*this, progress, seconds, look, isUninterruptable != 0);
}

void MetaFleetController::ResponseOnInstanceWarpWait(LineSubject, SkippedToken, SkippedToken, float orderTime) {
    StayWhereItIs();
    SetActivityState(ACTIVITY_WARP);
    SetAggregateTime(orderTime);
}

// ---- Remaining time ----

// Shows the time until the fleet has done everything that the player has ordered.
void MetaFleetController::SetAggregateTime(float seconds) {
    // A time of 0 can replace a current one, but changes nothing while RemainingTime() is
    // negative.
    if (IsOwnedByLocalPlayer() && (seconds > 0 || RemainingTime() >= 0)) SetTimer(seconds);
}

void MetaFleetController::CoolDown(Countdown& cooldown, float remaining, float duration) {
    // `remaining` is a fraction, while the countdown wants the part that is done. With 0.25 and
    // 60000, a countdown of 60 seconds starts at 0.75 and has 15 seconds left.
    cooldown.Start(duration / 1000, 1 - remaining, Call::Make<&MetaFleetController::OnCooldownOver>(this));
}

void MetaFleetController::ResponseOnInstanceRecallWait(LineSubject, float remaining, float duration) {
    if (remaining > 0)
        return mRecallWait.Start(
            duration / 1000, 1 - remaining, Call::Make<&MetaFleetController::TriggerContextMenuStateChange>(this));
    if (!mRecallWait.IsRunning()) return;
    // Stopped before the menu is refreshed, so that IsRecallLock() is already false then.
    mRecallWait.Stop();
    TriggerContextMenuStateChange();
}

}  // namespace qd
