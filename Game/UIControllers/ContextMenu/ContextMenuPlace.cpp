#include "Game/UIControllers/ContextMenu/ContextMenuPlace.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Entity/Meta/MetaObject.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/HudObstacle.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"

namespace qd {

static constexpr float NAME_HEIGHT = RoomForMenu::NAME_HEIGHT, BUTTONS_HEIGHT = RoomForMenu::BUTTONS_HEIGHT;

// Whether the tutorial may be waiting until the player presses a button of the menu. Then the menu must not close by
// itself.
static bool MayTutorialNeedMenu() {
    const auto triggers = ScriptTriggerController::Current();
    return doors::RootView::TutorialState() == TutorialStateType::Active || (triggers && triggers->IsTriggerRunning());
}

void ContextMenuPlace::FindNewPlace() {
    mIsThere = false;
    mOnMap.FindNewPlace();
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

float ContextMenuPlace::HeightBelow() const {
    return BUTTONS_HEIGHT + static_cast<float>(mMenu.InfoPanel->FinalHeight());
}

void ContextMenuPlace::Follow() {
    ISceneView* view = ISceneView::Current();
    const ScrollCamera* scroll = view ? view->GetScrollCamera() : nullptr;
    if (!scroll || !InterfaceRoot::Of(mMenu.Object())) return;
    const ControllerEntities* entities = ControllerEntities::Current();
    const ObjectController* target = mMenu.CurrentContextTarget();
    const ControlledEntity* shown = target && entities ? entities->GetEntityFromController(*target) : nullptr;
    if (target && !shown && !dynamic_cast<const BookmarkController*>(target)) {
        Show(true);
        return PlaceBesideTab(doors::Hud::TabOf(*target).value_or(Rect{0, 0, 0, 0}));
    }
    const std::optional<Rect> seen = SeenTarget(*view, shown);
    if (!seen) return;
    const Rect area = Rect::Between(Vector2(WidgetHelper::WidgetScreenSpaceToWorld({seen->Min(), 0})),
        Vector2(WidgetHelper::WidgetScreenSpaceToWorld({seen->Max(), 0})));
    WaitForCamera(*scroll, area.Min());
    const bool isAtRest = distance(std::exchange(mLastTargetPlace, area.Min()), area.Min()) < 0.5f
        && !scroll->IsLerping();
    if (view->IsMap()) return PlaceOnMap(area, shown);
    const Vector2 missing = PlaceAround(area);
    if (HasLeft(area, missing.x) && shown && !scroll->IsLerping() && !MayTutorialNeedMenu()) return mMenu.Hide();
    if (!isAtRest || !std::exchange(mNeedsRoom, false) || length(missing) < 1) return;
    view->ScrollBy(missing / InterfaceRoot::Of(mMenu.Object())->UnitsPerPixel(), seen->Center(), 0.3f);
}

// Whether the player has moved the map so far that the menu no longer seems to belong to its target.
bool ContextMenuPlace::HasLeft(const Rect& target, float missing) {
    const float edge = InterfaceRoot::Of(mMenu.Object())->Size().y / 2;
    const bool isThere = std::abs(missing) <= target.width && std::abs(target.Center().y) <= edge;
    return std::exchange(mIsThere, isThere) && !isThere;
}

// Where the target is on the screen, in pixels. Empty if it isn't visible.
std::optional<Rect> ContextMenuPlace::SeenTarget(const ISceneView& view, const ControlledEntity* shown) const {
    constexpr Vector2 RING(30, 20), THING(0.62f, 0.5f);
    const auto* thing = dynamic_cast<const MetaObject*>(shown);
    if (shown && !thing) return view.OnScreen(*shown);
    Vector2 place = mMenu.ContextMenuTargetPoint(), half = RING;        // includes some ground around the place
    if (thing) place = thing->Pos(), half = THING * thing->SeenSize();  // includes the ring around the object
    half /= InterfaceRoot::Of(mMenu.Object())->UnitsPerPixel();
    const std::optional<Vector2> pixel = view.OnScreen(place);
    return pixel ? std::optional(Rect::Between(*pixel - half, *pixel + half)) : std::nullopt;
}

void ContextMenuPlace::Show(bool isShown) {
    for (const auto& part : {mMenu.m_Heading, mMenu.m_Actions}) part->SetActive(isShown);
}

// Opens the menu when the camera has nearly stopped. Before that, its buttons would move, and the player couldn't press
// them.
void ContextMenuPlace::WaitForCamera(const ScrollCamera& scroll, const Vector2& low) {
    // The menu waits for at least `FLIES` frames if the camera moves. If the camera stands still, it may be about to
    // move, so the menu waits for `BEGINS` frames.
    constexpr int BEGINS = 2, FLIES = 8;
    // The menu waits while its target moves over the screen by more than `FLYING_SPEED` units a second, and by more
    // than `STEP` units in a frame. It waits for `LONGEST` seconds at most.
    constexpr float FLYING_SPEED = 60, STEP = 0.5f, LONGEST = 1;
    if (mIsOpen) return;
    mOpensFor += TimeManager::GetDt();
    const bool isFlying = distance(low, mLastTargetPlace) > std::max(FLYING_SPEED * TimeManager::GetDt(), STEP)
        && (scroll.IsLerping() || scroll.FollowTarget());
    mIsOpen = ++mFrames > (scroll.IsLerping() ? FLIES : BEGINS) && (!isFlying || mOpensFor > LONGEST);
    Show(mIsOpen);
}

// Places the menu around the visible part of the target. Returns how far the target would have to move to make room for
// the whole menu.
//
// If there is too little room below the target, the buttons cover its lower part. If the target is an empty place on
// the map, the buttons are above it instead, so that the map needn't move.
Vector2 ContextMenuPlace::PlaceAround(const Rect& target) {
    // half of the menu's width, and the width of one more button that may appear on the right
    constexpr float HALF_WIDTH = 160, ANOTHER_BUTTON = 94;
    const Vector2 half = InterfaceRoot::Of(mMenu.Object())->Size() * 0.5f, low = target.Min(), high = target.Max();
    const float middle = target.Center().x;
    const float left = mMenu.m_MarginMin.x - half.x + HALF_WIDTH;
    const float right = half.x - mMenu.m_MarginMax.x - HALF_WIDTH - ANOTHER_BUTTON;
    float x = std::clamp(middle, left, std::max(left, right));

    const float lowest = mMenu.m_MarginMin.y - half.y + HeightBelow();
    const float highest = HighestAt(x) - NAME_HEIGHT;
    const bool isAbove = !mMenu.CurrentContextTarget() && low.y < lowest;
    const float buttons = std::clamp(isAbove ? high.y + HeightBelow() : low.y, lowest, std::max(lowest, highest));
    const float name = std::clamp(high.y, buttons, std::max(buttons, highest));
    x = BesideCorner(x, buttons - HeightBelow());
    mMenu.m_Actions->SetLocalPosition({x, buttons, 0});
    mMenu.m_Heading->SetLocalPosition({x, name, 0});

    if (isAbove) return {x - middle, 0};
    const float upForButtons = std::max(lowest - low.y, 0.f), roomAbove = highest - high.y;
    return {x - middle, std::min(upForButtons, roomAbove)};
}

// For a target that isn't on the map, such as a fleet in the base: places the menu beside the target's tab at the edge
// of the screen. Leaves room for the panel with information, so that the buttons don't move when it opens.
void ContextMenuPlace::PlaceBesideTab(const Rect& tab) {
    constexpr float GAP = 16;
    const Vector2 reach = max(mButtonsReach, Vector2(RoomForMenu::HALF_INFORMATION));
    const Vector2 half = InterfaceRoot::Of(mMenu.Object())->Size() * 0.5f;
    Vector3 place{};
    float name = HalfName() + GAP;              // the horizontal position of the middle of the name
    if (tab.width > 0 && tab.Center().x < 0) {  // for tabs at the lower left, the menu is above them
        place.x = std::max(tab.Center().x, reach.x + GAP - half.x);
        place.y = tab.Max().y + GAP + HeightBelow();
        name = std::max(place.x, name - half.x);
    } else {
        place.x = std::min(tab.x, half.x) - reach.y - GAP;
        name = std::min(place.x, std::min(tab.x, half.x) - name);
        const float lowest = mMenu.m_MarginMin.y - half.y + HeightBelow();
        const float highest = HighestAt(place.x) - NAME_HEIGHT;
        place.y = std::clamp(tab.Center().y + BUTTONS_HEIGHT / 2, lowest, std::max(lowest, highest));
    }
    mMenu.m_Actions->SetLocalPosition(place);
    mMenu.m_Heading->SetLocalPosition({name, place.y, 0});
}

// How high the name can be if its middle is at `x`. It must not cover what is at the upper edge of the screen.
float ContextMenuPlace::HighestAt(float x) const {
    constexpr float GAP_X = 4, GAP_Y = 8;
    const float half = HalfName();
    float highest = InterfaceRoot::Of(mMenu.Object())->Size().y / 2 - mMenu.m_MarginMax.y;
    for (const Rect& part : HudObstacle::VisibleAreas())
        if (part.Center().y > 0 && part.x < x + half + GAP_X && part.Max().x > x - half - GAP_X)
            highest = std::min(highest, part.y - GAP_Y);
    return highest;
}

// Moves the menu to the left if its information would cover the buttons in the lower corner of the screen.
float ContextMenuPlace::BesideCorner(float x, float lowest) const {
    constexpr float GAP = 8;
    if (mMenu.InfoPanel->FinalHeight() <= 0) return x;
    const float edge = mMenu.m_MarginMin.y - InterfaceRoot::Of(mMenu.Object())->Size().y / 2;
    for (const Rect& part : HudObstacle::VisibleAreas())
        if (part.y < edge && part.Max().y > lowest && part.x > x)
            x = std::min(x, part.x - GAP - RoomForMenu::HALF_INFORMATION);
    return x;
}

float ContextMenuPlace::HalfName() const {
    float half = 0;
    for (const auto& line : {mMenu.TitleLabel, mMenu.LevelLabel})
        if (auto* label = line->Object().Get<Label>(); label && !label->ProcessedText().empty())
            half = std::max(half, std::abs(label->PositionOf(0).x));
    return half;
}

// ---- On maps ----

void ContextMenuPlace::PlaceOnMap(const Rect& target, const ControlledEntity* shown) {
    if (!mIsOpen) mOnMap.Forget();  // while the menu is invisible, it can move to any place
    Place(mOnMap.Follow(target, shown,
        {.HalfName = HalfName(),
            .Reach = mButtonsReach,
            .Information = static_cast<float>(mMenu.InfoPanel->FinalHeight()),
            .HalfScreen = InterfaceRoot::Of(mMenu.Object())->Size() * 0.5f}));
}

void ContextMenuPlace::ReturnForPress() {
    if (const RoomForMenu::Parts* parts = mOnMap.Return()) Place(*parts);
}

void ContextMenuPlace::Place(const RoomForMenu::Parts& parts) {
    mMenu.m_Heading->SetLocalPosition({parts.Name, 0});
    mMenu.m_Actions->SetLocalPosition({parts.Buttons, 0});
}

}  // namespace qd
