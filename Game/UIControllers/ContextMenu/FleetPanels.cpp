// Panels below the buttons of the context menu on a map. One offers to repair a fleet where it is, the other to join a
// battle of other players.
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/FleetTravel.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// ---- Repairing a fleet on a map ----

class ContextMenuRepairPanel : public ContextMenuPanel {
    DESCRIBED(ContextMenuRepairPanel, ContextMenuPanel)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Fleet);
    METHOD(OnRepairPressed);
    DESCRIBED_END
public:
    int GetHeight() const override { return 64; }

    bool OnAddPanel(ExpandableContextPanel&) override {
        const Ref<ProxyFleet> fleet = Target();
        if (fleet) m_Fleet->SetPath(fleet->Path());
        return fleet && PriceOf(*fleet) > 0;
    }

    void OnRepairPressed() {
        if (const Ref<ProxyFleet> fleet = Target()) Ask(*fleet);
    }
private:
    static void Ask(const ProxyFleet& fleet) {
        const int price = PriceOf(fleet);
        if (price <= 0) return;
        if (Context::Root().GetValueOrElse("instances.base.Coins.cur", 0) < price) {
            doors::Popups::Add({.Tag = "REMOTE_REPAIR_ERROR",
                .Title = "[/s.remote_repair_failed]",
                .Message = "[/s.remote_repair_not_enough_coin]"});
            return;
        }
        const auto question = New<SpendConfirmInitData>(
            price, Call::Make<&ContextMenuRepairPanel::Repair>(nullptr, fleet.Id(), price), nullptr, "remote_repair");
        question->For(fleet.Node()).SetText("text", "[/s.remote_repair_question]");
        UIManager::Inst().QueueDialog(question);
    }

    static int PriceOf(const ProxyFleet& fleet) {
        return fleet.MetaFleet() ? fleet.Node().GetValueOrElse("metaRepairCost", 0) : 0;
    }

    // The fleet that the menu is for. The menu's target may be the fleet's tab, or the fleet on the map.
    ProxyFleet* Target() const {
        ObjectController* target = mController ? mController->CurrentContextTarget() : nullptr;
        if (auto* fleet = dynamic_cast<ProxyFleet*>(target)) return fleet;
        return dynamic_cast<MetaFleetController*>(target) ? OwnFleetOnMap(target->Id()) : nullptr;
    }

    static void Repair(const std::string& fleetId, int price) {
        const Ref<ProxyFleet> fleet = OwnFleet(fleetId);
        const Ref<MetaFleetController> there = fleet ? fleet->MetaFleet() : nullptr;
        // The fleet has returned to its base while the question was open.
        if (!there) return PriceQuote::ShowNothingBought(fmt::format("[/instances.fleet.{}.name:X]", fleetId));
        // the fleet was hit while the question was open, so the price has risen, and the player is asked again
        if (PriceOf(*fleet) > price) return Ask(*fleet);
        PendingOrder::Send("[/" + fleet->FullContextStr() + ".metaRepairCost]",
            [&] { there->Comms()->RepairMeta(there->MapId(), there->Id()); });
    }
};
DESCRIBE(ContextMenuRepairPanel)

// ---- Joining a battle ----

class ContextMenuCoopPanel : public ContextMenuPanel {
    DESCRIBED(ContextMenuCoopPanel, ContextMenuPanel)
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_AssistButton);
    // says why the button is disabled, or how many more players can join
    REQUIRED_FIELD(WeakRef<Label>, m_Reason);
    METHOD(OnAssistPressed);
    DESCRIBED_END
public:
    int GetHeight() const override { return 92; }

    bool OnAddPanel(ExpandableContextPanel&) override {
        RefreshPanel();
        return Leader();
    }

    bool Press() override { return m_AssistButton->ButtonEnabled() && (OnAssistPressed(), true); }

    void OnAssistPressed() {
        const Ref<MetaObjectController> leader = Leader();
        const Ref<ProxyFleet> fleet = SelectedFleet();
        if (!leader || !fleet || !FleetOrder::Assist(leader->Id()).GiveTo(*fleet)) return;
        fleet->Say("vofleetescort");
        if (IShownMap* shown = doors::Maps::Shown()) shown->ShowOrder(*fleet, leader->Pos());
        doors::Hud::SelectObject(nullptr);
    }
protected:
    void OnFrame() override {  // other players join and leave the battle
        if (TimeManager::TimeFifthSecondPassed) RefreshPanel();
    }
private:
    MetaObjectController* Target() const {
        auto* target = mController ? dynamic_cast<MetaObjectController*>(mController->CurrentContextTarget()) : nullptr;
        return target && target->IsWarship() ? target : nullptr;
    }

    MetaObjectController* Leader() const {
        const Ref<MetaObjectController> target = Target();
        return target ? target->Controller()->Battles().GetCoopLeader(target->BattleId()) : nullptr;
    }

    void RefreshPanel() {
        const Ref<MetaObjectController> target = Target();
        if (!target) return;
        const int places = target->FreeBattleSlots(),
                  least = Context::Root().GetValueOrElse("instances.base.GameFeatures.coop_pve_threshold", 0);
        const Ref<ProxyFleet> fleet = SelectedFleet();
        std::string why = FleetTravel::WhyNotTo(fleet.Get(), target->MapId());
        const bool isTooWeak = why.empty() && fleet->Level() < least;
        if (isTooWeak) why = "[/s.coopjoinfailed_level]";
        else if (why.empty() && places < 1) why = "[/s.coopjoinfailed_alreadyfull]";
        m_AssistButton->SetButtonEnabled(why.empty());
        if (why.empty()) why = places == 1 ? "[/s.coop_assist]" : "[/s.coop_plural_assist]";
        m_Reason->SetText(Context::Filled(why, {isTooWeak ? least : places}));
    }
};
DESCRIBE(ContextMenuCoopPanel)

}  // namespace qd
