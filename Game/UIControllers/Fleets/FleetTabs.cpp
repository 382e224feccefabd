// The tabs of the player's fleets at the lower edge of the screen.
#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Meta/Fleets/FleetActions.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Fleets/FleetStatusDisplay.h"
#include "Game/UIControllers/Fleets/TrayMotion.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/InterfaceElement.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/Tween.h"
#include "Platform/Widgets/WidgetDepths.h"
#include <fmt/format.h>

namespace qd {

static constexpr std::string_view OPEN_SETTING = "interface.fleetExpandState";

// The tab of one fleet. An open tab is higher, and says what the fleet is doing. On maps all tabs are open. In the base
// only the tabs of the selected fleet and of fleets that are leaving are open.
class FleetTabController : public ZelBehaviour {
    DESCRIBED(FleetTabController, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Button);
    FIELD(WeakRef<SceneObject>, m_Content);
    FIELD(WeakRef<HeightTween>, m_Height);
    METHOD(OnFleetTabSelected);
    METHOD(OnDoubleClick);
    DESCRIBED_END
    void SetFleet(const ProxyFleet& fleet);

    const std::string& FleetId() const { return mFleetId; }

    void Show(bool isSelected, bool isOpen);
    void NameForScripts(bool isOfThisView);
    void OnFleetTabSelected();

    void OnDoubleClick();
private:
    std::string mFleetId;
    bool mIsOpen = false;
};

class FleetTabGroupController : public DialogController {
    DESCRIBED(FleetTabGroupController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, FleetTabTable);
    FIELD(TemplateRef, FleetTab);
    REQUIRED_FIELD(WeakRef<SceneObject>, MapTable);  // the parent of the tabs on maps, which are side by side
    FIELD(TemplateRef, MapTab);
    // the tabs have a common handle; when the player presses or drags it, this moves all of them
    REQUIRED_FIELD(WeakRef<PositionTween>, MinimiseTween);
    FIELD(float, TWEEN_MINI_POSITION) = 0;   // the position at which only the edges of the tabs are visible
    FIELD(float, TWEEN_CLOSE_POSITION) = 0;  // the position at which only the handle is visible
    // the arrow on the handle, which points the other way while the tabs are hidden
    FIELD(WeakRef<SceneObject>, Arrow);
    METHOD(OnTrayButtonDown);
    METHOD(OnTrayButtonUp);
    METHOD(OnFleetTabButtonClick);
    DESCRIBED_END

    void OnFleetTabPressed(std::string_view fleetId);
    std::optional<Rect> TabOf(const ObjectController& target);
    bool SelectFleetTab(int index);
    void SetOpenState(TrayMotion::OpenState state);  // shows or hides the tabs without an animation
    void SetOpenStateNumber(int state);

    void SetFleetSelectionDisabled(bool isDisabled) { mFleetSelectionDisabled = isDisabled; }

    bool IsFleetSelectionDisabled() const { return mFleetSelectionDisabled; }

    void OnTrayButtonDown();

    void OnTrayButtonUp() { mIsReleased = mMotion.IsDragging(); }

    void OnFleetTabButtonClick() { mWasClicked = true; }
protected:
    void OnCreated() override;

    void OnFirstFrame() override {
        if (const Ref<FleetManager> fleets = doors::RootView::Fleets()) fleets->RelaySelectFleet();
    }

    void OnShow() override { OnFirstFrame(); }

    void OnFrame() override;
private:
    static bool IsTutorial() { return doors::RootView::TutorialState() == TutorialStateType::Active; }

