#pragma once
#include "Game/UIControllers/Tutorial/TutorialArrows.h"
#include "Lib/Engine/Script/ScriptFunctionLibrary.h"
#include "Lib/Engine/UIManagement/DialogQueue.h"
#include "Platform/Math/Color.h"

namespace qd {

// Commands that show the player where to look: an arrow, overlays that follow an object, and marks on the ground of the
// base.
class PointingCommands : public ScriptFunctionLibrary {
    using Text = std::string_view;
public:
    using ArrowDir = ArrowDialogController::ArrowDir;
    enum class Hides { NEVER, ON_RESUME };  // whether the arrow disappears when the script goes on
    ScriptCommands GetCommands() const override;
    void Dispose() override;
    void OnResumeServer() override;
    void OnPauseStateChanged(bool isPaused) override;

    using ArrowCall = CallWith<ArrowDialogController*>;
    // Calls `use` once the arrow is loaded. If this is called again before that, only the last call counts.
    void GetArrow(Ref<ArrowCall> use, Hides hides);
    void PointArrowAtEntity(Entity& entity, ArrowDir dir, Hides hides, Text mode);
    void PointArrowAtGridPos(const Vector2& cell, ArrowDir dir, Hides hides, Text mode);
    void LoadFollowDialogAtGridPosition(Text name, Text path, int x, int y);
    void ShowFootprintAt(Text name, float x, float y, float width, float height, Color32 color);
private:
    static constexpr Logger log = Log::GetLoggerForClass<PointingCommands>();
    static Hides When(bool autoHide) { return autoHide ? Hides::ON_RESUME : Hides::NEVER; }
    void PointArrowAt(Text target, ArrowDir dir, bool autoHide) { PointArrowModeAt(target, dir, autoHide, {}); }
    void PointArrowModeAt(Text target, ArrowDir dir, bool autoHide, Text mode);
    void PointArrowAtCell(Vector2 cell, ArrowDir dir, bool autoHide) {
        PointArrowAtGridPos(cell, dir, When(autoHide), {});
    }
    void PointArrowModeAtCell(Vector2 cell, ArrowDir dir, bool autoHide, Text mode) {
        PointArrowAtGridPos(cell, dir, When(autoHide), mode);
    }
    void LoadFollowDialogAtEntity(Text name, Text path, Text target);
    void LoadFollowDialogAtEntityOnUILayer(Text name, Text path, Text target, Text layer);
    void LoadPositionTweenDialogFromTargets(Text name, Text path, Text from, Text to);
    void HideFootprint(Text name);

    static void OnArrowLoaded(SceneObject* arrow, PointingCommands& asker);
    void AimAtTarget(ArrowDialogController* arrow, Text target, ArrowDir dir, Text mode);
    void AimAtEntity(ArrowDialogController* arrow, WeakRef<Entity> entity, ArrowDir dir, Text mode);
    void AimAtCell(ArrowDialogController* arrow, Vector2 cell, ArrowDir dir, Text mode);
    void LoadFollowDialog(Text name, Text path, int layer, Ref<DialogLoadCall> onLoad);
    void FollowTarget(SceneObject* dialog, Text target);
    void FollowCell(SceneObject* dialog, Vector2 cell);
    void TweenBetween(SceneObject* dialog, WeakRef<SceneObject> from, WeakRef<SceneObject> to);
    std::string MarkName(Text name) const;

    Ref<ArrowDialogController> mArrow;
    Ref<ArrowCall> mWaitingForArrow;
    Hides mHides = Hides::NEVER;
    bool mIsArrowLoading = false;
    std::vector<std::string> mFootprints;
};

}  // namespace qd
