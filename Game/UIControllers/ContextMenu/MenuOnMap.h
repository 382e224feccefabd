#pragma once
#include "Game/UIControllers/ContextMenu/RoomForMenu.h"
#include <optional>

namespace qd {

class ContextMenuController;
class ControlledEntity;
class ICommonView;

// Places the context menu on a map, where things lie close together and fly about. The menu opens beside its target,
// and stays where it is while the target flies on, so that no button escapes the finger. When the map moves, the menu
// goes along. It finds a new place once it no longer looks as if it belonged to its target.
class MenuOnMap {
public:
    using Parts = RoomForMenu::Parts;
    explicit MenuOnMap(const ContextMenuController& menu) : mMenu(menu) {}
    void FindNewPlace();               // the menu has another target
    void Forget() { mPlace.reset(); }  // the menu looks for a new place
    // Called in each frame. `shown` is the menu's target, or null for a place of the map.
    const Parts& Follow(const Rect& target, const ControlledEntity* shown, const RoomForMenu::Extent& extent);
    // Called before a press. If the menu has moved since the player decided to press one of its buttons, it goes back
    // to where it was then. Null if the menu hasn't moved.
    const Parts* Return();
private:
    struct Fit {            // how well the menu fits its target
        float Hidden = 0;   // the part of the target that the menu covers
        float Apart = 0;    // units between the menu and the target
        float Outside = 0;  // units by which the menu leaves the screen
    };
    Fit FitOf(const Parts& parts, const Rect& target) const;
    bool HasToMove(const Rect& target, double now) const;
    void NotePlace();
    bool IsPointerOver(const Parts& parts) const;
    bool HasPointerMoved(double now);
    Vector2 Carried(const ICommonView& view, const ControlledEntity* shown, const Vector2& middle);
    RoomForMenu::Flight FindFlight(const ControlledEntity* shown);
    void FindOthers();
    void AddRoute();

    const ContextMenuController& mMenu;
    RoomForMenu mRoom;  // knows what else is on the screen; updated a few times a second
    RoomForMenu::Side mSide;
    std::optional<Parts> mPlace;
    Fit mFit;  // how well the menu fitted when it stopped moving
    struct Past {
        Parts Place;
        double Since;
    };
    std::vector<Past> mPast;  // where the menu was on the screen a moment ago
    double mOpenedAt = 0, mMovedAt = 0, mMovesUntil = 0;
    // A place of the map below the target, and where this place was on the screen in the last frame.
    Vector2 mGround{}, mGroundSeen{};
    // Whether the camera followed the target in the last frame, or was on its way there.
    bool mIsFollowed = false, mWasGliding = false;
    Vector2 mPointerAtStart{}, mPointer{};  // the pointer when the menu opened, and in the last frame
    double mPointerMovedAt = 0;             // when the pointer last moved
    std::vector<Vector2> mFlight;
};

}  // namespace qd
