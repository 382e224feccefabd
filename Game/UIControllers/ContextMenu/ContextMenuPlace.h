#pragma once
#include "Platform/Math/Shapes.h"
#include <optional>

namespace qd {

class ContextMenuController;
class ICommonView;

// Where the menu stands: its name above the target and its buttons below, as far as the screen and what else is on it
// let them. A target without a picture, such as a fleet in its dock, has the menu beside its tab.
class ContextMenuPlace {
public:
    explicit ContextMenuPlace(ContextMenuController& menu) : mMenu(menu) {}
    void BeginAnew();  // with another target
    void SetButtonsReach(float reach) { mButtonsReach = reach; }
    void SetNeedsRoom(bool needsRoom) { mNeedsRoom = needsRoom; }
    void Follow();             // in each frame
    Rect ButtonsArea() const;  // in units from the middle of the screen
private:
    void StandBesideTab(const Rect& tab);
    Vector2 StandAround(const Vector2& low, const Vector2& high, bool isEmptyPlace);
    void StayBehind(const ICommonView& view, const Vector2& target);
    float HeightBelow() const;
    float HighestAt(float x) const;

    ContextMenuController& mMenu;
    float mButtonsReach = 0;          // to the right, from the middle one
    bool mNeedsRoom = false;          // the view moves once, so that all of the menu is seen
    Vector2 mLastLow{};               // where the target was in the last frame
    std::optional<Vector2> mLastPos;  // of a target on a map: in the game, and its pixel
    Vector2 mLastPixel{};
    Vector2 mLeftBehind{};  // from such a target to where its menu stays, in pixels
};

}  // namespace qd