    void AddFleetTab(ProxyFleet& fleet);
    void AddTab(const ProxyFleet& fleet, SceneObject& table, const TemplateRef& content);
    void ResponseOnFleetRemoved(ObjectController& fleet);
    void LoadClientSettings();
    void MoveThere();
    void ShowTabs();
    void HideEmptyFleets();
    void FollowChoice();
    void ShowFor(ViewType view);
    std::vector<WeakRef<FleetTabController>> mFleetTabs;
    TrayMotion mMotion{0, 0, 0};
    bool mIsChosen = false;                // whether the selected fleet's tab is highlighted
    bool mFleetSelectionDisabled = false;  // a script prevents the player from selecting fleets
    bool mIsReleased = false, mWasClicked = false;
};

// ---- All tabs ----

void FleetTabGroupController::OnCreated() {
    DialogController::OnCreated();
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (!fleets) return Close();
    mMotion = TrayMotion(0, TWEEN_MINI_POSITION, TWEEN_CLOSE_POSITION);
    doors::Hud::SelectFleetTab.Set<&FleetTabGroupController::SelectFleetTab>(this);
    doors::Hud::TabOf.Set<&FleetTabGroupController::TabOf>(this);
    doors::Hud::SetFleetTrayState.Set<&FleetTabGroupController::SetOpenStateNumber>(this);
    doors::Hud::SetFleetSelectionDisabled.Set<&FleetTabGroupController::SetFleetSelectionDisabled>(this);
    fleets->OnNewProxyFleet.Add<&FleetTabGroupController::AddFleetTab>(this);
    fleets->OnObjectRemoved.Add<&FleetTabGroupController::ResponseOnFleetRemoved>(this);
    fleets->OnFleetSelected.Add<&FleetTabGroupController::ShowTabs>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&FleetTabGroupController::ShowTabs>(this);
    doors::RootView::OnBaseChanged.Add<&FleetTabGroupController::HideEmptyFleets>(this);
    for (const Ref<ProxyFleet>& fleet : fleets->ProxyFleets()) AddFleetTab(*fleet);
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    if (settings.HasDataLoaded()) LoadClientSettings();
    else settings.OnClientSettingsLoadedCallback.Add<&FleetTabGroupController::LoadClientSettings>(this);
    doors::Views::OnViewTypeChanged.Add<&FleetTabGroupController::ShowFor>(this);
    ShowFor(doors::RootView::CurrentViewType());
    ShowTabs();
}

// Shows the tabs for this view, and hides the others.
void FleetTabGroupController::ShowFor(ViewType view) {
    if (KindOf(view).Display == DisplayMode::AS_BEFORE) return;
    MinimiseTween->Object().SetActive(view == ViewType::Base);
    MapTable->SetActive(view == ViewType::Planet || view == ViewType::Sector);
    ShowTabs();
}

void FleetTabGroupController::LoadClientSettings() {
    SetOpenStateNumber(ClientSettingsManager::Inst().GetSettingOrElse(OPEN_SETTING, 0));
}

void FleetTabGroupController::AddFleetTab(ProxyFleet& fleet) {
    ResponseOnFleetRemoved(fleet);
    AddTab(fleet, *FleetTabTable, FleetTab);
    AddTab(fleet, *MapTable, MapTab);
    fleet.OnContextMenuStateChange.Remove<&FleetTabGroupController::ShowTabs>(this);
    fleet.OnContextMenuStateChange.Add<&FleetTabGroupController::ShowTabs>(this);
    ShowTabs();
}

void FleetTabGroupController::AddTab(const ProxyFleet& fleet, SceneObject& table, const TemplateRef& content) {
    if (!content.Get()) return;  // the template is missing, which was already logged
    SceneObject& object = AddChild(table, *content.Get());
    // The table sorts its tabs by the names of their objects. So each object is named by the id of its fleet.
    int id = 0;
    object.SetName(FromText(fleet.Id(), id) ? fmt::format("{:09}", id) : fleet.Id());
    auto* tab = object.Get<FleetTabController>();
    if (!tab) return;
    tab->SetFleet(fleet);
    mFleetTabs.emplace_back(tab);
}

void FleetTabGroupController::ResponseOnFleetRemoved(ObjectController& fleet) {
    std::erase_if(mFleetTabs, [&](const WeakRef<FleetTabController>& tab) {
        if (tab && tab->FleetId() != fleet.Id()) return false;
        if (tab) tab->Object().Destroy();
        return true;
    });
}

// Hides the tabs of empty fleets. In the base the first empty fleet keeps its tab, which asks the player to add ships.
void FleetTabGroupController::HideEmptyFleets() {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (!fleets) return;
    // how many tabs fit into the column; if there are more, all of them are scaled down
    constexpr float TABS_THAT_FIT = 6;
    float shown = 0;
    bool isFirst = true;
    for (const Ref<ProxyFleet>& fleet : fleets->ProxyFleets()) {
        const bool isEmpty = StatusOf(fleet->BaseFleet()) == FleetStatus::EMPTY,
                   isShown = !isEmpty || std::exchange(isFirst, false);
        shown += isShown ? 1 : 0;
        for (const auto& tab : mFleetTabs)
            if (tab && tab->FleetId() == fleet->Id())
                tab->Object().SetActive(tab->Object().Parent() == MapTable.Get() ? !isEmpty : isShown);
    }
    FleetTabTable->SetLocalScale(Vector3(TABS_THAT_FIT / std::max(shown, TABS_THAT_FIT)));
}

void FleetTabGroupController::ShowTabs() {
    if (Arrow) Arrow->SetLocalScale({mMotion.State() == TrayMotion::OpenState::Closed ? -1.f : 1.f, 1, 1});
    const Ref<ProxyFleet> selected = SelectedFleet();
    HideEmptyFleets();
    for (const auto& tab : mFleetTabs) {
        const bool isSelected = mIsChosen && selected && tab->FleetId() == selected->Id();
        const Ref<ProxyFleet> fleet = OwnFleet(tab->FleetId());
        const bool isTold = isSelected || (fleet && fleet->IsLeaving());
        tab->Show(isSelected, isTold && mMotion.State() == TrayMotion::OpenState::Full);
        tab->NameForScripts((tab->Object().Parent() == MapTable.Get()) == MapTable->IsActive());
    }
}

void FleetTabGroupController::OnFleetTabPressed(std::string_view fleetId) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const Ref<ProxyFleet> fleet = fleets ? fleets->GetFleetFromBaseId(fleetId) : nullptr;
    if (mFleetSelectionDisabled || !fleet || !fleet->BaseFleet() || IsDefending(*fleet->BaseFleet())) return;
    if (fleets->HasPendingEscort()) return FleetActions::EscortWithSelected(fleet->MetaFleet());
    AudioEngine::PlayBank("uiselect");
    // The tab of an empty fleet says "Add ships", so it opens the dialog for this.
    if (StatusOf(fleet->BaseFleet()) == FleetStatus::EMPTY && WhyNot(BaseWork::FLEETS).empty()) {
        OpenDialog<FleetManagerInitData>(fleet->Id());
        return;
    }
    // For fleets on maps, `FleetOnMap` plays this voice line.
    if (fleet->GetSimpleState() != "empty" && !fleet->MetaFleet()) fleet->Say("vofleetselect");
    fleets->SelectFleet(fleetId);
    // If the fleet is on the visible map, the menu opens beside the fleet itself, or beside the market where it is
    // docked.
    const Ref<MetaFleetController> there = fleet->MetaFleet();
    const bool isSeen = there && there->MapId() == doors::Views::CurrentMapId();
    ObjectController* market = isSeen ? there->GetAttachedBlackedMarket() : nullptr;
    ObjectController* chosen = fleet.Get();
    if (market) chosen = market;
    else if (isSeen) chosen = there.Get();
    doors::Hud::SelectObject(chosen);
}

