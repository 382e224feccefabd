#include "Game/UIControllers/ContextMenu/MenuOnMap.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/UIManagement/HudObstacle.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

// `LONG_AGO` is a time before the game has started. For `MEMORY` seconds, the menu's earlier places are kept.
static constexpr double LONG_AGO = -1000, MEMORY = 1;

void MenuOnMap::FindNewPlace() {
    Forget();
    mPast.clear();
    mPointerAtStart = Pointer::Shared().WorldPosition();
    mOpenedAt = TimeManager::GetTimeSeconds();
    mMovedAt = mMovesUntil = LONG_AGO;
}

const MenuOnMap::Parts& MenuOnMap::Follow(
    const Rect& target, const ControlledEntity* shown, const RoomForMenu::Extent& extent) {
    // - `SPEED`: the higher this value is, the faster the menu moves to a new place
    // - `SETTLES`: how many seconds this movement takes
    // - `APPEARS`: for how many seconds the menu counts as new after it has opened
    // - `HIDDEN`: if the menu wasn't shown for this many seconds, a dialog has hidden it
    // - `DRIFTS`: a speed of the map, in units a second; if the map moves faster, the player can't hit the buttons, so
    //   the menu may move, too
    constexpr float SPEED = 12, SETTLES = 0.4f, APPEARS = 0.3f, HIDDEN = 0.3f, DRIFTS = 40;
    const ISceneView& view = *ISceneView::Current();
    const double now = TimeManager::GetTimeSeconds();
    const bool isNew = now < mOpenedAt + APPEARS, hasPointerMoved = HasPointerMoved(now);
    // When the camera has arrived at the target, the menu looks for a new place, unless the pointer is over a button
    // that the player may be about to press. On a touch screen the pointer stays where the last tap was, so it only
    // counts if it has moved since the menu opened.
    const bool isPointedAt = mPlace && mPointer != mPointerAtStart && IsPointerOver(*mPlace);
    if (std::exchange(mWasGliding, view.GetScrollCamera()->IsLerping()) && !mWasGliding && !isPointedAt) Forget();
    const Vector2 carried = Carried(view, shown, target.Center());
    // A dialog that hid the menu has just closed. The menu moves to its right place at once, before the player presses
    // a button.
    if (!mPast.empty() && World::Current().Now() > mPast.back().Since + HIDDEN) {
        if (length(carried) >= MisclickGuard::MIN_MOVE || (mPlace && HasToMove(target, now))) Forget();
        mPast.clear();
        mMovedAt = now;
    }
    const bool hasChanged = std::exchange(mRoom.Menu, extent) != extent;
    if (!mPlace || hasChanged || TimeManager::TimeFifthSecondPassed) FindOthers();
    if (!mPlace) {
        mRoom.Choose(mSide, true, target, PredictTargetPath(shown));
        mPlace = mRoom.NameAndButtonsAt(mSide, target);
        mFit = FitOf(*mPlace, target);
    } else {
        mPlace->Name += carried;
        mPlace->Buttons += carried;
        if (length(carried) > DRIFTS * TimeManager::GetDt() || (hasChanged && isNew)) {
            mMovesUntil = now + SETTLES;
        } else if (now >= mMovesUntil && !hasPointerMoved && HasToMove(target, now)) {
            mMovesUntil = now + SETTLES;
            mMovedAt = now;
        }
    }
    if (now < mMovesUntil) {
        const RoomForMenu::Side before = mSide;
        mRoom.Choose(mSide, false, target, PredictTargetPath(shown));
        if (mSide != before) mMovedAt = now;
        const Parts goal = mRoom.NameAndButtonsAt(mSide, target);
        const float step = isNew ? 1
                                 // a new menu is placed at once, an older one moves smoothly
                                 : std::min(TimeManager::GetDt() * SPEED, 1.f);
        mPlace->Name += (goal.Name - mPlace->Name) * step;
        mPlace->Buttons += (goal.Buttons - mPlace->Buttons) * step;
        mFit = FitOf(goal, target);
    }
    NotePlace();
    return *mPlace;
}

void MenuOnMap::NotePlace() {
    const double now = World::Current().Now();  // `MisclickGuard` uses this clock for presses
    // a player who drags the map sees how the buttons move, so earlier places don't matter
    if (InputManager::Inst().NumberOfFingersDown() > 0) mPast.clear();
    const auto later = std::ranges::find_if(mPast, [&](const Past& past) { return past.Since > now - MEMORY; });
    if (later != mPast.begin()) mPast.erase(mPast.begin(), later - 1);
    mPast.push_back({*mPlace, now});
}

const MenuOnMap::Parts* MenuOnMap::Return() {
    const double seen = MisclickGuard::DecidedAt();
    const auto later = std::ranges::find_if(mPast, [&](const Past& past) { return past.Since > seen; });
    if (!mPlace || later == mPast.begin()) return nullptr;
    const Parts& then = (later - 1)->Place;
    if (distance(then.Buttons, mPlace->Buttons) < MisclickGuard::MIN_MOVE || !IsPointerOver(then)) return nullptr;
    mPlace = then;
    mMovedAt = mMovesUntil = LONG_AGO;
    return &*mPlace;
}

// ---- Whether the menu has to move ----

