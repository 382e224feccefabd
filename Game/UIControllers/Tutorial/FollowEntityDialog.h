#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

class Entity;
class Widget;

class ScriptedDialogController : public DialogController {
    DESCRIBED(ScriptedDialogController, DialogController)
    DESCRIBED_END
};

// Base class of overlays that mark what a lesson is about. The target is a widget, an object in the scene, or a cell of
// the base's grid. The overlay follows it in each frame.
class FollowEntityDialog : public ScriptedDialogController {
    DESCRIBED(FollowEntityDialog, ScriptedDialogController)
    FIELD(bool, ResizeToTarget) = false;
    // the widget that is moved to the target; if empty, the whole overlay is moved
    FIELD(WeakRef<Widget>, WidgitToPosition);
    DESCRIBED_END
public:
    void SetEntityTarget(Entity* entity);
    void SetSceneObjectTarget(SceneObject* object);
    void SetGridPosTarget(const Vector2& cell);
    SceneObject* Target() const { return mObject.Get(); }  // null if the target isn't a widget
protected:
    void OnLateFrame() override { Follow(); }
    virtual void OnSizeChanged(int /*height*/, int /*width*/) {}
    // Moves the overlay to the visible part of the target. `seen` is in units of the interface. If the target is a cell
    // of the grid, the size of `seen` is 0.
    virtual void PlaceOver(const Rect& seen);
    void Follow();
private:
    static constexpr Logger log = Log::GetLoggerForClass<FollowEntityDialog>();
    void FollowWidget(const InterfaceElement& target);
    enum class Kind { NONE, ENTITY, OBJECT, CELL };
    Kind mKind = Kind::NONE;
    WeakRef<Entity> mEntity;
    WeakRef<SceneObject> mObject;
    Vector2 mCell{};
};

// An overlay with a frame that begins large and shrinks until it fits the target.
class ResizableSizeTweenedFollowEntityDialog : public FollowEntityDialog {
    DESCRIBED(ResizableSizeTweenedFollowEntityDialog, FollowEntityDialog)
    FIELD(WeakRef<WidthTween>, WidthTweener);
    FIELD(int, FromWidthOffset) = 0;
    FIELD(int, ToWidthOffset) = 0;
    FIELD(WeakRef<HeightTween>, HeightTweener);
    FIELD(int, FromHeightOffset) = 0;
    FIELD(int, ToHeightOffset) = 0;
    DESCRIBED_END
protected:
    void OnSizeChanged(int height, int width) override;
};

}  // namespace qd
