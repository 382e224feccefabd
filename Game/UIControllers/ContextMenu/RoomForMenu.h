#pragma once
#include "Platform/Math/Shapes.h"
#include <array>
#include <span>
#include <vector>

namespace qd {

// Finds a place for a menu on a map, beside its target. The menu shouldn't hide the target, the HUD or the way of a
// fleet. All values are in units of the interface, from the middle of the screen.
class RoomForMenu {
public:
    struct Parts {  // the name stands above its place, the buttons hang below theirs
        Vector2 Name{}, Buttons{};
    };
    struct Extent {  // how large the menu is, as far as it is open
        float HalfName = 0;
        Vector2 Reach{};  // how far the buttons reach to the left and right of the main one
        float Information = 0;
        Vector2 HalfScreen{};
        bool operator==(const Extent&) const = default;
    };
    // Where the menu stands: all of it on one side of the target, or around the target if `Right` and `Up` are 0.
    struct Side {
        int Right = 0, Up = 0;  // 1, 0 or -1
        float Along = 0;        // how far the menu is from the middle of that side
        bool operator==(const Side&) const = default;
    };
    static constexpr float NAME_HEIGHT = 56, BUTTONS_HEIGHT = 148;  // the second with the labels below the buttons
    static constexpr float HALF_INFORMATION = 176;

    Extent Menu;
    // What the menu shouldn't cover: the rest of the HUD, and the routes that the map shows.
    std::vector<Rect> Obstacles, Routes;

    // `flight` lists where the target will be while the player decides, relative to its present place. The menu avoids
    // these places, too. If `isNew` is false, `side` changes only if the menu hides something there, and only to a much
    // better side.
    using Flight = std::span<const Vector2>;
    void Choose(Side& side, bool isNew, const Rect& target, Flight flight) const;
    Parts PartsAt(const Side& side, const Rect& target) const;
    std::array<Rect, 3> AreasOf(const Parts& parts) const;  // name, buttons and information
private:
    Vector2 Within(const Vector2& place) const;
    float CostOf(const Side& side, const Rect& target, Flight flight) const;
    Vector2 NameOver(const Vector2& buttons, const Side& side, const Rect& target) const;
    float HiddenBy(const Parts& parts, const Rect& target) const;
    enum Way { OF_TARGET, OF_ALL };
    float HiddenSoonBy(const Parts& parts, const Rect& target, Flight flight, Way ways) const;
};

}  // namespace qd
