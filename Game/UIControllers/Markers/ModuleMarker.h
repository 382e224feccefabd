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

// A marker above a building. It gets smaller when the player zooms out. A tap opens the building's menu, or empties a
// mine that is full.
class ModuleMarker : public ZelBehaviour {
    DESCRIBED(ModuleMarker, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Body);  // hidden while the building's menu is open
    FIELD(WeakRef<Sprite>, mIcon);                 // shows what the player can do with the building
    METHOD(OnClick);
    DESCRIBED_END
    void Init(ModuleController& module, std::string_view kind, std::string_view icon);
    bool IsFor(const ModuleController& module, std::string_view kind) const;
    // Whether the player has just tapped the marker to empty its mine. The marker is invisible then, but still takes
    // taps, so that they don't open the building's menu.
    bool IsAnswering() const { return mAnsweredBy > 0; }
    void OnClick();
protected:
    void OnLateFrame() override;
private:
    ControlledEntity* Entity() const;
    static bool IsCovered(const Rect& place);
    WeakRef<ModuleController> mModule;
    std::string mKind;
    double mAnsweredBy = 0;  // the time at which a tapped marker will be removed, or 0 if the player hasn't tapped it
};

// Shows how much the player has just got from a mine. The text rises above the mine and disappears.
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
    float mAside = 0;  // how far the text has moved sideways to make room for others
};

// All markers in the base. They show what buildings are doing, with the time that is left, and what the player could
// begin or collect. A marker is removed when what it shows is no longer true.
class ModuleMarkers : public Disposable {
public:
    explicit ModuleMarkers(BaseQueueAgent& agent);
    void Update(float dt);
    void Dispose() override;
private:
    void Request() { mIsStale = true; }
    void ShowMarks();
    void Show(ModuleController& module, std::string_view kind, std::string_view icon);
    void ShowCollected(BaseModule& module, int amount);
    void Clear();
    WeakRef<BaseQueueAgent> mAgent;
    Ref<SceneObject> mLayer;
    std::vector<WeakRef<ModuleMarker>> mMarkers, mKept;
    TemplateRef mPin{"UIAssets/Markers/Pin"}, mTimer{"UIAssets/Markers/Timer"}, mBanked{"UIAssets/Markers/Banked"};
    bool mIsStale = true;
};

}  // namespace qd
