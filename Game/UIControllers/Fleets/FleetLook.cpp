#include "Game/UIControllers/Fleets/FleetLook.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Fleets/FleetBattles.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

DESCRIBE(FleetLook)

static constexpr struct {
    FleetStatus Status;
    std::string_view Text, Color, Bar;
} LOOKS[] = {
    {FleetStatus::READY, "[/s.fleets_look_docked]", "good", "bar.thin"},
    {FleetStatus::DAMAGED, "[/s.fleets_look_damaged]", "enemyName", "bar.thin.bad"},
    {FleetStatus::TOO_HEAVY, "[/s.fleets_look_overweight]", "enemyName", "bar.thin"},
    {FleetStatus::IN_REPAIR, "[/s.fleets_look_repairing]", "accent", "bar.thin"},
    {FleetStatus::IN_FACTORY, "[/s.fleets_look_factory]", "accent", "bar.thin"},
    {FleetStatus::EMPTY, "[/s.fleets_look_empty]", "textFaint", "bar.thin"},
    {FleetStatus::AWAY, "[/s.fleets_look_normal]", "textDim", "bar.thin"},
    {FleetStatus::DOCKING, "[/s.fleets_look_docking]", "textDim", "bar.thin"},
    {FleetStatus::FIGHTING, "[/s.fleets_look_battle]", "enemyName", "bar.thin.bad"},
    {FleetStatus::NOT_READY, "[/s.fleets_look_waiting]", "textDim", "bar.thin"},
    {FleetStatus::YARD_UNPOWERED, "[/s.fleets_look_waiting]", "textDim", "bar.thin"},
    {FleetStatus::YARD_DAMAGED, "[/s.fleets_look_waiting]", "textDim", "bar.thin"},
};

static const auto& LookOf(FleetStatus status) {
    const auto* look = std::ranges::find(LOOKS, status, [](const auto& row) { return row.Status; });
    return look == std::end(LOOKS) ? LOOKS[0] : *look;
}

// The text of a fleet that waits on another map names that map, so it depends on the map that is shown.
void FleetLook::OnFirstFrame() {
    doors::Views::OnMapIdChanged.Add<&FleetLook::RecreateBinds>(this);
    ContextBindComponent::OnFirstFrame();
}

void FleetLook::OnJoinPressed() {
    if (const Ref<const ProxyFleet> fleet = mFleet.Hold()) FleetBattles::Join(*fleet);
}

void FleetLook::UpdateValue(Context& context) {
    const Ref<ProxyFleet> proxy = OwnFleet(context.GetValueOrElse("Id", ""));
    const Ref<BaseFleetController> fleet = proxy ? proxy->BaseFleet() : nullptr;
    mFleet = proxy.Get();
    if (!fleet) return;
    if (m_Join) m_Join->SetActive(FleetBattles::CanJoin(*proxy));
    if (m_Picture) {
        std::string picture = "ui_common_emptysprite";
        for (const auto& [slot, ship] : fleet->GetFleetShips())
            if (ship->IsAvailableShip()) {
                picture = ship->Node().GetValueOrElse("picture", "");
                break;
            }
        m_Picture->SetName(picture);
    }
    // A damaged fleet may still be ready to launch. It is shown as damaged.
    const FleetStatus status = StatusNow(fleet.Get());
    const float repaired = status == FleetStatus::IN_REPAIR
        ? Context::Root().GetValueOrElse("instances.base.RepairYard.repairfleet.cur", 0.f)
        : 0;
    const float hurt = context.GetValueOrElse("health", 0.f), health = hurt + (1 - hurt) * repaired;
    if (m_Add) m_Add->SetActive(status == FleetStatus::EMPTY);
    if (m_Bar) m_Bar->SetActive(status != FleetStatus::EMPTY);
    FleetStatus shown = status;
    if (proxy->FleetInCombat()) shown = FleetStatus::FIGHTING;
    else if (status == FleetStatus::READY && health < 1) shown = FleetStatus::DAMAGED;
    const auto& look = LookOf(shown);
    const bool isStanding = status == FleetStatus::AWAY && context.GetValueOrElse("state", "") == "idle"
        && !proxy->IsGoingHome();  // the fleet may just have been called back
    const Ref<MetaFleetController> there = status == FleetStatus::AWAY ? proxy->MetaFleet() : nullptr;
    const bool isTold = status == FleetStatus::AWAY && proxy->AwaitsAnswer() && !proxy->FleetInCombat(),
               isOnWay = there && there->RemainingTime() > 0 && !proxy->FleetInCombat();
    const bool isAttacked = IsDefending(*fleet);
    const bool isLost = status == FleetStatus::AWAY && hurt <= 0;
    if (m_State) {
        if (m_Add && status == FleetStatus::EMPTY) m_State->SetText("");  // `m_Add` tells the player to add ships
        else if (isAttacked) m_State->SetText("[/s.fleets_look_unavailable]");
        else if (isLost) m_State->SetText("[/s.fleets_look_lost]");
        else if (context.GetValueOrElse("blackMarketDock", 0) != 0) m_State->SetText("[/s.fleets_look_market]");
        else if (isTold)  // the remaining time is still that of the order before
            m_State->SetText(proxy->IsGoingHome() ? "[/s.fleets_look_docking]" : "[/s.fleets_look_normal]");
        else if (isOnWay) m_State->SetText(proxy->IsGoingHome() ? "[/s.fleets_look_way_home]" : "[/s.fleets_look_way]");
        else if (isStanding && proxy->IsDigging())  // cargo is added once a minute, so there is none at first
            m_State->SetText(
                context.GetValueOrElse("cargo", 0) > 0 ? "[/s.fleets_look_digging]" : "[/s.fleets_look_digging_first]");
        else if (isStanding && proxy->MapID() != doors::Views::CurrentMapId()) {
            context.SetPlainText("place", MapNames::Of(proxy->MapID()));
            m_State->SetText("[place]");
        } else m_State->SetText(isStanding ? "[/s.fleets_look_idle]" : look.Text);
        if (const Color* color = Theme::Current().FindColor(isAttacked ? "textFaint" : look.Color))
            m_State->Object().Get<Label>()->SetColor(*color);
    }
    if (!m_Health) return;
    constexpr float SCRATCHED = 0.7f;  // above this health the bar isn't shown as bad
    const bool isBad = health < SCRATCHED && (status == FleetStatus::AWAY || look.Bar.ends_with("bad"));
    m_Health->SetName(isBad ? "bar.thin.bad" : "bar.thin");
    m_Health->SetFillAmount(status == FleetStatus::EMPTY ? 0 : health);
}

}  // namespace qd
