#include "Game/UIControllers/ContextMenu/ContextMenuPlace.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Hud.h"
#include "Game/Entity/Meta/MetaObject.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/DisplayPart.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Widgets/Intent.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

static constexpr float NAME_HEIGHT = RoomForMenu::NAME_HEIGHT, BUTTONS_HEIGHT = RoomForMenu::BUTTONS_HEIGHT;
static constexpr float LONG_AGO = 1000;  // seconds

void ContextMenuPlace::BeginAnew() {
    mStands.reset();
    mBegan = Pointer::Shared().WorldPosition();
    mAge = 0;
    mFrames = 0;
    mOpensFor = 0;
    mIsOpen = false;
    mSettlesFor = 0;
    mSinceMove = LONG_AGO;
}

std::span<const Rect> ContextMenuPlace::Areas() {
    const Vector3 &name = mMenu.m_Heading->LocalPosition(), &buttons = mMenu.m_Actions->LocalPosition();
    const float half = HalfName();
    mAreas = {Rect{name.x - half, name.y, 2 * half, NAME_HEIGHT},
        Rect{buttons.x - mButtonsReach.x, buttons.y - BUTTONS_HEIGHT, mButtonsReach.x + mButtonsReach.y,
            BUTTONS_HEIGHT}};
    return mAreas;
}

// Of the buttons, and of the area that tells more.
float ContextMenuPlace::HeightBelow() const {
    return BUTTONS_HEIGHT + static_cast<float>(mMenu.InfoPanel->FinalHeight());
}

void ContextMenuPlace::Follow() {
    ICommonView* view = ICommonView::Current();
    const ScrollCamera* scroll = view ? view->GetScrollCamera() : nullptr;
    const InterfaceRoot* root = InterfaceRoot::Of(mMenu.Object());
    if (!scroll || !root) return;
    constexpr Vector2 RING(30, 20), THING(0.62f, 0.5f);
    const ControllerEntities* entities = ControllerEntities::Current();
    const ObjectController* target = mMenu.CurrentContextTarget();
    const ControlledEntity* entity = target && entities ? entities->GetEntityFromController(*target) : nullptr;
    const auto* bookmark = dynamic_cast<const BookmarkController*>(target);
    if (target && !entity && !bookmark) {
        Show(true);
        return StandBesideTab(doors::Hud::TabOf(*target).value_or(Rect{0, 0, 0, 0}));
    }

    std::optional<Rect> seen;
    if (const auto* thing = dynamic_cast<const MetaObject*>(entity)) {  // with its ring
        const Vector2 half = THING * thing->SeenSize() / root->UnitsPerPixel();
        if (const auto pixel = view->OnScreen(thing->Pos())) seen = Rect::Between(*pixel - half, *pixel + half);
    } else if (entity) {
        seen = view->OnScreen(*entity);
    } else {
        const Vector2 place = bookmark ? MapBookmarks::PlaceOf(*bookmark) : mMenu.ContextMenuTargetPoint();
        const Vector2 ring(RING / root->UnitsPerPixel());  // around the place stays to be seen
        if (const auto pixel = view->OnScreen(place)) seen = Rect::Between(*pixel - ring, *pixel + ring);
    }
    if (!seen) return;
    const Vector2 low(WidgetHelper::WidgetScreenSpaceToWorld({seen->Min(), 0}));
    const Vector2 high(WidgetHelper::WidgetScreenSpaceToWorld({seen->Max(), 0}));
    WaitForCamera(*scroll, low);
    const bool isMap = view->IsMap();
    if (isMap) {
        mLastLow = low;
        if (!mIsOpen) mStands.reset();  // what isn't seen yet stands still for nobody
        // the camera has brought the target to another part of the screen
        if (std::exchange(mWasGliding, scroll->IsLerping()) && !mWasGliding && !IsPointedAt()) mStands.reset();
        const Rect area = Rect::Between(low, high);
        const bool isFollowed = entity && scroll->FollowTarget() == entity;
        if (isFollowed) mGround = entity->Pos();  // where it stays once the camera lets go
        const Vector2 ground = isFollowed ? Steady(area.Center()) : GroundOnScreen(*view, entity);
        if (std::exchange(mIsFollowed, isFollowed) != isFollowed) mLastGround = ground;
        // what the camera follows flies nowhere on the screen
        return StandBeside(area, ground, isFollowed ? nullptr : target);
    }
    const Vector2 missing = StandAround(low, high, !entity && !bookmark);
    const bool isAtRest = distance(low, mLastLow) < 0.5f && !scroll->IsLerping();
    mLastLow = low;
    if (!isAtRest || !mNeedsRoom) return;
    mNeedsRoom = false;
    if (length(missing) >= 1) view->ScrollBy(missing / root->UnitsPerPixel(), seen->Center(), 0.3f);
}

