#include "Game/UIControllers/ContextMenu/RoomForMenu.h"
#include <algorithm>
#include <cmath>

namespace qd {

static constexpr float GAP = 16;  // distance between the menu and its target

std::array<Rect, 3> RoomForMenu::AreasOf(const Parts& parts) const {
    const Vector2 &name = parts.Name, &buttons = parts.Buttons;
    return {Rect{name.x - Menu.HalfName, name.y, 2 * Menu.HalfName, NAME_HEIGHT},
        Rect{buttons.x - Menu.Reach.x, buttons.y - BUTTONS_HEIGHT, Menu.Reach.x + Menu.Reach.y, BUTTONS_HEIGHT},
        Rect{buttons.x - HALF_INFORMATION, buttons.y - BUTTONS_HEIGHT - Menu.Information,
            Menu.Information > 0 ? 2 * HALF_INFORMATION : 0, Menu.Information}};
}

static constexpr float EDGE = 10;

// The nearest place where the whole menu is on the screen, even if the menu covers its target there.
Vector2 RoomForMenu::Within(const Vector2& place) const {
    Vector2 least(0), most(0);
    for (const Rect& area : AreasOf({})) {
        least = min(least, area.Min());
        most = max(most, area.Max());
    }
    const Vector2 half = Menu.HalfScreen - EDGE, from = -half - least;
    return clamp(place, from, max(from, half - most));
}

// Returns the place for the name: above the buttons, and as near to the target's middle as possible. If the buttons are
// on the left or right of the target, the name is on the same side if there is room.
Vector2 RoomForMenu::NameOver(const Vector2& buttons, const Side& side, const Rect& target) const {
    const float half = Menu.HalfName;
    float least = buttons.x - std::max(Menu.Reach.x - half, 0.f), most = buttons.x + std::max(Menu.Reach.y - half, 0.f);
    if (side.Right < 0) most = std::min(most, target.x - GAP - half);
    if (side.Right > 0) least = std::max(least, target.Max().x + GAP + half);
    const float farthest = std::max(Menu.HalfScreen.x - EDGE - half, 0.f);
    return {std::clamp(std::clamp(target.Center().x, std::min(least, most), most), -farthest, farthest), buttons.y};
}

RoomForMenu::Parts RoomForMenu::NameAndButtonsAt(const Side& side, const Rect& target) const {
    Vector2 place = target.Center();
    if (side.Right == 0 && side.Up == 0) {
        const Vector2 buttons = Within({place.x + side.Along, target.y});
        return {{buttons.x, std::max(Within({buttons.x, target.Max().y}).y, buttons.y)}, buttons};
    }
    const float below = BUTTONS_HEIGHT + Menu.Information;
    if (side.Up != 0) {
        place.x += side.Along;
        place.y = side.Up > 0 ? target.Max().y + GAP + below : target.y - GAP - NAME_HEIGHT;
        return {NameOver(Within(place), side, target), Within(place)};
    }
    place.y = Within({place.x, place.y + (below - NAME_HEIGHT) / 2 + side.Along}).y;
    float reach = 0;  // width of the part of the menu that is at the target's height
    for (const Rect& area : AreasOf({{0, place.y}, {0, place.y}}))
        if (area.y < target.Max().y + GAP && area.Max().y > target.y - GAP)
            reach = std::max(reach, side.Right > 0 ? -area.x : area.Max().x);
    place.x = side.Right > 0 ? target.Max().x + GAP + reach : target.x - GAP - reach;
    return {NameOver(Within(place), side, target), Within(place)};
}

// Covering the target or the head-up display is this many times as bad as covering a fleet's route or a later place of
// the target.
static constexpr float NOW_COUNTS = 20;
// sums of covered areas up to this value don't count
static constexpr float SLIGHT = 100;

static float Shared(const Rect& area, const Rect& other) {
    const Rect both = area.Intersection(other);
    return both.width * both.height;
}

// How much of the target and the head-up display the menu would cover at this place.
float RoomForMenu::HiddenBy(const Parts& parts, const Rect& target) const {
    constexpr float MARGIN = 6;
    float hidden = 0;
    for (const Rect& area : AreasOf(parts)) {
        const Rect around = Rect::Between(area.Min() - MARGIN, area.Max() + MARGIN);
        hidden += Shared(area, target) * NOW_COUNTS;
        for (const Rect& part : Obstacles) hidden += area.width > 0 ? Shared(around, part) * NOW_COUNTS : 0;
    }
    return hidden > SLIGHT ? hidden : 0;
}

float RoomForMenu::HiddenSoonBy(const Parts& parts, const Rect& target, Flight flight, AvoidedRoutes avoided) const {
    float hidden = 0;
    for (const Rect& area : AreasOf(parts)) {
        for (const Vector2& by : flight)
            hidden += Shared(area, {target.x + by.x, target.y + by.y, target.width, target.height});
        for (const Rect& spot : Routes) hidden += avoided == OF_ALL ? Shared(area, spot) : 0;
    }
    return hidden > SLIGHT ? hidden : 0;
}

float RoomForMenu::CostOf(const Side& side, const Rect& target, Flight flight) const {
    // What a place costs, besides what the menu covers there:
    // - `BESIDE`: the menu is on the left or right of the target
    // - `OUTWARDS`: there is less room on this side than on the other
    // - `UPWARDS`: the whole menu is above or below the target
    // - `ALONG`: each unit between the menu and the middle of the target's side
    // - `LENGTH`: if the name is above the target and the buttons are below it, each unit between the main button and
    //   the target's middle; the first `FREE` units cost nothing
    constexpr float BESIDE = 400, OUTWARDS = 200, UPWARDS = 700, FREE = 30, LENGTH = 20, ALONG = 3;
    const Parts parts = NameAndButtonsAt(side, target);
    float cost = HiddenBy(parts, target) + HiddenSoonBy(parts, target, flight, OF_ALL);
    if (side.Right != 0) cost += BESIDE + (side.Right * target.Center().x > 0 ? OUTWARDS : 0);
    if (side.Up != 0) cost += UPWARDS;
    if (side.Right != 0 || side.Up != 0) return cost + std::abs(side.Along) * ALONG;
    return cost + std::max(std::abs(parts.Buttons.x - target.Center().x) - FREE, 0.f) * LENGTH;
}

void RoomForMenu::Choose(Side& side, bool isNew, const Rect& target, Flight flight) const {
    constexpr float MUCH_BETTER = 0.6f, STEP = 25;
    // a menu that is already open doesn't move if it covers only the route of a fleet
    const Parts parts = NameAndButtonsAt(side, target);
    if (!isNew && HiddenBy(parts, target) + HiddenSoonBy(parts, target, flight, OF_TARGET) <= 0) return;
    float least = isNew ? 1e9f : CostOf(side, target, flight) * MUCH_BETTER;
    const auto tryAll = [&](int right, int up, float farthest) {
        for (float along = 0; along <= farthest; along += STEP)
            for (const float way : {along, -along}) {
                if (least <= 0) return;
                const Side other{right, up, way};
                if (const float cost = CostOf(other, target, flight); cost < least) least = cost, side = other;
            }
    };
    const float height = NAME_HEIGHT + BUTTONS_HEIGHT + Menu.Information, width = std::max(Menu.Reach.x, Menu.Reach.y);
    tryAll(0, 0, width);
    for (const int way : {1, -1}) tryAll(way, 0, (height + target.height) / 2);
    for (const int way : {-1, 1}) tryAll(0, way, width);
}

}  // namespace qd