std::optional<Rect> FleetTabGroupController::TabOf(const ObjectController& target) {
    for (const auto& tab : mFleetTabs)
        if (const auto* element = tab && tab->Object().IsActiveInHierarchy() && dynamic_cast<const ProxyFleet*>(&target)
                    && tab->FleetId() == target.Id()
                ? tab->Object().Get<InterfaceElement>()
                : nullptr)
            return element->WorldRect();
    return {};
}

bool FleetTabGroupController::SelectFleetTab(int index) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const Ref<ProxyFleet> fleet = fleets && !UIManager::Inst().IsFullScreenDialogOpen()
        ? fleets->GetFleetFromIndex(index)
        : nullptr;
    const auto isSeen = [&](const WeakRef<FleetTabController>& tab) {
        return tab && tab->Object().IsActiveInHierarchy() && tab->FleetId() == fleet->Id();
    };
    // a fleet without ships has no tab, so it can't be selected
    if (!fleet || mFleetSelectionDisabled || std::ranges::none_of(mFleetTabs, isSeen)) return true;
    OnFleetTabPressed(fleet->Id());
    for (const auto& tab : mFleetTabs)  // the tutorial may be waiting for this click
        if (isSeen(tab)) Button::ReportClick(tab->Object());
    return true;
}

// ---- The handle that hides the tabs ----

