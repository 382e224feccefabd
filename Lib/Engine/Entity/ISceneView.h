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

// What the scroll camera and the input modes need to know about the current view. There are three kinds of positions:
// on the screen (in pixels, from the lower left corner), in the game's world, and scroll positions, which the scroll
// camera uses.
class ISceneView {
public:
    inline static Slot<ISceneView*()> Current;  // null while no view is shown

    virtual ScrollCamera* GetScrollCamera() const = 0;
    virtual void InitCameraPosition(SceneObject& camera) = 0;
    // Moves the camera, but not beyond the bounds of the view.
    virtual void SetScrollPos(Vector2& position, SceneObject& camera) = 0;
    virtual Vector2 ScreenToGamePos(const Vector2& screen, const Camera& camera) const = 0;
    virtual Vector2 GameToScrollPos(const Vector2& game) const { return game; }
    // Returns where a position of the game's world is drawn in the scene. The two positions only differ on maps.
    virtual Vector2 ToDisplayPos(const Vector2& game) const { return game; }
    // For cameras with perspective: the position on the ground that is seen at `screen`.
    virtual Vector3 FromDisplayPos3(const Vector2& /*screen*/) const { return {}; }
    // On a planet, the shortest way may lead round it.
    virtual Vector2 ShortestWay(const Vector2& from, const Vector2& to) const { return to - from; }

    // Where a position of the game's world, or a whole entity, is on the screen. The result can lie beyond the edges
    // of the screen. Nothing if there is no camera.
    std::optional<Vector2> OnScreen(const Vector2& game) const;
    std::optional<Rect> OnScreen(const Entity& entity) const;
    // Scrolls the view by a distance in pixels. A planet turns until its point at `screen` has moved that far.
    void ScrollBy(const Vector2& pixels, const Vector2& screen, float seconds);

    // Called for actions that no entity and no dialog has used. Return true if the view uses the action.
    virtual bool OnSystemAction(ACTION_TYPE) { return false; }
    virtual bool OnEmptySpaceAction(ACTION_TYPE) { return false; }
    virtual bool IgnoreEmptySpaceClick() const { return false; }
    virtual bool OnLockRemoved() { return true; }
    // Whether the player can select this entity by touching empty space near it.
    virtual bool AcceptsNearTouch(const Entity&) const { return false; }

    virtual bool IsBattle() const { return false; }
    virtual bool IsMap() const { return false; }
    // These functions are only called on maps.
    virtual void OnMove() {}
    virtual void ForgetMoveActionOnClick() {}
    virtual void PerformMoveActionIfRequired() {}
    virtual bool MultiObjectSelect() { return false; }
    virtual void UpdatePosText() {}
protected:
    ~ISceneView() = default;
};

}  // namespace qd
