#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

class Entity;
class Widget;

// The base of dialogs that a script of the server opens and controls.
class ScriptedDialogController : public DialogController {
    DESCRIBED(ScriptedDialogController, DialogController)
    DESCRIBED_END
};

// Lies over what a lesson speaks of and follows it in each frame: a part of the interface, something in the scene, or a
// cell of the base's grid. It stays where it was when that has gone, and keeps nothing alive; its script closes it.
class FollowEntityDialog : public ScriptedDialogController {
    DESCRIBED(FollowEntityDialog, ScriptedDialogController)
    FIELD(bool, ResizeToTarget) = false;       // makes the overlay as large as the target
    FIELD(WeakRef<Widget>, WidgitToPosition);  // what is moved there; none: the whole overlay
    DESCRIBED_END
public:
    void SetEntityTarget(Entity* entity);
    void SetSceneObjectTarget(SceneObject* object);
    void SetGridPosTarget(const Vector2& cell);
    SceneObject* Target() const { return mObject.Get(); }  // null if it isn't a part of the interface
protected:
    void OnLateFrame() override { Follow(); }
    virtual void OnSizeChanged(int /*height*/, int /*width*/) {}
    // Places the overlay over the visible part of the target, in the interface's units. For a cell, that has no size.
    virtual void PlaceOver(const Rect& seen);
    void Follow();
private:
    static constexpr Logger log = Log::GetLoggerForClass<FollowEntityDialog>();
    void FollowWidget(const InterfaceArea& target);
    enum class Kind { NONE, ENTITY, OBJECT, CELL };
    Kind mKind = Kind::NONE;
    WeakRef<Entity> mEntity;
    WeakRef<SceneObject> mObject;
    Vector2 mCell{};
};

// An overlay whose frame closes in on the target.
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
