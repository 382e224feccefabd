#include "Game/UIControllers/ContextMenu/ContextMenuPlace.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaController.h"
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

void ContextMenuPlace::BeginAnew() {
    mStands.reset();
    mBegan = Pointer::Shared().WorldPosition();
    mAge = 0;
    mFrames = 0;
    mOpensFor = 0;
    mIsOpen = false;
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
        return StandBeside(Rect::Between(low, high));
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
        place.x = std::max(tab.Center().x, LEFT_OF_MAIN - half.x);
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

float ContextMenuPlace::CostOf(const Side& side, const Rect& target) const {
    // how far the main button may stand aside, and what more costs; and what it costs to stand apart from its target
    constexpr float FREE_ASIDE = 30, LENGTH = 20, APART = 2000;
    const Parts parts = PartsAt(side, target);
    const float aside = side.Right ? 0 : std::abs(parts.Buttons.x - target.Center().x) - FREE_ASIDE;
    return HiddenBy(parts, target) + std::max(aside, 0.f) * LENGTH + (side.Up == -2 ? APART : 0);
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
void ContextMenuPlace::ChooseSide(const Rect& target) {
    constexpr float MUCH_BETTER = 0.6f;
    float least = mStands ? CostOf(mSide, target) * MUCH_BETTER : 1e9f;
    const int inwards = target.Center().x < 0 ? 1 : -1;
    for (const Side& side : {Side(), {inwards, 0}, {inwards, -1}, {inwards, 1}, {inwards, -2}, {-inwards, 0},
             {-inwards, -1}, {-inwards, 1}, {-inwards, -2}, {0, -1}, {0, 1}}) {
        if (least <= 0) return;
        const float cost = CostOf(side, target);
        if (cost >= least) continue;
        least = cost;
        mSide = side;
    }
}

// It goes with its target, but stands still under the pointer, or fleets would carry the buttons away from it. What
// else is on the screen is looked at now and then. While its buttons appear it glides nowhere: that would lead over the
// target.
void ContextMenuPlace::StandBeside(const Rect& target) {
    constexpr float SPEED = 12, APPEARS = 0.3f;  // a second; seconds
    const Vector2 middle = target.Center();
    const bool hasChanged = std::exchange(mExtent, Measure()) != mExtent;
    if (!mStands || hasChanged || TimeManager::TimeFifthSecondPassed) FindOthers();
    mAge += TimeManager::GetDt();
    const Parts last{Vector2(mMenu.m_Heading->LocalPosition()), Vector2(mMenu.m_Actions->LocalPosition())};
    const bool isHandNear = IsHandNear();
    if (mStands && IsPointedAt() && (isHandNear || HiddenBy(last, target) <= 0)) {
        mStands = {last.Name - middle, last.Buttons - middle};
        return;
    }
    ChooseSide(target);
    const Parts goal = PartsAt(mSide, target);
    const float step = mStands && mAge > APPEARS ? std::min(TimeManager::GetDt() * SPEED, 1.f) : 1;
    if (!mStands) mStands = Parts();
    mStands->Name += (goal.Name - middle - mStands->Name) * step;
    mStands->Buttons += (goal.Buttons - middle - mStands->Buttons) * step;
    mMenu.m_Heading->SetLocalPosition({middle + mStands->Name, 0});
    mMenu.m_Actions->SetLocalPosition({middle + mStands->Buttons, 0});
}

}  // namespace qd