void ContextMenuPlace::Show(bool isShown) {
    for (const auto& part : {mMenu.m_Heading, mMenu.m_Actions}) part->SetActive(isShown);
}

// Buttons that fly by with the picture can't be pressed: it opens as the camera comes to rest.
void ContextMenuPlace::WaitForCamera(const ScrollCamera& scroll, const Vector2& low) {
    constexpr int BEGINS = 2, FLIES = 8;                  // frames until the view has decided, and is on its way
    constexpr float SLOW = 60, STEP = 0.5f, LONGEST = 1;  // units a second, units, seconds
    if (mIsOpen) return;
    mOpensFor += TimeManager::GetDt();
    const bool isFlying = distance(low, mLastLow) > std::max(SLOW * TimeManager::GetDt(), STEP)
        && (scroll.IsLerping() || scroll.FollowTarget());
    mIsOpen = ++mFrames > (scroll.IsLerping() ? FLIES : BEGINS) && (!isFlying || mOpensFor > LONGEST);
    Show(mIsOpen);
}

// Around what is seen of the target. Answers how far that would have to move for all of the menu to have room. Where
// there is too little for all, the buttons stand on its foot: its name isn't read on its roof.
// With an empty place the buttons rather stand above it: the view would move them under the finger that has just
// tapped.
Vector2 ContextMenuPlace::StandAround(const Vector2& low, const Vector2& high, bool isEmptyPlace) {
    constexpr float HALF_WIDTH = 160, ANOTHER_BUTTON = 94;  // there are more on the right
    const Vector2 half = InterfaceRoot::Of(mMenu.Object())->Size() * 0.5f;
    const float middle = (low.x + high.x) / 2;
    const float left = mMenu.m_MarginMin.x - half.x + HALF_WIDTH;
    const float right = half.x - mMenu.m_MarginMax.x - HALF_WIDTH - ANOTHER_BUTTON;
    const float x = std::clamp(middle, left, std::max(left, right));

    const float lowest = mMenu.m_MarginMin.y - half.y + HeightBelow();
    const float highest = HighestAt(x) - NAME_HEIGHT;
    const bool isAbove = isEmptyPlace && low.y < lowest;
    const float buttons = std::clamp(isAbove ? high.y + HeightBelow() : low.y, lowest, std::max(lowest, highest));
    const float name = std::clamp(high.y, buttons, std::max(buttons, highest));
    mMenu.m_Actions->SetLocalPosition({x, buttons, 0});
    mMenu.m_Heading->SetLocalPosition({x, name, 0});

    if (isAbove) return {x - middle, 0};
    const float upForButtons = std::max(lowest - low.y, 0.f), roomAbove = highest - high.y;
    return {x - middle, std::min(upForButtons, roomAbove)};
}

// What it tells covers no tab, and the buttons stay where they are once there is something to tell.
void ContextMenuPlace::StandBesideTab(const Rect& tab) {
    constexpr float GAP = 16;
    const Vector2 reach = max(mButtonsReach, Vector2(RoomForMenu::HALF_INFORMATION));
    const Vector2 half = InterfaceRoot::Of(mMenu.Object())->Size() * 0.5f;
    Vector3 place{};
    if (tab.width > 0 && tab.Center().x < 0) {  // those at the lower left have room above them
        place.x = std::max(tab.Center().x, reach.x + GAP - half.x);
        place.y = tab.Max().y + GAP + HeightBelow();
    } else {
        place.x = std::min(tab.x, half.x) - reach.y - GAP;
        const float lowest = mMenu.m_MarginMin.y - half.y + HeightBelow();
        const float highest = HighestAt(place.x) - NAME_HEIGHT;
        place.y = std::clamp(tab.Center().y + BUTTONS_HEIGHT / 2, lowest, std::max(lowest, highest));
    }
    mMenu.m_Actions->SetLocalPosition(place);
    mMenu.m_Heading->SetLocalPosition(place);
}

