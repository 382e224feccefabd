#include "Lib/Engine/Entity/InputMode.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Device/Device.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

static constexpr int CANDIDATES_MAX = 6;  // the maximum number of entities whose distances are compared
static constexpr float MOUSE_SHIP_DISTANCE = 50, FINGER_SHIP_INCHES = 0.6f;

void Normal::Init() {
    Scheduler::Inst().Register(this);
    InputManager::Inst().Register(this);
    InputManager::Inst().RegisterKeyboard(this);
}

// ---- The pointer ----

Entity* Normal::InputCurrentTarget() const { return mFocus.empty() ? nullptr : mFocus.back().Get(); }

bool Normal::OnUpdate(float) {
    Entity* root = EntityManager::Inst().EntityRoot();
    if (IsDisposed() || !root) return IsDisposed();
    Entity* next = root->FindAt(InputManager::Inst().AbsoluteCurrentPosition());
    if (next != InputCurrentTarget()) SwitchFocus(next);
    return false;
}

void Normal::SwitchFocus(Entity* next) {
    std::vector<LiveRef<Entity>> chain;
    for (Entity* entity = next; entity; entity = entity->Parent()) chain.emplace(chain.begin(), entity);
    const auto isSame = [](const LiveRef<Entity>& a, const LiveRef<Entity>& b) { return a.Get() == b.Get(); };
    const auto [oldEnd, newEnd] = std::mismatch(mFocus.begin(), mFocus.end(), chain.begin(), chain.end(), isSame);
    const std::vector<LiveRef<Entity>> left(oldEnd, mFocus.end()), entered(newEnd, chain.end());
    mFocus = std::move(chain);
    for (const LiveRef<Entity>& entity : left)
        if (entity.Get() && entity.Get()->HasEvents()) entity.Get()->OnLeave();
    for (auto entity = entered.rbegin(); entity != entered.rend(); ++entity)
        if (entity->Get()) entity->Get()->OnEnter();
}

void Normal::OnMove() {
    ISceneView* view = ISceneView::Current();
    if (view && view->IsMap()) view->OnMove();
}

// ---- Presses ----

void Normal::OnDown() {
    ClearDownTarget();
    const InputManager& input = InputManager::Inst();
    Entity* root = EntityManager::Inst().EntityRoot();
    if (!root) return;
    const Vector2& point = input.AbsoluteDownPosition();
    Entity* target = root->FindAt(point);
    ISceneView* view = ISceneView::Current();
    if (target == root) {  // the player has touched empty space, maybe near an entity
        const bool isNearEnough = input.IsTouchInput() && view && (view->IsMap() || view->IsBattle());
        target = isNearEnough
            ? GetClosest(point, [view](const Entity& entity) { return view->AcceptsNearTouch(entity); })
            : nullptr;
    } else if (target && view && view->IsBattle() && view->AcceptsNearTouch(*target) && view->GetScrollCamera()) {
        // The area of a large ship can cover small ships beside it. So of several touched ships, the one whose middle
        // is nearest is selected.
        const Vector2 place = view->ScreenToGamePos(point, *view->GetScrollCamera()->GameCamera());
        const auto isHit = [&](const Entity& entity) {
            return view->AcceptsNearTouch(entity) && entity.AbsArea().Contains(place);
        };
        if (Entity* nearest = GetClosest(point, isHit)) target = nearest;
    }
    mInputDownTarget = LiveRef(target);
}

Entity* Normal::GetClosest(const Vector2& point, const Entity::Test& test) const {
    const ISceneView* view = ISceneView::Current();
    Entity* root = EntityManager::Inst().EntityRoot();
    const ScrollCamera* camera = view ? view->GetScrollCamera() : nullptr;
    if (!root || !camera || !camera->GameCamera()) return nullptr;
    const Vector2 place = view->ScreenToGamePos(point, *camera->GameCamera());
    const InputManager& input = InputManager::Inst();
    const float shipDistance = input.IsTouchInput() ? Device::Profile().Dpi * FINGER_SHIP_INCHES : MOUSE_SHIP_DISTANCE;
    const std::vector<Entity*> near = root->FindAllInArea(
        place, view->IsBattle() ? shipDistance : input.MetaHitDistInches(), test, CANDIDATES_MAX);
    const auto distanceOf = [&](const Entity* entity) { return distance(entity->Pos(), place); };
    const auto closest = std::ranges::min_element(near, {}, distanceOf);
    return closest == near.end() ? nullptr : *closest;
}

// ---- Actions ----

bool Normal::OnInputChanged(ACTION_TYPE action) {
    if (IsInMaintenance()) return false;
    if (MisclickGuard::IsInputBlocked(nullptr)) return true;
    ISceneView* view = ISceneView::Current();
    if (view && view->IsMap()) {
        if (action == ACTION_TYPE::SelectGroupFromNumber || action == ACTION_TYPE::SelectFleetTab)
            view->ForgetMoveActionOnClick();
        else view->PerformMoveActionIfRequired();
        if (action == ACTION_TYPE::SelectMultiMetaObjects) return view->MultiObjectSelect();
    }
    if (action == ACTION_TYPE::Zoom && InputManager::Inst().NumberOfFingersDown() > 1) ClearDownTarget();
    // While the view has locked the input, presses go to the view and not to entities.
    if (InputManager::Inst().LockedEvent() != this && action != ACTION_TYPE::Zoom)
        if (Entity* target = InputDownTarget(); target && target->OnInputChanged(action)) return true;
    const bool isGoingBack = action == ACTION_TYPE::GoBackDialog;
    if ((isGoingBack || action == ACTION_TYPE::AcceptDialog) && MisclickGuard::IsKeyTooLate()) return true;
    if (ProcessDialogInput(action)) return true;
    if (isGoingBack && OnBackButtonPress()) return true;

    view = ISceneView::Current();  // read again, since a handler may have changed the view
    if (view)
        return view->OnSystemAction(action) || (!view->IgnoreEmptySpaceClick() && view->OnEmptySpaceAction(action));
    if (isGoingBack) CloseCurrentVisibleFullscreenDialog();
    return isGoingBack;
}

bool Normal::OnLockRemoved() {
    if (ISceneView* view = ISceneView::Current()) view->OnLockRemoved();
    return true;
}

std::string Normal::GetDebugInfo() const {
    const Vector2& pointer = InputManager::Inst().AbsoluteCurrentPosition();
    std::string text = "Mouse: " + ToText(pointer.x) + "," + ToText(pointer.y);
    const Entity* entity = InputCurrentTarget();
    if (!entity) return text;
    const Rect area = entity->AbsArea();
    return text + "  Entity: " + entity->Id + "  Rect: " + ToText(area.x) + "," + ToText(area.y) + ","
        + ToText(area.width) + "," + ToText(area.height) + "  Pos: " + ToText(entity->Pos().x) + ","
        + ToText(entity->Pos().y) + "  Depth: " + ToText(entity->Depth());
}

}  // namespace qd
