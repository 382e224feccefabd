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
    void BeginAnew();                   // with another target
    void Forget() { mStands.reset(); }  // it finds its place anew
    // In each frame. `shown` is what the menu is about; null: a place of the map.
    const Parts& Follow(const Rect& target, const ControlledEntity* shown, const RoomForMenu::Extent& extent);
    // Called before a press. If the menu has moved since the player decided to press one of its buttons, it goes back
    // to where it was then. Null if it hasn't.
    const Parts* Return();
private:
    struct Fit {            // of the menu to its target
        float Hidden = 0;   // parts of the target
        float Apart = 0;    // units between them
        float Outside = 0;  // of the screen
    };
    Fit FitOf(const Parts& parts, const Rect& target) const;
    bool HasToMove(const Rect& target, double now) const;
    void NotePlace();
    bool ReachesFor(const Parts& parts) const;
    bool IsHandNear(double now);
    Vector2 Carried(const ICommonView& view, const ControlledEntity* shown, const Vector2& middle);
    RoomForMenu::Flight FindFlight(const ControlledEntity* shown);
    void FindOthers();
    void AddWay();

    const ContextMenuController& mMenu;
    RoomForMenu mRoom;  // as it was a moment ago
    RoomForMenu::Side mSide;
    std::optional<Parts> mStands;
    Fit mFit;  // as it came to rest
    struct Past {
        Parts Place;
        double Since;
    };
    std::vector<Past> mPast;  // where the menu was on the screen a moment ago
    double mOpenedAt = 0, mMovedAt = 0, mRestsFrom = 0;
    Vector2 mGround{}, mGroundSeen{};  // a place of the map below the target, and where that was in the last frame
    bool mIsFollowed = false, mWasGliding = false;  // in the last frame the camera followed it, or was on its way there
    Vector2 mHandBegan{}, mHand{};                  // the pointer when the menu opened, and in the last frame
    double mHandSince = 0;                          // the pointer rests from then on
    std::vector<Vector2> mFlight;
};

}  // namespace qd