// Where the name may end whose middle is there: what lies along the upper edge of the screen stays to be read.
float ContextMenuPlace::HighestAt(float x) const {
    constexpr float BESIDE = 4, BELOW = 8;
    const float half = HalfName();
    float highest = InterfaceRoot::Of(mMenu.Object())->Size().y / 2 - mMenu.m_MarginMax.y;
    for (const Rect& part : DisplayPart::Seen())
        if (part.Center().y > 0 && part.x < x + half + BESIDE && part.Max().x > x - half - BESIDE)
            highest = std::min(highest, part.y - BELOW);
    return highest;
}

float ContextMenuPlace::HalfName() const {
    float half = 0;
    for (const auto& line : {mMenu.TitleLabel, mMenu.LevelLabel})
        if (auto* label = line->Object().Get<Label>(); label && !label->ProcessedText().empty())
            half = std::max(half, std::abs(label->PositionOf(0).x));
    return half;
}

// ---- On maps ----

RoomForMenu::Extent ContextMenuPlace::Measure() const {
    return {.HalfName = HalfName(),
        .Reach = mButtonsReach,
        .Information = static_cast<float>(mMenu.InfoPanel->FinalHeight()),
        .HalfScreen = InterfaceRoot::Of(mMenu.Object())->Size() * 0.5f};
}

void ContextMenuPlace::FindOthers() {
    mRoom.Display.clear();
    mRoom.Ways.clear();
    DisplayPart::FindAllSeen(mRoom.Display, &mMenu.Object());
    AddWay();
}

// The player decides by how far it is. Its ends may be covered.
void ContextMenuPlace::AddWay() {
    constexpr Vector2 SPOT(16);
    constexpr int SPOTS = 20;
    const MetaView* map = MetaView::Current();
    for (int i = SPOTS / 4; i <= SPOTS * 3 / 4; ++i) {
        const std::optional<Vector2> place = map ? map->OfferedWayAt(static_cast<float>(i) / SPOTS) : std::nullopt;
        if (!place) return;
        const Vector2 seen(WidgetHelper::WorldToWidgetPosition({*place, 0}));
        mRoom.Ways.push_back(Rect::Between(seen - SPOT, seen + SPOT));
    }
}

// The finger is at its buttons, or at what they tell.
bool ContextMenuPlace::ReachesFor(const Parts& parts) const {
    const Vector2 place = Pointer::Shared().WorldPosition();
    const auto areas = mRoom.AreasOf(parts);
    return areas[1].Contains(place) || areas[2].Contains(place);
}

// Where the tap was that opened it, a finger is seen for ever.
bool ContextMenuPlace::IsPointedAt() const {
    const Vector2 place(mMenu.m_Actions->LocalPosition());
    return Pointer::Shared().WorldPosition() != mBegan && ReachesFor({place, place});
}

// On its way to a button, which stays there then, whatever flies below it.
bool ContextMenuPlace::IsHandNear() {
    constexpr double PRESSES = 0.7;  // seconds
    const Vector2 place = Pointer::Shared().WorldPosition();
    if (std::exchange(mPointer, place) != place) mPointerSince = TimeManager::GetTimeSeconds();
    return TimeManager::GetTimeSeconds() < mPointerSince + PRESSES;
}

// Ships sway as they turn: that moves no menu.
Vector2 ContextMenuPlace::Steady(const Vector2& middle) const {
    constexpr float SWAY = 24;  // units
    return mStands && distance(middle, mLastGround) < SWAY ? mLastGround : middle;
}

// A place of the map that was under the target: as long as the camera rests, it does.
Vector2 ContextMenuPlace::GroundOnScreen(const ICommonView& view, const ControlledEntity* target) {
    if (!mStands) mGround = target ? target->Pos() : mMenu.ContextMenuTargetPoint();
    return Vector2(WidgetHelper::WidgetScreenSpaceToWorld({view.OnScreen(mGround).value_or(Vector2()), 0}));
}

