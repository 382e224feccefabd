#pragma once
#include "Platform/Math/Shapes.h"
#include <optional>
#include <span>

namespace qd {

class ContextMenuController;

// Where the menu stands: its name above the target and its buttons below, as far as the screen and what else is on it
// let them. In the base the view moves until there is room; on a map, where all lies close together and flies about,
// the menu takes another side of its target. One without a picture, such as a fleet in its dock, has it beside its tab.
class ContextMenuPlace {
public:
    explicit ContextMenuPlace(ContextMenuController& menu) : mMenu(menu) {}
    void BeginAnew();  // with another target
    void SetButtonsReach(float left, float right) { mButtonsReach = {left, right}; }
    void SetNeedsRoom(bool needsRoom) { mNeedsRoom = needsRoom; }
    void Follow();             // in each frame
    Rect NameArea() const;     // in units from the middle of the screen
    Rect ButtonsArea() const;  // the same
private:
    // On a map: around the target, or all of it on one side: to the right or left (1, -1), up or down.
    struct Side {
        int Right = 0, Up = 0;
    };
    struct Parts {  // the name stands above its place, the buttons hang below theirs
        Vector2 Name{}, Buttons{};
    };
    Parts PartsAt(const Side& side, const Rect& target) const;
    float HiddenBy(const Parts& parts, std::span<const Rect> others) const;
    void AddWay(std::vector<Rect>& areas) const;
    void StandBeside(const Rect& target);
    bool IsPointedAt() const;
    Rect NameAreaAt(const Vector2& place) const;
    Rect ActionsAreaAt(const Vector2& place) const;
    Vector2 Reach() const;  // of the buttons and the area, to the left and right of their place
    void StandBesideTab(const Rect& tab);
    Vector2 StandAround(const Vector2& low, const Vector2& high, bool isEmptyPlace);
    float HeightBelow() const;
    float HighestAt(float x) const;

    ContextMenuController& mMenu;
    Vector2 mButtonsReach{};       // to the left and right, from the main one
    bool mNeedsRoom = false;       // the view moves once, so that all of the menu is seen
    Vector2 mLastLow{};            // where the target was in the last frame
    std::optional<Parts> mStands;  // on a map, from the middle of its target
    Side mSide;
};

}  // namespace qd
