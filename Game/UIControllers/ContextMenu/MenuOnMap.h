#pragma once
#include "Game/UIControllers/ContextMenu/RoomForMenu.h"
#include <optional>

namespace qd {

class ContextMenuController;
class ControlledEntity;
class ICommonView;

// Where the menu stands on a map, where all lies close together and flies about: beside its target, and still while
// that flies on, or the buttons would fly away from the hand. The map takes it along. Once the two no longer look as if
// they belonged together, it moves, and rests again.
class MenuOnMap {
public:
    using Parts = RoomForMenu::Parts;
    explicit MenuOnMap(const ContextMenuController& menu) : mMenu(menu) {}
    void BeginAnew();                   // with another target
    void Forget() { mStands.reset(); }  // it finds its place anew
    // In each frame. `shown` is what the menu is about; null: a place of the map.
    const Parts& Follow(const Rect& target, const ControlledEntity* shown, const RoomForMenu::Extent& extent);
    // For a press that was on its way to where a button was as the hand decided. Null: there was none.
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
    std::vector<Past> mPast;  // where it was on the screen a moment ago
    double mOpenedAt = 0, mMovedAt = 0, mRestsFrom = 0;
    Vector2 mGround{}, mGroundSeen{};  // a place of the map below the target, and where that was in the last frame
    bool mIsFollowed = false, mWasGliding = false;  // by the camera; that one, to the target
    Vector2 mHandBegan{}, mHand{};                  // as it opened, and since when it rests where it is
    double mHandSince = 0;
    std::vector<Vector2> mFlight;
};

}  // namespace qd