// Where it will be seen while somebody decides, in units of the screen from where it is. It goes round bases.
RoomForMenu::Flight ContextMenuPlace::FindFlight(const ObjectController* target) {
    constexpr float DECIDES = 15;  // seconds
    constexpr int STEPS = 5;
    mFlight.clear();
    const auto* fleet = dynamic_cast<const MetaFleetController*>(target);
    const MetaView* map = MetaView::Current();
    const auto* shown = fleet && map ? dynamic_cast<const MetaObject*>(map->GetEntityFromController(*fleet)) : nullptr;
    if (!shown || !fleet->IsMoving()) return {};
    for (int i = 1; i <= STEPS; ++i) mFlight.push_back(fleet->PosIn(DECIDES * static_cast<float>(i) / STEPS));
    map->GoRound(*shown, mFlight, fleet->EndPos());
    const Vector2 from = shown->Pos();
    const auto onScreen = [&](const Vector2& place) {
        return Vector2(WidgetHelper::WorldToWidgetPosition({map->ToDisplayPos(place), 0}));
    };
    for (Vector2& place : mFlight) place = onScreen(from + map->Way(from, place)) - onScreen(from);
    return mFlight;
}

ContextMenuPlace::Fit ContextMenuPlace::FitOf(const Parts& parts, const Rect& target) const {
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

// What it had to put up with where it came to rest is no reason. Who still decides needs the buttons more than to see
// what they are about.
bool ContextMenuPlace::HasToMove(const Parts& parts, const Rect& target) const {
    constexpr float HIDDEN = 0.3f, APART = 150, OUTSIDE = 4, DECIDES = 15;  // the last: seconds
    const Fit fit = FitOf(parts, target);
    return (fit.Hidden > mFit.Hidden + HIDDEN && std::min(mAge, mSinceMove) > DECIDES) || fit.Apart > mFit.Apart + APART
        || fit.Outside > mFit.Outside + OUTSIDE;
}

// It stands still while its target flies on, or that would carry the buttons away from the hand. Once the two no longer
// look as if they belonged together, it moves, and rests again. The map takes it along.
void ContextMenuPlace::StandBeside(const Rect& target, const Vector2& ground, const ObjectController* flying) {
    constexpr float SPEED = 12, SETTLES = 0.4f, APPEARS = 0.3f, STILL = 0.05f;  // a second; seconds; units
    const float dt = TimeManager::GetDt();
    const bool hasChanged = std::exchange(mRoom.Menu, Measure()) != mRoom.Menu;
    if (!mStands || hasChanged || TimeManager::TimeFifthSecondPassed) FindOthers();
    mAge += dt;
    mSinceMove += dt;
    const bool isHandNear = IsHandNear();
    const Vector2 carried = ground - std::exchange(mLastGround, ground);
    if (!mStands) {
        mRoom.Choose(mSide, true, target, FindFlight(flying));
        mStands = mRoom.PartsAt(mSide, target);
        mFit = FitOf(*mStands, target);
    } else {
        for (Parts* parts : {&*mStands, &mBefore}) {
            parts->Name += carried;
            parts->Buttons += carried;
        }
        if (length(carried) > STILL || (hasChanged && mAge < APPEARS)) {
            mSettlesFor = SETTLES;
        } else if (mSettlesFor <= 0 && !isHandNear && HasToMove(*mStands, target)) {
            mSettlesFor = SETTLES;
            mSinceMove = 0;
            mBefore = *mStands;
        }
    }
    if (mSettlesFor > 0) {
        mSettlesFor -= dt;
        mRoom.Choose(mSide, false, target, FindFlight(flying));
        const Parts goal = mRoom.PartsAt(mSide, target);
        const float step = mAge > APPEARS ? std::min(dt * SPEED, 1.f) : 1;  // else it would glide over the target
        mStands->Name += (goal.Name - mStands->Name) * step;
        mStands->Buttons += (goal.Buttons - mStands->Buttons) * step;
        mFit = FitOf(goal, target);
    }
    Place();
}

void ContextMenuPlace::Place() {
    mMenu.m_Heading->SetLocalPosition({mStands->Name, 0});
    mMenu.m_Actions->SetLocalPosition({mStands->Buttons, 0});
}

// The finger was on its way to where a button has just been.
void ContextMenuPlace::ReturnForPress() {
    if (!mStands || mSinceMove > Intent::Times::REACTION || !ReachesFor(mBefore)) return;
    mStands = mBefore;
    mSettlesFor = 0;
    mSinceMove = LONG_AGO;
    Place();
}

}  // namespace qd
