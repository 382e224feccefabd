#include "Game/UIControllers/ContextMenu/ContextMenuPlace.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Hud.h"
#include "Game/Entity/ControlledEntity.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Views/CommonView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/DisplayPart.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"

namespace qd {

static constexpr float NAME_HEIGHT = 56, BUTTONS_HEIGHT = 148;  // with the words below them

void ContextMenuPlace::BeginAnew() {
    mLastPos.reset();
    mLeftBehind = {};
}

Rect ContextMenuPlace::ButtonsArea() const {
    const Vector3& place = mMenu.m_Actions->LocalPosition();
    return {place.x - mButtonsReach, place.y - BUTTONS_HEIGHT, 2 * mButtonsReach, BUTTONS_HEIGHT};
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
    constexpr Vector2 RING(30, 20);
    const ControllerEntities* entities = ControllerEntities::Current();
    const ObjectController* target = mMenu.CurrentContextTarget();
    const ControlledEntity* entity = target && entities ? entities->GetEntityFromController(*target) : nullptr;
    const auto* bookmark = dynamic_cast<const BookmarkController*>(target);
    if (target && !entity && !bookmark) return StandBesideTab(doors::Hud::TabOf(*target).value_or(Rect{0, 0, 0, 0}));

    std::optional<Rect> seen;
    if (entity) {
        seen = view->OnScreen(*entity);
    } else {
        const Vector2 place = bookmark ? MapBookmarks::PlaceOf(*bookmark) : mMenu.ContextMenuTargetPoint();
        const Vector2 ring(RING / root->UnitsPerPixel());  // around the place stays to be seen
        if (const auto pixel = view->OnScreen(place)) seen = Rect::Between(*pixel - ring, *pixel + ring);
    }
    if (!seen) return;
    if (entity && dynamic_cast<const MetaObjectController*>(target)) StayBehind(*view, entity->Pos());
    seen->x += mLeftBehind.x;
    seen->y += mLeftBehind.y;

    const Vector2 low(WidgetHelper::WidgetScreenSpaceToWorld({seen->Min(), 0}));
    const Vector2 high(WidgetHelper::WidgetScreenSpaceToWorld({seen->Max(), 0}));
    const Vector2 missing = StandAround(low, high, !entity && !bookmark);
    const bool isAtRest = distance(low, mLastLow) < 0.5f && !scroll->IsLerping();
    mLastLow = low;
    if (!isAtRest || !mNeedsRoom) return;
    mNeedsRoom = false;
    if (length(missing) >= 1) view->ScrollBy(missing / root->UnitsPerPixel(), seen->Center(), 0.3f);
}

// Around what is seen of the target. Answers how far that would have to move for all of the menu to have room.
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
    const float downForName = std::min(highest - high.y, 0.f), upForButtons = lowest - low.y;
    return {x - middle, std::max(downForName, upForButtons)};
}

void ContextMenuPlace::StandBesideTab(const Rect& tab) {
    constexpr float GAP = 16, LEFT_OF_MAIN = 160;
    const Vector2 half = InterfaceRoot::Of(mMenu.Object())->Size() * 0.5f;
    Vector3 place{};
    if (tab.width > 0 && tab.Center().x < 0) {  // those at the lower left have room above them
        place.x = std::max(tab.Center().x, LEFT_OF_MAIN - half.x);
        place.y = tab.Max().y + GAP + HeightBelow();
    } else {
        place.x = std::min(tab.x, half.x) - mButtonsReach - GAP;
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
    float half = 0, highest = InterfaceRoot::Of(mMenu.Object())->Size().y / 2 - mMenu.m_MarginMax.y;
    for (const auto& line : {mMenu.TitleLabel, mMenu.LevelLabel})
        if (auto* label = line->Object().Get<Label>(); label && !label->ProcessedText().empty())
            half = std::max(half, std::abs(label->PositionOf(0).x));
    for (const Rect& part : DisplayPart::Seen())
        if (part.Center().y > 0 && part.x < x + half + BESIDE && part.Max().x > x - half - BESIDE)
            highest = std::min(highest, part.y - BELOW);
    return highest;
}

// Fleets fly on while the player's finger is on its way to a button: the menu moves with the view, and not with them.
void ContextMenuPlace::StayBehind(const ICommonView& view, const Vector2& target) {
    const std::optional<Vector2> now = view.OnScreen(target), before = view.OnScreen(mLastPos.value_or(target));
    if (!now || !before) return;
    const bool isCameraWithIt = distance(*now, mLastPixel) < distance(*before, mLastPixel);
    if (mLastPos && !isCameraWithIt) mLeftBehind += *before - *now;
    mLastPos = target;
    mLastPixel = *now;
}

}  // namespace qd
