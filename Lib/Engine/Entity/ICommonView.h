#pragma once
#include "Lib/Engine/Event/ActionType.h"
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include <optional>

namespace qd {

class Camera;
class Entity;
class SceneObject;
class ScrollCamera;

// What the scroll camera and the input modes need to know about the present scene. There are three kinds of positions:
// on the screen, in pixels from the lower left corner; in the game; and those of the scroll camera.
class ICommonView {
public:
    inline static Slot<ICommonView*()> Current;  // null while none is shown

    virtual ScrollCamera* GetScrollCamera() const = 0;
    virtual void InitCameraPosition(SceneObject& camera) = 0;
    // Limits the position to the bounds of the view, and moves the camera there.
    virtual void SetScrollPos(Vector2& position, SceneObject& camera) = 0;
    virtual Vector2 ScreenToGamePos(const Vector2& screen, const Camera& camera) const = 0;
    virtual Vector2 GameToScrollPos(const Vector2& game) const { return game; }
    // Where the main camera sees a point of the game. On a planet, the scene has other coordinates than the game.
    virtual Vector2 ToDisplayPos(const Vector2& game) const { return game; }
    // The point of the game's ground that the player sees at `screen`, for a camera with perspective.
    virtual Vector3 FromDisplayPos3(const Vector2& /*screen*/) const { return {}; }
    // The shortest way; a planet is round.
    virtual Vector2 ShortestWay(const Vector2& from, const Vector2& to) const { return to - from; }

    // Where the player sees a position of the game or a whole entity. Empty while no camera shows it. Menus, markers
    // and names only use these two functions, so they are in the right place in every view.
    std::optional<Vector2> OnScreen(const Vector2& game) const;
    std::optional<Rect> OnScreen(const Entity& entity) const;
    // Moves what is seen at `screen` by so many pixels.
    void ScrollBy(const Vector2& pixels, const Vector2& screen, float seconds);

    // Called for actions that no entity and no dialog has used. Return true if the view has used the action.
    virtual bool OnSystemAction(ACTION_TYPE) { return false; }
    virtual bool OnEmptySpaceAction(ACTION_TYPE) { return false; }
    virtual bool IgnoreEmptySpaceClick() const { return false; }
    virtual bool OnLockRemoved() { return true; }
    // Whether a touch on empty space near this entity may be meant for it. Of several such entities, the nearest one
    // gets the touch.
    virtual bool TakesNearTouch(const Entity&) const { return false; }

    virtual bool IsBattle() const { return false; }
    virtual bool IsMap() const { return false; }
    // These functions are only called on maps.
    virtual void OnMove() {}  // called when the pointer has moved
    virtual void ForgetMoveActionOnClick() {}
    virtual void PerformMoveActionIfRequired() {}
    virtual bool MultiObjectSelect() { return false; }
    virtual void UpdatePosText() {}
protected:
    ~ICommonView() = default;
};

}  // namespace qd
