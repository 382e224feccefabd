#pragma once
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

class BaseQueueAgent;
class ControlledEntity;
class BaseModule;
class ModuleController;

// Stands on a building's roof and follows it, smaller where the player looks from far. A tap on it opens the building's
// menu, or empties a mine that is full.
class ModuleMarker : public ZelBehaviour {
    DESCRIBED(ModuleMarker, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Body);  // hidden while the building's menu tells more
    FIELD(WeakRef<Sprite>, mIcon);                 // shows what could be done there
    METHOD(OnClick);
    DESCRIBED_END
    void Init(ModuleController& module, std::string_view kind, std::string_view icon);
    bool IsFor(const ModuleController& module, std::string_view kind) const;
    // It was tapped to empty its mine: it is invisible then, but still takes the taps that follow.
    bool IsAnswering() const { return mAnsweredBy > 0; }
    void OnClick();
protected:
    void OnLateFrame() override;
private:
    ControlledEntity* Entity() const;
    static bool IsCovered(const Rect& place);
    WeakRef<ModuleController> mModule;
    std::string mKind;
    double mAnsweredBy = 0;  // when the tapped marker goes, in seconds of the clock; 0: it wasn't tapped
};

// A text with the amount that the player has just got from a mine. It rises above the mine and goes.
class BankedResourceText : public ZelBehaviour {
    DESCRIBED(BankedResourceText, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<Label>, m_Amount);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Icon);
    METHOD(OnRisen);
    DESCRIBED_END
public:
    void Init(BaseModule& module, int amount);
    void OnRisen() { Object().Destroy(); }
protected:
    void OnLateFrame() override;
private:
    WeakRef<BaseModule> mModule;
    float mWidth = 0;
    float mAside = 0;  // how far it moves away from others that are still rising
};

// All markers of the base: what runs, with its time, and what the player could begin or collect. A marker is kept as
// long as what it says is true.
class ModuleMarkers : public Disposable {
public:
    explicit ModuleMarkers(BaseQueueAgent& agent);
    void Update(float dt);  // once a frame
    void Dispose() override;
private:
    void Request() { mIsStale = true; }
    void ShowMarks();
    void Show(ModuleController& module, std::string_view kind, std::string_view icon);
    void ShowBanked(BaseModule& module, int amount);
    void Clear();
    WeakRef<BaseQueueAgent> mAgent;
    Ref<SceneObject> mLayer;
    std::vector<WeakRef<ModuleMarker>> mMarkers, mKept;
    TemplateRef mPin{"UIAssets/Markers/Pin"}, mTimer{"UIAssets/Markers/Timer"}, mBanked{"UIAssets/Markers/Banked"};
    bool mIsStale = true;
};

}  // namespace qd
