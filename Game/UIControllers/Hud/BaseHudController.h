#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A corner of the heads-up display. It is there over the base and the maps, and not over a battle.
class BaseHUDComponent : public ZelBehaviour {
    DESCRIBED(BaseHUDComponent, ZelBehaviour)
    DESCRIBED_END
public:
    virtual void OnViewSwitch(ViewType view);
};

// What stands in one corner of the screen.
struct HUDAnchorPoint {
    DESCRIBED_RECORD(HUDAnchorPoint)
    FIELD(WeakRef<SceneObject>, Anchor);  // named by its corner: "TopLeft"
    FIELD(TemplateRef, Template);         // with a `BaseHUDComponent` on its root
    DESCRIBED_END
};

// What lies over the base and the maps: what the player has, and the ways to everything else. The session opens it once
// the base is known. Its buttons are rows of `HudActions.cpp`.
class BaseHudController : public DialogController {
    DESCRIBED(BaseHudController, DialogController)
    FIELD(std::vector<HUDAnchorPoint>, DesktopAnchorPoints);
    FIELD(std::vector<HUDAnchorPoint>, MobileAnchorPoints);
    FIELD(std::vector<HUDAnchorPoint>, TabletAnchorPoints);
    FIELD(WeakRef<ContextPathComponent>, m_Base);  // the parent of all that shows values of the base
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