void FleetTabGroupController::SetOpenState(TrayMotion::OpenState state) {
    mMotion.Jump(state);
    MinimiseTween->SetEnabled(false);
    MinimiseTween->SetValue({mMotion.X(), MinimiseTween->GetValue().y, 0});
    ShowTabs();
}

void FleetTabGroupController::SetOpenStateNumber(int state) {
    if (state >= 0 && state <= static_cast<int>(TrayMotion::OpenState::Closed))
        SetOpenState(static_cast<TrayMotion::OpenState>(state));
}

void FleetTabGroupController::OnTrayButtonDown() {
    MinimiseTween->SetEnabled(false);
    mMotion.SetX(MinimiseTween->GetValue().x);
    mMotion.Press(Pointer::Shared().WorldPosition().x);
    const char* sound = "uislidefleettabout";
    if (!IsTutorial() && mMotion.State() == TrayMotion::OpenState::Full) sound = "uislidefleettabin";
    if (!IsTutorial() && mMotion.State() == TrayMotion::OpenState::Mini) sound = "uislidefleettabclose";
    AudioEngine::PlayBank(sound);
}

// Highlights the tab of the selected fleet. In the base it is highlighted only while the fleet's menu is open.
void FleetTabGroupController::FollowChoice() {
    const Ref<ProxyFleet> selected = SelectedFleet();
    const bool isChosen = doors::RootView::CurrentViewType() != ViewType::Base
        || (selected && doors::Hud::IsCurrentContextTarget(*selected));
    if (isChosen != std::exchange(mIsChosen, isChosen)) ShowTabs();
}

void FleetTabGroupController::OnFrame() {
    FollowChoice();
    if (!mMotion.IsDragging()) return;
    mMotion.Drag(Pointer::Shared().WorldPosition().x);
    MinimiseTween->SetValue({mMotion.X(), MinimiseTween->GetValue().y, 0});
    if (!std::exchange(mIsReleased, false)) return;
    const bool wasClicked = std::exchange(mWasClicked, false);
    if (mMotion.Release(IsTutorial())) return MoveThere();
    if (wasClicked) mMotion.Step(IsTutorial());
    else mMotion.Snap(IsTutorial());
    MoveThere();
}

void FleetTabGroupController::MoveThere() {
    constexpr float SECONDS = 0.22f;
    MinimiseTween->PlayTo({mMotion.PlaceOf(mMotion.State()), MinimiseTween->GetValue().y, 0}, SECONDS);
    ClientSettingsManager::Inst().SetSetting(OPEN_SETTING, static_cast<int>(mMotion.State()));
    ShowTabs();
}

// ---- One tab ----

void FleetTabController::SetFleet(const ProxyFleet& fleet) {
    mFleetId = fleet.Id();
    m_Path->SetPath(fleet.Path());
}

void FleetTabController::Show(bool isSelected, bool isOpen) {
    m_Button->SetSelected(isSelected);
    if (!m_Content || std::exchange(mIsOpen, isOpen) == isOpen) return;
    m_Content->SetActive(isOpen);
    if (m_Height) m_Height->Play(isOpen);
}

// Each fleet has two tabs, one for the base and one for maps. Scripts find a tab by the id of its fleet, so only the
// visible one of the two gets this id.
void FleetTabController::NameForScripts(bool isOfThisView) {
    SetScriptId(Object(), isOfThisView ? mFleetId : "");
    const auto* look = Object().Get<FleetStatusDisplay>();
    if (look && look->m_Join) SetScriptId(*look->m_Join, isOfThisView ? mFleetId + ".join" : "");
}

void FleetTabController::OnFleetTabSelected() {
    if (auto* tray = Object().GetInAncestors<FleetTabGroupController>()) tray->OnFleetTabPressed(mFleetId);
}

void FleetTabController::OnDoubleClick() {
    const auto* tray = Object().GetInAncestors<FleetTabGroupController>();
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (fleets && tray && !tray->IsFleetSelectionDisabled()) fleets->Camera().Locate(mFleetId);
}

DESCRIBE(FleetTabController)
DESCRIBE(FleetTabGroupController)

}  // namespace qd
