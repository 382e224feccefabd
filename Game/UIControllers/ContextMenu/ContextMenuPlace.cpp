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

void ContextMenuPlace::BeginAnew() { mStands.reset(); }

Rect ContextMenuPlace::NameArea() const { return NameAreaAt(Vector2(mMenu.m_Heading->LocalPosition())); }

Rect ContextMenuPlace::ButtonsArea() const {
    const Vector3& place = mMenu.m_Actions->LocalPosition();
    return {place.x - mButtonsReach.x, place.y - BUTTONS_HEIGHT, mButtonsReach.x + mButtonsReach.y, BUTTONS_HEIGHT};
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
    if (target && !entity && !bookmark) return StandBesideTab(doors::Hud::TabOf(*target).value_or(Rect{0, 0, 0, 0}));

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
    if (view->IsMap()) return StandBeside(Rect::Between(low, high));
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
    const float half = NameAreaAt({}).width / 2;
    float highest = InterfaceRoot::Of(mMenu.Object())->Size().y / 2 - mMenu.m_MarginMax.y;
    for (const Rect& part : DisplayPart::Seen())
        if (part.Center().y > 0 && part.x < x + half + BESIDE && part.Max().x > x - half - BESIDE)
            highest = std::min(highest, part.y - BELOW);
    return highest;
}

// ---- On maps ----

Rect ContextMenuPlace::NameAreaAt(const Vector2& place) const {
    float half = 0;
    for (const auto& line : {mMenu.TitleLabel, mMenu.LevelLabel})
        if (auto* label = line->Object().Get<Label>(); label && !label->ProcessedText().empty())
            half = std::max(half, std::abs(label->PositionOf(0).x));
    return {place.x - half, place.y, 2 * half, NAME_HEIGHT};
}

Vector2 ContextMenuPlace::Reach() const {
    constexpr float INFORMATION = 176;
    return max(mButtonsReach, Vector2(mMenu.InfoPanel->FinalHeight() > 0 ? INFORMATION : 0));
}

Rect ContextMenuPlace::ActionsAreaAt(const Vector2& place) const {
    const Vector2 reach = Reach();
    return {place.x - reach.x, place.y - HeightBelow(), reach.x + reach.y, HeightBelow()};
}

// Always within the screen, though that may cover the target.
ContextMenuPlace::Parts ContextMenuPlace::PartsAt(const Side& side, const Rect& target) const {
    constexpr float EDGE = 10, GAP = 16;
    const Vector2 half = InterfaceRoot::Of(mMenu.Object())->Size() * 0.5f - EDGE,
                  reach = max(Reach(), Vector2(NameAreaAt({}).width / 2));
    const auto within = [&](const Vector2& place) {
        const Vector2 least(reach.x - half.x, HeightBelow() - half.y), most(half.x - reach.y, half.y - NAME_HEIGHT);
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
        if (side.Up == 0) place.y += (HeightBelow() - NAME_HEIGHT) / 2;
        else place.y = side.Up > 0 ? target.y + HeightBelow() : target.Max().y - NAME_HEIGHT;
    } else {
        place.y = side.Up > 0 ? target.Max().y + GAP + HeightBelow() : target.y - GAP - NAME_HEIGHT;
    }
    return {within(place), within(place)};
}

// How much of others the menu would cover there, and how much of it would lie beyond the screen.
float ContextMenuPlace::HiddenBy(const Parts& parts, std::span<const Rect> others) const {
    constexpr float SLIGHT = 100;  // they may touch
    const auto size = [](const Rect& area) { return area.width * area.height; };
    const Vector2 screen = InterfaceRoot::Of(mMenu.Object())->Size();
    float hidden = 0;
    for (const Rect& area : {NameAreaAt(parts.Name), ActionsAreaAt(parts.Buttons)}) {
        for (const Rect& other : others) hidden += size(area.Intersection(other));
        hidden += size(area) - size(area.Intersection({-screen.x / 2, -screen.y / 2, screen.x, screen.y}));
    }
    return hidden > SLIGHT ? hidden : 0;
}

// The player decides by how far it is. Its ends may be covered.
void ContextMenuPlace::AddWay(std::vector<Rect>& areas) const {
    constexpr Vector2 SPOT(8);
    const MetaView* map = MetaView::Current();
    for (const float part : {0.25f, 0.4f, 0.5f, 0.6f, 0.75f}) {
        const std::optional<Vector2> place = map ? map->OfferedWayAt(part) : std::nullopt;
        if (!place) return;
        const Vector2 seen(WidgetHelper::WorldToWidgetPosition({*place, 0}));
        areas.push_back(Rect::Between(seen - SPOT, seen + SPOT));
    }
}

bool ContextMenuPlace::IsPointedAt() const {
    return ActionsAreaAt(Vector2(mMenu.m_Actions->LocalPosition())).Contains(Pointer::Shared().WorldPosition());
}

// The first side where it hides nothing, else the one where it hides least; there it stays as long as that holds. It
// goes with its target, but stands still under the pointer, or fleets would carry the buttons away from it.
void ContextMenuPlace::StandBeside(const Rect& target) {
    constexpr float SPEED = 12, MUCH_BETTER = 0.6f;  // a second
    constexpr float FREE_ASIDE = 30, LENGTH = 20;    // how far the main button may stand aside, and what more costs
    std::vector<Rect> others = DisplayPart::AllSeen(&mMenu.Object());
    others.push_back(target);
    const Parts last{Vector2(mMenu.m_Heading->LocalPosition()), Vector2(mMenu.m_Actions->LocalPosition())};
    const Vector2 middle = target.Center();
    if (mStands && IsPointedAt() && HiddenBy(last, others) <= 0) {
        mStands = {last.Name - middle, last.Buttons - middle};
        return;
    }
    AddWay(others);
    const auto hidden = [&](const Side& side) {
        const Parts parts = PartsAt(side, target);
        const float aside = side.Right ? 0 : std::max(std::abs(parts.Buttons.x - middle.x) - FREE_ASIDE, 0.f);
        return HiddenBy(parts, others) + aside * LENGTH;
    };
    if (const float now = mStands ? hidden(mSide) : 1; now > 0) {
        const int inwards = middle.x < 0 ? 1 : -1;
        const Side sides[] = {{}, {inwards, 0}, {inwards, -1}, {inwards, 1}, {-inwards, 0}, {-inwards, -1},
            {-inwards, 1}, {0, -1}, {0, 1}};
        const Side best = *std::ranges::min_element(sides, {}, hidden);
        if (!mStands || hidden(best) < now * MUCH_BETTER) mSide = best;
    }
    const Parts goal = PartsAt(mSide, target);
    const float step = mStands ? std::min(TimeManager::GetDt() * SPEED, 1.f) : 1;
    if (!mStands) mStands = Parts();
    mStands->Name += (goal.Name - middle - mStands->Name) * step;
    mStands->Buttons += (goal.Buttons - middle - mStands->Buttons) * step;
    mMenu.m_Heading->SetLocalPosition({middle + mStands->Name, 0});
    mMenu.m_Actions->SetLocalPosition({middle + mStands->Buttons, 0});
}

}  // namespace qd
