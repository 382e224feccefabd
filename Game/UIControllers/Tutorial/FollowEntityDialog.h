#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

class Entity;
class Widget;

// Opened and led by a script of the server.
class ScriptedDialogController : public DialogController {
    DESCRIBED(ScriptedDialogController, DialogController)
    DESCRIBED_END
};

// Lies over what a lesson speaks of and follows it in each frame: a part of the interface, something in the scene, or a
// cell of the base's grid. It stays where it was when that has gone, and keeps nothing alive; its script closes it.
class FollowEntityDialog : public ScriptedDialogController {
    DESCRIBED(FollowEntityDialog, ScriptedDialogController)
    FIELD(bool, ResizeToTarget) = false;       // as large as the part of the interface
    FIELD(WeakRef<Widget>, WidgitToPosition);  // what is moved there; none: the whole overlay
    DESCRIBED_END
public:
    void SetEntityTarget(Entity* entity);
    void SetSceneObjectTarget(SceneObject* object);
    void SetGridPosTarget(const Vector2& cell);
    SceneObject* Target() const { return mObject.Get(); }  // of the interface
protected:
    void OnLateFrame() override { Follow(); }
    virtual void OnSizeChanged(int /*height*/, int /*width*/) {}
    // Over what is seen of the target, in the interface's units; of no size for a cell.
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

// Its frame closes in on the target.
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
