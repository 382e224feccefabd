#pragma once
#include "Game/UIControllers/ContextMenu/RoomForMenu.h"
#include <optional>
#include <span>

namespace qd {

class ContextMenuController;
class ControlledEntity;
class ICommonView;
class ObjectController;
class ScrollCamera;

// Where the menu stands: its name above the target and its buttons below, as far as the screen and what else is on it
// let them. In the base the view moves until there is room; on a map, where all lies close together and flies about,
// the menu takes another side of its target and then stands still, so that a press meets what it is meant for. One
// without a picture, such as a fleet in its dock, has it beside its tab.
class ContextMenuPlace {
public:
    explicit ContextMenuPlace(ContextMenuController& menu) : mMenu(menu) {}
    void BeginAnew();  // with another target
    void SetButtonsReach(float left, float right) { mButtonsReach = {left, right}; }
    void SetNeedsRoom(bool needsRoom) { mNeedsRoom = needsRoom; }
    void Follow();                  // in each frame
    void ReturnForPress();          // before it is known what that meets
    std::span<const Rect> Areas();  // of its name and its buttons, in units from the middle of the screen
private:
    using Parts = RoomForMenu::Parts;
    struct Fit {            // on a map, where it stands
        float Hidden = 0;   // parts of the target
        float Apart = 0;    // units between them
        float Outside = 0;  // of the screen
    };
    RoomForMenu::Extent Measure() const;
    float HalfName() const;
    bool ReachesFor(const Parts& parts) const;
    Fit FitOf(const Parts& parts, const Rect& target) const;
    bool HasToMove(const Parts& parts, const Rect& target) const;
    Vector2 Steady(const Vector2& middle) const;
    Vector2 GroundOnScreen(const ICommonView& view, const ControlledEntity* target);
    RoomForMenu::Flight FindFlight(const ObjectController* target);
    void FindOthers();
    void AddWay();
    void StandBeside(const Rect& target, const Vector2& ground, const ObjectController* flying);
    void Place();
    bool IsPointedAt() const;
    bool IsHandNear();
    void StandBesideTab(const Rect& tab);
    Vector2 StandAround(const Vector2& low, const Vector2& high, bool isEmptyPlace);
    void Show(bool isShown);
    void WaitForCamera(const ScrollCamera& scroll, const Vector2& low);
    float HeightBelow() const;
    float HighestAt(float x) const;

    ContextMenuController& mMenu;
    Vector2 mButtonsReach{};  // to the left and right, from the main one
    bool mNeedsRoom = false;  // the view moves once, so that all of the menu is seen
    Vector2 mLastLow{};       // where the target was in the last frame
    int mFrames = 0;          // until it is open
    float mOpensFor = 0;      // seconds
    bool mIsOpen = false;
    std::array<Rect, 2> mAreas{};
    // On a map:
    std::optional<Parts> mStands;
    Parts mBefore;  // until it last moved, which was so many seconds ago
    float mSinceMove = 0, mSettlesFor = 0;
    Fit mFit;                          // as it came to rest
    Vector2 mGround{}, mLastGround{};  // on the map, and where that was seen in the last frame
    float mAge = 0;                    // seconds
    Vector2 mBegan{}, mPointer{};      // the first: as it opened; and since when it rests at the second
    double mPointerSince = 0;
    bool mWasGliding = false, mIsFollowed = false;  // by the camera
    RoomForMenu::Side mSide;
    RoomForMenu mRoom;  // as it was a moment ago
    std::vector<Vector2> mFlight;
};

}  // namespace qd
