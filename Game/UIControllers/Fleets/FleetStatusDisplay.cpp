#include "Game/UIControllers/Fleets/FleetStatusDisplay.h"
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

DESCRIBE(FleetStatusDisplay)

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

// If a fleet waits on a map that isn't open, its text names the map. So the text changes when another map opens.
void FleetStatusDisplay::OnFirstFrame() {
    doors::Views::OnMapIdChanged.Add<&FleetStatusDisplay::RecreateBinds>(this);
    ContextBindComponent::OnFirstFrame();
}

void FleetStatusDisplay::OnJoinPressed() {
    if (const Ref<const ProxyFleet> fleet = mFleet.Hold()) FleetBattles::Join(*fleet);
}

namespace {

// What a fleet is doing, with the values on which its text depends.
struct FleetActivity {
    FleetActivity(const ProxyFleet& fleet, const Context& node, FleetStatus status) : Fleet(fleet), Node(node) {
        if (status != FleetStatus::AWAY) return;
        const Ref<MetaFleetController> there = fleet.MetaFleet();
        IsLost = node.GetValueOrElse("health", 0.f) <= 0;
        AwaitsAnswer = fleet.AwaitsAnswer() && !fleet.FleetInCombat();
        IsFlying = there && there->RemainingTime() > 0 && !fleet.FleetInCombat();
        IsWaiting = node.GetValueOrElse("state", "") == "idle" && !fleet.IsGoingHome();
    }
    const ProxyFleet& Fleet;
    const Context& Node;
    bool IsLost = false, AwaitsAnswer = false, IsFlying = false, IsWaiting = false;
};

}  // namespace

// The texts that say what a fleet is doing. The first row that fits is used. If none fits, the text depends on the
// fleet's status.
static constexpr struct {
    bool (*Fits)(const FleetActivity& now);
    std::string_view Text;
} ACTIVITIES[] = {
    {[](const FleetActivity& now) { return now.IsLost; }, "[/s.fleets_look_lost]"},
    {[](const FleetActivity& now) { return now.Node.GetValueOrElse("blackMarketDock", 0) != 0; },
        "[/s.fleets_look_market]"},
    // The server hasn't answered the last order yet, so the remaining time isn't known. These two texts don't contain
    // it.
    {[](const FleetActivity& now) { return now.AwaitsAnswer && now.Fleet.IsGoingHome(); }, "[/s.fleets_look_docking]"},
    {[](const FleetActivity& now) { return now.AwaitsAnswer; }, "[/s.fleets_look_normal]"},
    {[](const FleetActivity& now) { return now.IsFlying && now.Fleet.IsGoingHome(); }, "[/s.fleets_look_way_home]"},
    {[](const FleetActivity& now) { return now.IsFlying; }, "[/s.fleets_look_way]"},
    // A fleet that mines gets its first cargo after a minute. Until then another text is used.
    {[](const FleetActivity& now) {
         return now.IsWaiting && now.Fleet.IsDigging() && now.Node.GetValueOrElse("cargo", 0) > 0;
     },
        "[/s.fleets_look_digging]"},
    {[](const FleetActivity& now) { return now.IsWaiting && now.Fleet.IsDigging(); }, "[/s.fleets_look_digging_first]"},
    {[](const FleetActivity& now) { return now.IsWaiting && now.Fleet.MapID() != doors::Views::CurrentMapId(); },
        "[place]"},
    {[](const FleetActivity& now) { return now.IsWaiting && now.Node.GetValueOrElse("guardBase", "0") != "0"; },
        "[/s.fleets_look_guard]"},
    {[](const FleetActivity& now) { return now.IsWaiting && now.Node.GetValueOrElse("cargo", 0) > 0; },
        "[/s.fleets_look_cargo]"},
    {[](const FleetActivity& now) { return now.IsWaiting; }, "[/s.fleets_look_idle]"},
};

void FleetStatusDisplay::UpdateValue(Context& context) {
    const Ref<ProxyFleet> proxy = OwnFleet(context.GetValueOrElse("Id", ""));
    const Ref<BaseFleetController> fleet = proxy ? proxy->BaseFleet() : nullptr;
    mFleet = proxy.Get();
    if (!fleet) return;
    const FleetStatus status = StatusNow(fleet.Get());
    if (m_Join) m_Join->SetActive(FleetBattles::CanJoin(*proxy));
    if (m_Add) m_Add->SetActive(status == FleetStatus::EMPTY);
    if (m_Bar) m_Bar->SetActive(status != FleetStatus::EMPTY);
    if (m_Picture) ShowPicture(*fleet);
    const float repaired = status == FleetStatus::IN_REPAIR
        ? Context::Root().GetValueOrElse("instances.base.RepairYard.repairfleet.cur", 0.f)
        : 0;
    const float hurt = context.GetValueOrElse("health", 0.f), health = hurt + (1 - hurt) * repaired;
    // A damaged fleet is shown as damaged, even if the player can launch it.
    FleetStatus shown = status;
    if (proxy->FleetInCombat()) shown = FleetStatus::FIGHTING;
    else if (status == FleetStatus::READY && health < 1) shown = FleetStatus::DAMAGED;
    const auto& look = LookOf(shown);
    if (m_State) {
        const auto* row = std::ranges::find_if(
            ACTIVITIES, [now = FleetActivity(*proxy, context, status)](const auto& each) { return each.Fits(now); });
        std::string_view text = row == std::end(ACTIVITIES) ? look.Text : row->Text;
        const bool isAttacked = IsDefending(*fleet);
        if (isAttacked) text = "[/s.fleets_look_unavailable]";
        if (m_Add && status == FleetStatus::EMPTY) text = "";  // `m_Add` already asks the player to add ships
        if (text == "[place]") context.SetPlainText("place", MapNames::Of(proxy->MapID()));
        m_State->SetText(text);
        if (const Color* color = Theme::Current().FindColor(isAttacked ? "textFaint" : look.Color))
            m_State->Object().Get<Label>()->SetColor(*color);
    }
    if (!m_Health) return;
    constexpr float BAD_HEALTH = 0.7f;  // if the health is below this value, the bar has the colour for damage
    const bool isBad = health < BAD_HEALTH && (status == FleetStatus::AWAY || look.Bar.ends_with("bad"));
    m_Health->SetName(isBad ? "bar.thin.bad" : "bar.thin");
    m_Health->SetFillAmount(status == FleetStatus::EMPTY ? 0 : health);
}

void FleetStatusDisplay::ShowPicture(const BaseFleetController& fleet) const {
    std::string picture = "ui_common_emptysprite";
    for (const auto& [slot, ship] : fleet.GetFleetShips())
        if (ship->IsAvailableShip()) {
            picture = ship->Node().GetValueOrElse("picture", "");
            break;
        }
    m_Picture->SetName(picture);
}

}  // namespace qd
