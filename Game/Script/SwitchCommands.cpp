#include "Game/Script/SwitchCommands.h"
#include "Game/Accounts/PlatformComms.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/BaseModule.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/UIControllers/Fleets/FleetBattles.h"
#include "Game/Views/GameView.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// ---- What scripts can switch off ----

static bool sHasShortcutKeys = true;

bool SwitchCommands::AreShortcutKeysOff() { return !sHasShortcutKeys; }

static void SwitchUI(std::string_view, bool isOn) {
    isOn ? UIManager::Inst().EnableUI() : UIManager::Inst().DisableUI();
}

static void SwitchShortcutKeys(std::string_view, bool isOn) { sHasShortcutKeys = isOn; }

static void SwitchContextMenu(std::string_view, bool isOn) { doors::Hud::SetContextMenuDisabled(!isOn); }

static void SwitchMenuButton(std::string_view button, bool isOn) {
    const DialogPackage* package = UIManager::Inst().GetDialogPackageWithTag("ContextMenu");
    auto* menu = package ? dynamic_cast<ContextMenuController*>(package->Dialog()) : nullptr;
    ContextButton kind{};
    if (menu && FromText(button, kind)) menu->SetButtonActionIgnored(kind, !isOn);
}

static void SwitchJoinBattle(std::string_view, bool isOn) {
    SwitchMenuButton(EnumName(ContextButton::Join), isOn);
    FleetBattles::SetCanJoin(isOn);
}

static void SwitchFleetTabs(std::string_view, bool isOn) { doors::Hud::SetFleetSelectionDisabled(!isOn); }

static void SwitchNotices(std::string_view type, bool isOn) {
    HUDNotificationManager* notices = HUDNotificationManager::Current();
    if (notices) isOn ? notices->ReEnableNotificationType(type) : notices->DisableNoticationType(type);
}

ScriptCommands SwitchCommands::GetCommands() const {
    using S = SwitchCommands;
    static constexpr ScriptCommand COMMANDS[] = {
        ScriptCommand::Of<&S::Put<&SwitchUI, false>>("disableUI"),
        ScriptCommand::Of<&S::Put<&SwitchUI, true>>("enableUI"),
        ScriptCommand::Of<&S::Put<&SwitchShortcutKeys, false>>("disableShortcutKeys"),
        ScriptCommand::Of<&S::Put<&SwitchShortcutKeys, true>>("enableShortcutKeys"),
        ScriptCommand::Of<&S::SetContextMenuDisabled>("setContextMenuDisabled"),
        ScriptCommand::Of<&S::SetContextMenuIgnoreButton>("setContextMenuIgnoreButton"),
        ScriptCommand::Of<&S::ClearContextMenu>("clearContextMenu"),
        ScriptCommand::Of<&S::Put<&SwitchJoinBattle, false>>("disableJoinBattleButton"),
        ScriptCommand::Of<&S::Put<&SwitchJoinBattle, true>>("enableJoinBattleButton"),
        ScriptCommand::Of<&S::DisableEmptySpaceClick>("disableEmptySpaceClick"),
        ScriptCommand::Of<&S::EnableEmptySpaceClick>("enableEmptySpaceClick"),
        ScriptCommand::Of<&S::Put<&SwitchFleetTabs, false>>("disableFleetTabSelect"),
        ScriptCommand::Of<&S::Put<&SwitchFleetTabs, true>>("enableFleetTabSelect"),
        ScriptCommand::Of<&S::SetFleetTabState>("setFleetTabState"),
        ScriptCommand::Of<&S::SelectFleetTab>("selectFleetTab"),
        ScriptCommand::Of<&S::ClearAllBattleNotifications>("clearAllBattleNotifications"),
        ScriptCommand::Of<&S::ClearAllSectorActivityNotifications>("clearAllSectorActivityNotifications"),
        ScriptCommand::Of<&S::PutOf<&SwitchNotices, false>>("disableNotificationType"),
        ScriptCommand::Of<&S::PutOf<&SwitchNotices, true>>("reEnableNotificationType"),
        ScriptCommand::Of<&S::ClearInputBuffer>("clearInputBuffer"),
        ScriptCommand::Of<&S::OpenMissionDialog>("openMissionDialog"),
        ScriptCommand::Of<&S::SetBaseInstanceProperty>("setBaseInstanceProperty"),
        ScriptCommand::Of<&S::SetRecentHullsList>("setRecentHullsList"),
        ScriptCommand::Of<&S::CallPostTutorialPixels>("callPostTutorialPixels"),
        ScriptCommand::Of<&S::ShowAllModuleCombatArcs>("showAllModuleCombatArcs"),
        ScriptCommand::Of<&S::ShowModuleCombatArcById>("showModuleCombatArcById"),
        ScriptCommand::Of<&S::PlayFxGroupOnEntity>("playFxGroupOnEntity"),
        ScriptCommand::Of<&S::RemoveFxGroupOnEntity>("removeFxGroupOnEntity"),
    };
    return COMMANDS;
}

// ---- The interface ----

void SwitchCommands::SetContextMenuDisabled(bool isDisabled) {
    ScriptOverrides::Switch(&SwitchContextMenu, !isDisabled);
}

void SwitchCommands::SetContextMenuIgnoreButton(ContextButton button, bool isIgnored) {
    ScriptOverrides::Switch(&SwitchMenuButton, !isIgnored, EnumName(button));
}

