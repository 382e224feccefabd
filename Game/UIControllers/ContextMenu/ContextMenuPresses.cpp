#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Platform/Widgets/Button.h"

// What happens when the player presses a button of the context menu, its key, or the target itself.
namespace qd {

void ContextMenuController::SetButtonActionIgnored(ContextButton type, bool isIgnored) {
    if (isIgnored) return mIgnoreButtons.push_back(type);
    if (const auto found = std::ranges::find(mIgnoreButtons, type); found != mIgnoreButtons.end())
        mIgnoreButtons.erase(found);
}

bool ContextMenuController::TriggerContextMenuButton(ContextMenuButton& button) {
    const ContextButton type = button.ButtonType();
    if (std::ranges::find(mIgnoreButtons, type) != mIgnoreButtons.end() || !button.Object().IsActiveInHierarchy())
        return false;
    if (const auto triggers = ScriptTriggerController::Current())
        triggers->OnContextMenuClick(mCurrentSelectedController.Hold().Get(), type);
    if (type == ContextButton::Info) {
        InfoPanel->Toggle();
        mKeepOpen = InfoPanel->IsOpen();
        mPlace.SetNeedsRoom(mKeepOpen);
        return false;
    }
    if (!button.IsEnabled()) return false;
    if (!HasHandler(type)) {
        mIsStale = true;
        return false;
    }
    const Ref<ObjectController> target = mCurrentSelectedController.Hold();
    const Context* node = TargetNode();
    const std::string wanted = node ? node->GetValueOrElse("ledFor", "") : "";
    // A mission has led the player to this building. The next dialog offers first what this mission requires.
    if (!wanted.empty()) Context::Root().SetItem("hud.missionTarget", wanted);
    OnContextMenuClick.Raise(target.Get(), type);
    // In the menu of an ally's fleet, "Escort" is an order. Only the player's own fleet asks which fleet to escort.
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const bool isOrder = type == ContextButton::Escort && fleets && !fleets->HasPendingEscort();
    // The press may have opened the menu for another target. Then it must stay open.
    if ((isOrder || !ContextMenuButton::KeepsMenuOpen(type)) && CurrentContextTarget() == target.Get()) Hide();
    return true;
}

bool ContextMenuController::PerformPrimaryInteraction() {
    using enum ContextButton;

    struct Row {
        std::string_view Tags;
        std::initializer_list<ContextButton> Buttons;
    };

    static const Row DEFAULT_ACTIONS[] = {
        {"Asteroid Artifact Complex Bookmark", {Move}},
        {"Planet", {Enter}},
        {"PlayerBase", {Recall}},
        {"EnemyBase EnemyFleet MiningOutpost", {Attack}},
        {"PlayerFleet", {Escort}},
        // without `Steal_Cargo`, since the player must first see the menu's warning about thieves
        {"Ivra StaticPositionFleet", {Attack, Collect}},
        {"BlackMarket GeneralStore", {Dock}},
        {"WarpGate AlienWarpGate SolarMiningWarpGate RedAltairianWarpGate LiberatusWarpGate AstralBaronyWarpGate "
         "BloodRebellionWarpGate QuantumEnforcersWarpGate UnknownSpaceWarpGate ExpeditionaryWarpGate GuardianWarpGate "
         "SaprophyteWarpGate CorsairWarpGate DSXenoWarpGate DSAXISWarpGate DSMarauderWarpGate DSAltairianWarpGate "
         "DSUmbraWarpGate DSZovazuderWarpGate DSSpectreWarpGate DSLiberatusWarpGate DSAstralBaronyWarpGate "
         "DSBloodRebellionWarpGate DSQuantumEnforcersWarpGate DSUnknownSpaceWarpGate DSExpeditionaryWarpGate "
         "DSGuardianWarpGate DSSaprophyteWarpGate DSCorsairWarpGate",
            {Enter}},
    };
    const Ref<ObjectController> target = mCurrentSelectedController.Hold();
    if (!target) return false;
    const std::string tag = target->GetContextMenuTag();
    const auto row = std::ranges::find_if(DEFAULT_ACTIONS, [&](const Row& each) {
        const auto tags = Split(each.Tags, ' ');
        return std::ranges::find(tags, tag) != std::end(tags);
    });
    const auto* fleet = dynamic_cast<const MetaFleetController*>(target.Get());
    if (fleet && fleet->IsInCoopBattle() && (fleet->IsLeader() || FleetKind::IsMenuOfUnownedFleet(tag)) && m_PanelCoop)
        return m_PanelCoop->Press();
    if (fleet && tag == FleetKind::CONTEXT_ENEMY_FLEET && fleet->IsAlliedWithLocalPlayer() && !ShownButtons().empty()) {
        if (!WhyNot(Escort).empty()) return false;
        OnContextMenuClick.Raise(target.Get(), Escort);
        return true;
    }
    const std::initializer_list<ContextButton> others = {Move};
    const auto& wanted = row == std::end(DEFAULT_ACTIONS) ? others : row->Buttons;
    for (const ContextMenuButton* button : ShownButtons()) {
        if (std::ranges::find(wanted, button->ButtonType()) == wanted.end() || !button->IsEnabled()) continue;
        OnContextMenuClick.Raise(target.Get(), button->ButtonType());
        return true;
    }
    return false;
}

// Presses a button and reports this as a click, since the tutorial may be waiting for a click on that button.
bool ContextMenuController::PressByKey(ContextMenuButton& button) {
    const bool wasEnabled = button.IsEnabled(), isDone = TriggerContextMenuButton(button);
    if (wasEnabled) Button::ReportClick(button.Object());
    return isDone;
}

bool ContextMenuController::TriggerContextMenuFromKey(int action) {
    constexpr int FIRST = 60;  // the first of four keys for the four buttons
    if (!Object().IsActiveInHierarchy()) return false;
    if (action >= FIRST && action < FIRST + static_cast<int>(SLOTS))
        if (ContextMenuButton* button = GetCurrentButtonsInSlotOrder()[static_cast<size_t>(action - FIRST)]) {
            const ContextButton type = button->ButtonType();
            if (type == ContextButton::Instant || type == ContextButton::Alliance_Help) return PressInstantOrHelp();
            return PressByKey(*button);
        }
    for (const WeakRef<ContextMenuPanel>& panel : std::vector(InfoPanel->VisibleChildren()))
        if (panel->Object().IsActiveInHierarchy() && panel->TriggerContextMenuFromKey(action)) return true;
    return false;
}

// Asks the alliance to help with the building's work. If that isn't possible, finishes the work at once, but only if
// this costs no coins.
bool ContextMenuController::PressInstantOrHelp() {
    const auto pressable = [this](ContextButton type) {
        ContextMenuButton* button = Find(type);
        return button && button->Object().IsActiveInHierarchy() && button->IsEnabled() ? button : nullptr;
    };
    if (ContextMenuButton* help = pressable(ContextButton::Alliance_Help)) return PressByKey(*help);
    ContextMenuButton* instant = pressable(ContextButton::Instant);
    const Context* target = mCurrentContextStr.empty() ? nullptr : Context::Root().Exists(mCurrentContextStr);
    return instant && target && target->GetValueOrElse("activeProcess.instCost", -1) == 0 && PressByKey(*instant);
}

}  // namespace qd
