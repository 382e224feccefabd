#pragma once
#include "Game/UIControllers/ContextMenu/RoomForMenu.h"
#include <optional>

namespace qd {

class ContextMenuController;
class ControlledEntity;
class ISceneView;

// Places the context menu beside its target on a map. If the target flies on, the menu doesn't follow it, so that the
// player can hit the buttons. If the map moves, the menu moves with it. When the menu no longer seems to belong to its
// target, it finds a new place.
class MenuOnMap {
public:
    using Parts = RoomForMenu::Parts;
    explicit MenuOnMap(const ContextMenuController& menu) : mMenu(menu) {}
    void FindNewPlace();
    void Forget() { mPlace.reset(); }  // makes the menu look for a new place
    // Called in each frame. `shown` is the menu's target, or null if the target is a place without an object.
    const Parts& Follow(const Rect& target, const ControlledEntity* shown, const RoomForMenu::Extent& extent);
    // Called before a press. If the menu has moved just before, the player has aimed at the earlier place of a button.
    // So the menu returns to that place. Returns null if the menu hasn't moved.
    const Parts* Return();
private:
    struct Fit {            // how good the menu's place is; smaller values are better
        float Hidden = 0;   // the fraction of the target that the menu covers
        float Apart = 0;    // distance between the menu and the target
        float Outside = 0;  // how far the menu extends beyond the edge of the screen
    };
    Fit FitOf(const Parts& parts, const Rect& target) const;
    bool HasToMove(const Rect& target, double now) const;
    void NotePlace();
    bool IsPointerOver(const Parts& parts) const;
    bool HasPointerMoved(double now);
    Vector2 Carried(const ISceneView& view, const ControlledEntity* shown, const Vector2& middle);
    RoomForMenu::Flight PredictTargetPath(const ControlledEntity* shown);
    void FindOthers();
    void AddRoute();

    const ContextMenuController& mMenu;
    RoomForMenu mRoom;  // knows where there is free room on the screen; updated a few times a second
    RoomForMenu::Side mSide;
    std::optional<Parts> mPlace;
    Fit mFit;
    struct Past {
        Parts Place;
        double Since;
    };
    std::vector<Past> mPast;  // the menu's places in the last second
    double mOpenedAt = 0, mMovedAt = 0, mMovesUntil = 0;
    // A point of the map below the target, and where this point was on the screen in the last frame.
    Vector2 mGround{}, mGroundSeen{};
    // `mIsFollowed`: the camera followed the target in the last frame. `mWasGliding`: the camera was on its way to a
    // new place in the last frame.
    bool mIsFollowed = false, mWasGliding = false;
    Vector2 mPointerAtStart{}, mPointer{};  // where the pointer was when the menu opened, and in the last frame
    double mPointerMovedAt = 0;
    std::vector<Vector2> mFlight;
};

}  // namespace qd