void SwitchCommands::ClearContextMenu() { doors::Hud::SelectObject(nullptr); }

static void SetEmptySpaceTaps(std::string_view, bool isOn) {
    if (CommonView* view = CommonView::Current()) view->SetIgnoreEmptySpaceClick(!isOn);
}

void SwitchCommands::DisableEmptySpaceClick() {
    if (!GetView<CommonView>(IfOtherView::LOGGED)) return;
    ScriptOverrides::Switch(&SetEmptySpaceTaps, false);
    // `Switch` does nothing if the taps are switched off already. But a new view reacts to them again.
    SetEmptySpaceTaps({}, false);
}

void SwitchCommands::EnableEmptySpaceClick() { ScriptOverrides::Switch(&SetEmptySpaceTaps, true); }

void SwitchCommands::SetFleetTabState(OpenState state) {
    ScriptOverrides::RestoreLater("fleet tray", [] {
        doors::Hud::SetFleetTrayState(ClientSettingsManager::Inst().GetSettingOrElse("interface.fleetExpandState", 0));
    });
    doors::Hud::SetFleetTrayState(static_cast<int>(state));
}

// The player can't select locked tabs, but a lesson can.
void SwitchCommands::SelectFleetTab(int index) {
    const bool isLocked = ScriptOverrides::IsOff(&SwitchFleetTabs);
    if (isLocked) SwitchFleetTabs({}, true);
    doors::Hud::SelectFleetTab(index);
    if (isLocked) SwitchFleetTabs({}, false);
}

void SwitchCommands::ClearAllBattleNotifications() { HUDNotificationManager::EndNotices("Battle"); }

void SwitchCommands::ClearAllSectorActivityNotifications() { HUDNotificationManager::EndNotices("ZezuRodu"); }

void SwitchCommands::ClearInputBuffer() { InputManager::Inst().ClearInputBuffer(); }

void SwitchCommands::OpenMissionDialog(Text mission) { OpenDialog<MissionHubInitData>(mission); }

void SwitchCommands::CallPostTutorialPixels(bool fromTutorialScript) {
    log.Info(this, "The tutorial is over: ", fromTutorialScript ? "completed" : "skipped");
    if (const Ref<PlatformComms> platform = doors::Accounts::PlatformComms())
        platform->CallPostTutorialPixels(!fromTutorialScript);
}

// ---- The base ----

// Changes the value only on this device, as if the server had sent it.
void SwitchCommands::SetBaseInstanceProperty(PropertyType type, Text id, Text name, Text value) {
    static constexpr Text CODES[] = {"s", "i", "b", "f"};
    if (type < 0 || type >= std::ssize(CODES))
        return log.Error(this, "Unknown property type: ", static_cast<int>(type));
    const Text line[] = {CODES[type], id, name, value};
    if (const Ref<BaseController> base = doors::RootView::Base()) base->Dispatch(line);
}

void SwitchCommands::SetRecentHullsList(Text hulls) {
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    for (const std::string& hull : std::vector(settings.GetRecentHulls())) settings.RemoveHull(hull);
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return log.Error(this, "Unable to set recent hulls list as controller is empty");
    for (const Text id : Split(hulls, ',')) {
        if (base->FindObj<BaseShipController>(id)) settings.AddHull(id);
        else log.Error(this, "Invalid hull id: ", id);
    }
}

static void SwitchArcsOff(std::string_view, bool isOff) {
    const auto* view = dynamic_cast<const GameView*>(CommonView::Current());
    for (const Ref<Entity>& child : view ? view->ModuleEntityLayer().Children() : std::vector<Ref<Entity>>())
        if (auto* module = dynamic_cast<BaseModule*>(child.Get())) module->ShowRange(!isOff);
}

void SwitchCommands::ShowAllModuleCombatArcs(bool isVisible) {
    if (!GetView<GameView>(IfOtherView::LOGGED)) return;
    ScriptOverrides::Switch(&SwitchArcsOff, !isVisible);
    SwitchArcsOff({}, !isVisible);
}

void SwitchCommands::ShowModuleCombatArcById(Text module, bool isVisible) {
    auto* found = dynamic_cast<BaseModule*>(Instance().GetEntity(module));
    if (!found) return log.Error(this, "Unable to find module: ", module);
    ScriptOverrides::RestoreLater("range " + std::string(module), [found = WeakRef(found)] {
        if (found) found->ShowRange(false);
    });
    found->ShowRange(isVisible);
}

void SwitchCommands::SetFxGroup(Text entity, Text group, bool isOn) {
    Entity* found = Instance().GetEntity(entity);
    auto* visual = dynamic_cast<Visual*>(found);
    if (!found) log.Error(this, "Unable to find entity for fx: ", entity);
    else if (!visual) log.Error(this, "Entity is not a visual: ", entity, ", Type: ", TypeName(typeid(*found)));
    else if (isOn) ShowFxOfScript(*visual, entity, group);
    else visual->RemoveFxGroup(group);
}

void SwitchCommands::ShowFxOfScript(Visual& visual, Text name, Text group) {
    ScriptOverrides::RestoreLater("effect " + std::string(name) + "." + std::string(group),
        [visual = WeakRef(&visual), group = std::string(group)] {
            if (visual) visual->RemoveFxGroup(group);
        });
    visual.CreateFxGroup(group);
}

}  // namespace qd
