#pragma once
#include "Game/UIControllers/Tutorial/FollowEntityDialog.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

struct ArrowSpriteModes {
    DESCRIBED_RECORD(ArrowSpriteModes)
    FIELD(std::string, Mode);
    FIELD(std::string, SpriteName);
    DESCRIBED_END
};

// An arrow that a script shows. It is beside its target and points at it, so that it doesn't cover the target.
class ArrowDialogController : public FollowEntityDialog {
    DESCRIBED(ArrowDialogController, FollowEntityDialog)
    FIELD(WeakRef<Sprite>, ArrowSprite);
    FIELD(std::vector<ArrowSpriteModes>, Modes);
    // the arrow's usual picture; scripts can choose another one from `Modes`
    FIELD(std::string, DefaultSprite);
    DESCRIBED_END
public:
    enum class ArrowDir { Left, Right, Up, Down };
    void SetArrowDir(ArrowDir dir);
    void SetArrowMode(std::string_view mode);
    // Sets a list of targets, with commas between them. A target is the id by which scripts find a widget, or
    // "object:TYPE" for an object in the view. The arrow always points at the first target that is visible. An empty
    // list hides the arrow.
    void SetTargets(std::string_view list);
    void SetEntityTarget(Entity* entity);  // this function and `SetGridPosTarget` replace the list of targets
    void SetGridPosTarget(const Vector2& cell);
    // The area of the screen at which the newest arrow points. None if there is no arrow.
    static std::optional<Rect> PointedAt();
protected:
    void OnLateFrame() override;
    void PlaceOver(const Rect& seen) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ArrowDialogController>();
    bool FollowFirst();
    void EndList();
    std::vector<std::string> mTargets;
    bool mHasTargetList = false;  // whether the target comes from `mTargets`
    bool mIsOutsideMenu = false;  // true unless the target is a button in a context menu
    ArrowDir mDir = ArrowDir::Down;
    Rect mSeen{};
    static WeakRef<ArrowDialogController> sNewest;
};

}  // namespace qd
