#include "Game/UIControllers/Hud/BaseHudController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Hud/HudFlyouts.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(BaseHUDComponent)
DESCRIBE(HUDAnchorPoint)
DESCRIBE(BaseHudController)

void BaseHUDComponent::OnViewSwitch(ViewType view) {
    if (const DisplayMode display = KindOf(view).Display; display != DisplayMode::AS_BEFORE)
        Object().SetActive(display == DisplayMode::HOME);
}

void BaseHudController::OnCreated() {
    DialogController::OnCreated();
    InitContext();
    const proto::DeviceTypes device = GfxQualitySettings::Inst().CurrentDevice;
    const bool isTablet = device == proto::DeviceTypes::Tablet;
    const auto* points = &DesktopAnchorPoints;
    if (isTablet) points = &TabletAnchorPoints;
    else if (device == proto::DeviceTypes::Mobile) points = &MobileAnchorPoints;
    for (const HUDAnchorPoint& point : *points) LoadComponent(point, isTablet);
    doors::Views::OnViewTypeChanged.Add<&BaseHudController::ShowFor>(this);
    ShowFor(doors::RootView::CurrentViewType());
    if (const Ref<BaseController> base = doors::RootView::Base())
        base->OnInitialDataLoaded.Add<&BaseHudController::ResponseOnInitialDataLoaded>(this);
    doors::Hud::OpenFlyout.Set<&BaseHudController::OpenFlyout>(this);
    MysteryBoxController::OnMysteryBoxUpdated.Add<&BaseHudController::ResponseOnMysteryBoxes>(this);
    ResponseOnMysteryBoxes();
}

// Sets the values that the head-up display needs. The display may be loaded more than once, so existing values aren't
// changed.
void BaseHudController::InitContext() {
    Context& root = Context::Root();
    if (!root.Item("hud.availabletobuild")) {
        root.SetItem("hud.availabletobuild", 0);
        if (const Ref<BaseController> base = doors::RootView::Base()) base->Counts().RequestModuleCount();
    }
    for (const char* name : {"hud.findingFleet", "hud.mysteryBoxTally"})
        if (!root.Item(name)) root.SetItem(name, 0);
}

void BaseHudController::LoadComponent(const HUDAnchorPoint& point, bool isTablet) {
    const Template* content = point.Template.Get();
    if (!content || !point.Anchor) return;
    SceneObject& corner = AddChild(*point.Anchor, *content);
    auto* component = corner.Get<BaseHUDComponent>();
    if (!component)
        return log.Error("What stands at ", point.Anchor->Name(), " is no BaseHUDComponent: its template is wrong");
    mComponents.emplace_back(component);
    const std::string& place = point.Anchor->Name();
    if (isTablet && place != "TopCentre")
        corner.SetLocalScale(Vector3(Vector2(place.starts_with("Top") ? TABLET_SCALE_TOP : TABLET_SCALE_BOTTOM), 1));
}

void BaseHudController::ShowFor(ViewType view) {
    for (const auto& component : mComponents)
        if (component) component->OnViewSwitch(view);
}

void BaseHudController::ResponseOnMysteryBoxes() {
    int count = 0;
    for (const auto& box : AllInBase<MysteryBoxController>()) count += box->IsDisposed() ? 0 : box->Count();
    Context::Root().SetItem("hud.mysteryBoxTally", count);
}

// The objects of the base may have been replaced, so the widgets must bind to them again.
void BaseHudController::ResponseOnInitialDataLoaded() {
    if (m_Base) m_Base->ForceFullRebind();
}

void BaseHudController::OpenFlyout(std::string_view name) const {
    if (auto* flyouts = Object().GetInSubtree<HudFlyoutManager>(Inactive::INCLUDE)) flyouts->OpenFlyout(name);
}

}  // namespace qd
