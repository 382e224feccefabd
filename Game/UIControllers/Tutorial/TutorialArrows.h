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

// The arrow that a script shows. It is beside its target and points at it, so that the target stays readable.
class ArrowDialogController : public FollowEntityDialog {
    DESCRIBED(ArrowDialogController, FollowEntityDialog)
    FIELD(WeakRef<Sprite>, ArrowSprite);
    FIELD(std::vector<ArrowSpriteModes>, Modes);
    FIELD(std::string, DefaultSprite);  // used if no mode is set
    DESCRIBED_END
public:
    enum class ArrowDir { Left, Right, Up, Down };  // where the arrow points
    void SetArrowDir(ArrowDir dir);
    void SetArrowMode(std::string_view mode);  // does nothing if the mode is unknown
    // Sets a list of script ids. "object:TYPE" stands for an object in the view. The arrow always points at the first
    // target in the list that is visible, so it can lead the player through several dialogs. An empty list hides the
    // arrow.
    void SetTargets(std::string_view list);
    void SetEntityTarget(Entity* entity);  // this function and the next one replace the list
    void SetGridPosTarget(const Vector2& cell);
    // The area of the newest arrow's target on the screen. None if there is no arrow.
    static std::optional<Rect> PointedAt();
protected:
    void OnLateFrame() override;
    void PlaceOver(const Rect& seen) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ArrowDialogController>();
    bool FollowFirst();
    void EndList();
    std::vector<std::string> mTargets;
    bool mGuides = false;   // whether the target comes from `mTargets`
    bool mIsOnHud = false;  // whether the target is part of the head-up display, and not of a menu over the game
    ArrowDir mDir = ArrowDir::Down;
    Rect mSeen{};  // the target's area on the screen
    static WeakRef<ArrowDialogController> sNewest;
};

}  // namespace qd
