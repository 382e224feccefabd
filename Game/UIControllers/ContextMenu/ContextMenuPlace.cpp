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
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

static constexpr float NAME_HEIGHT = 56, BUTTONS_HEIGHT = 148;  // with the words below them
static constexpr float LONG_AGO = 1000;                         // seconds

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
        return StandBeside(area, isFollowed ? area.Center() : GroundOnScreen(*view, entity), FlightOf(target));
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

void ContextMenuPlace::StandBesideTab(const Rect& tab) {
    constexpr float GAP = 16, LEFT_OF_MAIN = 160;
    const Vector2 half = InterfaceRoot::Of(mMenu.Object())->Size() * 0.5f;
    Vector3 place{};
    if (tab.width > 0 && tab.Center().x < 0) {  // those at the lower left have room above them
        place.x = std::max(tab.Center().x, std::max(LEFT_OF_MAIN, mButtonsReach.x + GAP) - half.x);
        place.y = tab.Max().y + GAP + HeightBelow();
    } else {
        place.x = std::min(tab.x, half.x) - mButtonsReach.y - GAP;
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

ContextMenuPlace::Extent ContextMenuPlace::Measure() const {
    constexpr float INFORMATION = 176;
    return {.HalfName = HalfName(),
        .Reach = max(mButtonsReach, Vector2(mMenu.InfoPanel->FinalHeight() > 0 ? INFORMATION : 0)),
        .Below = HeightBelow(),
        .HalfScreen = InterfaceRoot::Of(mMenu.Object())->Size() * 0.5f};
}

Rect ContextMenuPlace::NameAreaAt(const Vector2& place) const {
    return {place.x - mExtent.HalfName, place.y, 2 * mExtent.HalfName, NAME_HEIGHT};
}

Rect ContextMenuPlace::ActionsAreaAt(const Vector2& place) const {
    const Vector2& reach = mExtent.Reach;
    return {place.x - reach.x, place.y - mExtent.Below, reach.x + reach.y, mExtent.Below};
}

// Always within the screen, though that may cover the target.
ContextMenuPlace::Parts ContextMenuPlace::PartsAt(const Side& side, const Rect& target) const {
    constexpr float EDGE = 10, GAP = 16;
    const Vector2 half = mExtent.HalfScreen - EDGE, reach = max(mExtent.Reach, Vector2(mExtent.HalfName));
    const auto within = [&](const Vector2& place) {
        const Vector2 least(reach.x - half.x, mExtent.Below - half.y), most(half.x - reach.y, half.y - NAME_HEIGHT);
        return clamp(place, least, max(least, most));
    };
    Vector2 place = target.Center();
    if (side.Right == 0 && side.Up == 0) {
        const Vector2 buttons = within({place.x, target.y});
        const float highest = std::max(buttons.y, half.y - NAME_HEIGHT);
        return {{buttons.x, std::clamp(target.Max().y, buttons.y, highest)}, buttons};
    }
    if (side.Right != 0) {  // beside it, in its middle or from one of its edges on
        place.x = side.Right > 0 ? target.Max().x + GAP + reach.x : target.x - GAP - reach.y;
        if (side.Up == 0) place.y += (mExtent.Below - NAME_HEIGHT) / 2;
        else if (side.Up > 0) place.y = target.y + mExtent.Below;
        else place.y = (side.Up == -1 ? target.Max().y : target.y) - NAME_HEIGHT;
    } else {
        place.y = side.Up > 0 ? target.Max().y + GAP + mExtent.Below : target.y - GAP - NAME_HEIGHT;
    }
    return {within(place), within(place)};
}

// How much of others the menu would cover there; what it is about counts most.
float ContextMenuPlace::HiddenBy(const Parts& parts, const Rect& target) const {
    constexpr float SLIGHT = 100, TARGET = 20;  // they may touch
    const auto shared = [](const Rect& area, const Rect& other) {
        const Rect both = area.Intersection(other);
        return both.width * both.height;
    };
    float hidden = 0;
    for (const Rect& area : {NameAreaAt(parts.Name), ActionsAreaAt(parts.Buttons)}) {
        hidden += shared(area, target) * TARGET;
        for (const Rect& other : mOthers) hidden += shared(area, other);
    }
    return hidden > SLIGHT ? hidden : 0;
}

// Where the target will soon be counts like where it is, or it would fly below its own menu.
float ContextMenuPlace::CostOf(const Side& side, const Rect& target, const Vector2& flight) const {
    // how far the main button may stand aside, and what more costs; and what it costs to stand apart from its target
    constexpr float FREE_ASIDE = 30, LENGTH = 20, APART = 2000;
    const Parts parts = PartsAt(side, target);
    const float aside = side.Right ? 0 : std::abs(parts.Buttons.x - target.Center().x) - FREE_ASIDE;
    const Rect soon = Rect::Between(target.Min() + min(flight, Vector2(0)), target.Max() + max(flight, Vector2(0)));
    return HiddenBy(parts, soon) + std::max(aside, 0.f) * LENGTH + (side.Up == -2 ? APART : 0);
}

void ContextMenuPlace::FindOthers() {
    mOthers.clear();
    DisplayPart::FindAllSeen(mOthers, &mMenu.Object());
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
        mOthers.push_back(Rect::Between(seen - SPOT, seen + SPOT));
    }
}

// Where the tap was that opened it, a finger is seen for ever.
bool ContextMenuPlace::IsPointedAt() const {
    const Vector2 place = Pointer::Shared().WorldPosition();
    return place != mBegan && ActionsAreaAt(Vector2(mMenu.m_Actions->LocalPosition())).Contains(place);
}

// On its way to a button, which stays there then, whatever flies below it.
bool ContextMenuPlace::IsHandNear() {
    constexpr double PRESSES = 0.7;  // seconds
    const Vector2 place = Pointer::Shared().WorldPosition();
    if (std::exchange(mPointer, place) != place) mPointerSince = TimeManager::GetTimeSeconds();
    return TimeManager::GetTimeSeconds() < mPointerSince + PRESSES;
}

// The first side where it hides nothing, else the one where it hides least; there it stays as long as that holds.
void ContextMenuPlace::ChooseSide(const Rect& target, const Vector2& flight) {
    constexpr float MUCH_BETTER = 0.6f;
    float least = mStands ? CostOf(mSide, target, flight) * MUCH_BETTER : 1e9f;
    const int inwards = target.Center().x < 0 ? 1 : -1;
    for (const Side& side : {Side(), {inwards, 0}, {inwards, -1}, {inwards, 1}, {inwards, -2}, {-inwards, 0},
             {-inwards, -1}, {-inwards, 1}, {-inwards, -2}, {0, -1}, {0, 1}}) {
        if (least <= 0) return;
        const float cost = CostOf(side, target, flight);
        if (cost >= least) continue;
        least = cost;
        mSide = side;
    }
}

// A place of the map that was under the target: as long as the camera rests, it does.
Vector2 ContextMenuPlace::GroundOnScreen(const ICommonView& view, const ControlledEntity* target) {
    if (!mStands) mGround = target ? target->Pos() : mMenu.ContextMenuTargetPoint();
    return Vector2(WidgetHelper::WidgetScreenSpaceToWorld({view.OnScreen(mGround).value_or(Vector2()), 0}));
}

// How far it gets while somebody decides, in units of the screen.
Vector2 ContextMenuPlace::FlightOf(const ObjectController* target) const {
    constexpr float FAR = 90;
    const auto* fleet = dynamic_cast<const MetaFleetController*>(target);
    const MetaView* map = MetaView::Current();
    if (!fleet || !map || !fleet->IsMoving()) return {};
    const Vector2 from = fleet->Pos(), way = map->Way(from, fleet->EndPos());
    const Vector2 flight(
        WidgetHelper::WorldToWidgetPosition({map->ToDisplayPos(from + way) - map->ToDisplayPos(from), 0})
        - WidgetHelper::WorldToWidgetPosition({}));
    return flight * std::min(FAR / std::max(length(flight), 1.f), 1.f);
}

ContextMenuPlace::Fit ContextMenuPlace::FitOf(const Parts& parts, const Rect& target) const {
    Fit fit{.Hidden = 0, .Apart = 1e9f, .Outside = 0};
    for (const Rect& area : {NameAreaAt(parts.Name), ActionsAreaAt(parts.Buttons)}) {
        const Rect both = area.Intersection(target);
        fit.Hidden += both.width * both.height / std::max(target.width * target.height, 1.f);
        const Vector2 gap = max(max(area.Min() - target.Max(), target.Min() - area.Max()), Vector2(0));
        fit.Apart = std::min(fit.Apart, length(gap));
        const Vector2 outside = max(max(area.Max(), -area.Min()) - mExtent.HalfScreen, Vector2(0));
        fit.Outside = std::max({fit.Outside, outside.x, outside.y});
    }
    return fit;
}

// What it had to put up with where it came to rest is no reason.
bool ContextMenuPlace::HasToMove(const Parts& parts, const Rect& target) const {
    constexpr float HIDDEN = 0.3f, APART = 150, OUTSIDE = 4;
    const Fit fit = FitOf(parts, target);
    return fit.Hidden > mFit.Hidden + HIDDEN || fit.Apart > mFit.Apart + APART || fit.Outside > mFit.Outside + OUTSIDE;
}

// It stands still while its target flies on, or that would carry the buttons away from the hand. Once the two no longer
// look as if they belonged together, it moves, and rests again. The map takes it along.
void ContextMenuPlace::StandBeside(const Rect& target, const Vector2& ground, const Vector2& flight) {
    constexpr float SPEED = 12, SETTLES = 0.4f, APPEARS = 0.3f, STILL = 0.05f;  // a second; seconds; units
    const float dt = TimeManager::GetDt();
    const bool hasChanged = std::exchange(mExtent, Measure()) != mExtent;
    if (!mStands || hasChanged || TimeManager::TimeFifthSecondPassed) FindOthers();
    mAge += dt;
    mSinceMove += dt;
    const bool isHandNear = IsHandNear();
    const Vector2 carried = ground - std::exchange(mLastGround, ground);
    if (!mStands) {
        ChooseSide(target, flight);
        mStands = PartsAt(mSide, target);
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
        ChooseSide(target, flight);
        const Parts goal = PartsAt(mSide, target);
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
    constexpr float REACTS = 0.5f;  // seconds
    if (!mStands || mSinceMove > REACTS || !ActionsAreaAt(mBefore.Buttons).Contains(Pointer::Shared().WorldPosition()))
        return;
    mStands = mBefore;
    mSettlesFor = 0;
    mSinceMove = LONG_AGO;
    Place();
}

}  // namespace qd
