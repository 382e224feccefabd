#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Templates/Template.h"

namespace qd {

// The widgets in one corner of the head-up display. They are visible in the base and on maps, but not in battles.
class BaseHUDComponent : public ZelBehaviour {
    DESCRIBED(BaseHUDComponent, ZelBehaviour)
    DESCRIBED_END
public:
    virtual void OnViewSwitch(ViewType view);
};

struct HUDAnchorPoint {
    DESCRIBED_RECORD(HUDAnchorPoint)
    FIELD(WeakRef<SceneObject>, Anchor);  // the object is named after its corner, such as "TopLeft"
    FIELD(TemplateRef, Template);         // contains a `BaseHUDComponent` at its root
    DESCRIBED_END
};

// The head-up display in the base and on maps. It shows what the player has, and the buttons that open everything else.
// The session opens it once the base is loaded. `HudActions.cpp` lists the buttons.
class BaseHudController : public DialogController {
    DESCRIBED(BaseHudController, DialogController)
    FIELD(std::vector<HUDAnchorPoint>, DesktopAnchorPoints);
    FIELD(std::vector<HUDAnchorPoint>, MobileAnchorPoints);
    FIELD(std::vector<HUDAnchorPoint>, TabletAnchorPoints);
    FIELD(WeakRef<ContextPathComponent>, m_Base);  // the parent of all widgets that show values of the base
    DESCRIBED_END
public:
    void OpenFlyout(std::string_view name) const;
protected:
    void OnCreated() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseHudController>();
    static constexpr float TABLET_SCALE_TOP = 0.75f, TABLET_SCALE_BOTTOM = 0.9f;
    static void InitContext();
    void LoadComponent(const HUDAnchorPoint& point, bool isTablet);
    void ShowFor(ViewType view);
    void ResponseOnMysteryBoxes();
    void ResponseOnInitialDataLoaded();
    std::vector<WeakRef<BaseHUDComponent>> mComponents;
};

}  // namespace qd