MenuOnMap::Fit MenuOnMap::FitOf(const Parts& parts, const Rect& target) const {
    Fit fit{.Hidden = 0, .Apart = 1e9f, .Outside = 0};
    for (const Rect& area : mRoom.AreasOf(parts)) {
        if (area.width <= 0) continue;
        const Rect both = area.Intersection(target);
        fit.Hidden += both.width * both.height / std::max(target.width * target.height, 1.f);
        const Vector2 gap = max(max(area.Min() - target.Max(), target.Min() - area.Max()), Vector2(0));
        fit.Apart = std::min(fit.Apart, length(gap));
        const Vector2 outside = max(max(area.Max(), -area.Min()) - mRoom.Menu.HalfScreen, Vector2(0));
        fit.Outside = std::max({fit.Outside, outside.x, outside.y});
    }
    return fit;
}

// Whether the menu must move because its place has become much worse. A menu that covers its target stays for some
// time, since the player needs the buttons more than the view of the target.
bool MenuOnMap::HasToMove(const Rect& target, double now) const {
    // `HIDDEN`, `APART` and `OUTSIDE` say by how much the values of `Fit` may grow before the menu has to move. A menu
    // that covers its target stays for `DECIDES` seconds.
    constexpr float HIDDEN = 0.3f, APART = 150, OUTSIDE = 4, DECIDES = 15;
    const Fit fit = FitOf(*mPlace, target);
    return (fit.Hidden > mFit.Hidden + HIDDEN && now > std::max(mOpenedAt, mMovedAt) + DECIDES)
        || fit.Apart > mFit.Apart + APART || fit.Outside > mFit.Outside + OUTSIDE;
}

bool MenuOnMap::IsPointerOver(const Parts& parts) const {
    const Vector2 place = Pointer::Shared().WorldPosition();
    const auto areas = mRoom.AreasOf(parts);
    return areas[1].Contains(place) || areas[2].Contains(place);
}

// Whether the pointer has just moved. The player may be about to press a button, so the menu must not move now.
bool MenuOnMap::HasPointerMoved(double now) {
    constexpr double REACTION = 0.7;  // seconds
    const Vector2 place = Pointer::Shared().WorldPosition();
    if (std::exchange(mPointer, place) != place) mPointerMovedAt = now;
    return now < mPointerMovedAt + REACTION;
}

// ---- Movements of the map and of the target ----

// How far the menu must move in this frame to stay at the same place of the map.
Vector2 MenuOnMap::Carried(const ISceneView& view, const ControlledEntity* shown, const Vector2& middle) {
    const bool isFollowed = shown && view.GetScrollCamera()->FollowTarget() == shown;
    if (isFollowed || !mPlace) mGround = shown ? shown->Pos() : mMenu.ContextMenuTargetPoint();
    const Vector2 seen = isFollowed
        ? middle
        : Vector2(WidgetHelper::WidgetScreenSpaceToWorld({view.OnScreen(mGround).value_or(Vector2()), 0}));
    const Vector2 way = seen - std::exchange(mGroundSeen, seen);
    const bool wasFollowed = std::exchange(mIsFollowed, isFollowed);
    return wasFollowed != isFollowed || (isFollowed && !mWasGliding) ? Vector2() : way;
}

// Where the target will be on the screen in the next seconds, relative to its present place. A fleet doesn't fly in a
// straight line, since it must go around bases.
RoomForMenu::Flight MenuOnMap::PredictTargetPath(const ControlledEntity* shown) {
    constexpr float DECIDES = 15;  // how many seconds the player may take to decide
    constexpr int STEPS = 5;
    mFlight.clear();
    const auto* object = dynamic_cast<const MetaObject*>(shown);
    const auto* fleet = object ? dynamic_cast<const MetaFleetController*>(object->Shown()) : nullptr;
    const MetaView* map = MetaView::Current();
    if (!map || !fleet || !fleet->IsMoving() || mIsFollowed) return {};
    for (int i = 1; i <= STEPS; ++i) mFlight.push_back(fleet->PosIn(DECIDES * static_cast<float>(i) / STEPS));
    map->RouteAroundOthers(*object, mFlight, fleet->EndPos());
    const Vector2 from = object->Pos();
    const auto onScreen = [&](const Vector2& place) {
        return Vector2(WidgetHelper::WorldToWidgetPosition({map->ToDisplayPos(place), 0}));
    };
    for (Vector2& place : mFlight) place = onScreen(from + map->ShortestWay(from, place)) - onScreen(from);
    return mFlight;
}

void MenuOnMap::FindOthers() {
    mRoom.Obstacles.clear();
    mRoom.Routes.clear();
    HudObstacle::AddAllVisible(mRoom.Obstacles, &mMenu.Object());
    AddRoute();
}

// Keeps the menu from covering the middle of the route on the map. The player needs to see how long the route is.
void MenuOnMap::AddRoute() {
    constexpr Vector2 SPOT(16);
    constexpr int SPOTS = 20;
    const MetaView* map = MetaView::Current();
    for (int i = SPOTS / 4; i <= SPOTS * 3 / 4; ++i) {
        const std::optional<Vector2> place = map ? map->PointOfPreview(static_cast<float>(i) / SPOTS) : std::nullopt;
        if (!place) return;
        const Vector2 seen(WidgetHelper::WorldToWidgetPosition({*place, 0}));
        mRoom.Routes.push_back(Rect::Between(seen - SPOT, seen + SPOT));
    }
}

}  // namespace qd
