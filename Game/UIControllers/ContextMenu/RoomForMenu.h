#pragma once
#include "Platform/Math/Shapes.h"
#include <array>
#include <span>
#include <vector>

namespace qd {

// Finds a place beside the target for a menu on a map. The menu shouldn't cover the target, the head-up display or the
// route of a fleet. All values are in units of the interface, measured from the middle of the screen.
class RoomForMenu {
public:
    struct Parts {  // where the lower edge of the name and the upper edge of the buttons are
        Vector2 Name{}, Buttons{};
    };
    struct Extent {  // the size of the menu's visible parts
        float HalfName = 0;
        Vector2 Reach{};  // how far the buttons extend to the left and right of the main button
        float Information = 0;
        Vector2 HalfScreen{};
        bool operator==(const Extent&) const = default;
    };
    // On which side of the target the menu is. If `Right` and `Up` are both 0, the menu's name is above the target, and
    // its buttons are below it.
    struct Side {
        int Right = 0, Up = 0;  // -1 for the left or lower side, 1 for the right or upper one, otherwise 0
        float Along = 0;        // distance between the menu and the middle of this side
        bool operator==(const Side&) const = default;
    };
    // `BUTTONS_HEIGHT` includes the labels below the buttons
    static constexpr float NAME_HEIGHT = 56, BUTTONS_HEIGHT = 148;
    static constexpr float HALF_INFORMATION = 176;

    Extent Menu;
    // What the menu shouldn't cover: the head-up display, and the routes on the map.
    std::vector<Rect> Obstacles, Routes;

    // Finds the best side. `flight` lists where the target will be in the next seconds, relative to its present place.
    // The menu avoids these places, too. If `isNew` is false, the menu is already on `side`, and leaves it only for a
    // much better one.
    using Flight = std::span<const Vector2>;
    void Choose(Side& side, bool isNew, const Rect& target, Flight flight) const;
    Parts NameAndButtonsAt(const Side& side, const Rect& target) const;
    std::array<Rect, 3> AreasOf(const Parts& parts) const;
private:
    Vector2 Within(const Vector2& place) const;
    float CostOf(const Side& side, const Rect& target, Flight flight) const;
    Vector2 NameOver(const Vector2& buttons, const Side& side, const Rect& target) const;
    float HiddenBy(const Parts& parts, const Rect& target) const;
    enum AvoidedRoutes { OF_TARGET, OF_ALL };
    float HiddenSoonBy(const Parts& parts, const Rect& target, Flight flight, AvoidedRoutes avoided) const;
};

}  // namespace qd
