#pragma once
#include "Game/UIControllers/ContextMenu/MenuOnMap.h"
#include <span>

namespace qd {

class ScrollCamera;

// Places the context menu, with the name above the target and the buttons below it. In the base, the view moves if
// there is too little room. On a map, the menu moves instead (see `MenuOnMap`). For a target that isn't on the screen,
// the menu is beside the target's tab.
class ContextMenuPlace {
public:
    explicit ContextMenuPlace(ContextMenuController& menu) : mMenu(menu), mOnMap(menu) {}
    void FindNewPlace();
    void SetButtonsReach(float left, float right) { mButtonsReach = {left, right}; }
    void SetNeedsRoom(bool needsRoom) { mNeedsRoom = needsRoom; }
    void Follow();
    // Call this when the player presses. If the menu has moved just before, it returns to the place at which the player
    // has aimed.
    void ReturnForPress();
    // Where the name and the buttons are, in units of the interface from the middle of the screen.
    std::span<const Rect> Areas();
private:
    std::optional<Rect> SeenTarget(const ISceneView& view, const ControlledEntity* shown) const;
    bool HasLeft(const Rect& target, float missing);
    void Show(bool isShown);
    void WaitForCamera(const ScrollCamera& scroll, const Vector2& low);
    void PlaceBesideTab(const Rect& tab);
    void PlaceOnMap(const Rect& target, const ControlledEntity* shown);
    Vector2 PlaceAround(const Rect& target);
    void Place(const RoomForMenu::Parts& parts);
    float HalfName() const;
    float HeightBelow() const;
    float HighestAt(float x) const;
    float BesideCorner(float x, float lowest) const;

    ContextMenuController& mMenu;
    MenuOnMap mOnMap;
    Vector2 mButtonsReach{};  // how far the buttons extend to the left and right of the main button
    bool mNeedsRoom = false;  // the view must move once, so that the whole menu is visible
    Vector2 mLastTargetPlace{};
    int mFrames = 0;      // how many frames the menu has waited for the camera until now
    float mOpensFor = 0;  // how many seconds the menu has waited for the camera until now
    bool mIsOpen = false;
    bool mIsThere = false;
    std::array<Rect, 2> mAreas{};
};

}  // namespace qd
