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

// The arrow of a script: it stands beside its target and points at it, so that the target can be read.
class ArrowDialogController : public FollowEntityDialog {
    DESCRIBED(ArrowDialogController, FollowEntityDialog)
    FIELD(WeakRef<Sprite>, ArrowSprite);
    FIELD(std::vector<ArrowSpriteModes>, Modes);
    FIELD(std::string, DefaultSprite);  // for arrows without a mode
    DESCRIBED_END
public:
    enum class ArrowDir { Left, Right, Up, Down };  // the direction in which it points
    void SetArrowDir(ArrowDir dir);
    void SetArrowMode(std::string_view mode);  // an unknown mode changes nothing
    // Script ids, and "object:TYPE" for what stands in the view: in each moment it points at the first that the player
    // can see, so it leads them through several dialogs. Empty: at nothing.
    void SetTargets(std::string_view list);
    void SetEntityTarget(Entity* entity);  // these two take the place of that list
    void SetGridPosTarget(const Vector2& cell);
    // What the newest arrow points at, as it is seen in the interface; nothing without one.
    static std::optional<Rect> PointedAt();
protected:
    void OnLateFrame() override;
    void PlaceOver(const Rect& seen) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ArrowDialogController>();
    bool FollowFirst();
    void EndList();
    std::vector<std::string> mTargets;
    bool mGuides = false;   // it points at what `mTargets` names
    bool mIsOnHud = false;  // its target belongs to the HUD, and not to a menu over the game
    ArrowDir mDir = ArrowDir::Down;
    Rect mSeen{};  // where its target is seen
    static WeakRef<ArrowDialogController> sNewest;
};

}  // namespace qd
