#include "Game/UIControllers/Fleets/FleetLook.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/RootView.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

DESCRIBE(FleetLook)

static constexpr struct { std::string_view State, Text, Color, Bar; } LOOKS[] = {
    {"docked", "[/s.fleets_look_docked]", "good", "bar.thin"},
    {"overweight", "[/s.fleets_look_overweight]", "enemyName", "bar.thin"},
    {"dockedanddestroyed", "[/s.fleets_look_damaged]", "enemyName", "bar.thin.bad"},
    {"repairing", "[/s.fleets_look_repairing]", "accent", "bar.thin"},
    {"empty", "[/s.fleets_look_empty]", "textFaint", "bar.thin"},
    {"normal", "[/s.fleets_look_normal]", "textDim", "bar.thin"},
    {"destroyed", "[/s.fleets_look_destroyed]", "badLight", "bar.thin.bad"},
    {"battle", "[/s.fleets_look_battle]", "enemyName", "bar.thin.bad"},
    {"battle_sp", "[/s.fleets_look_battle]", "enemyName", "bar.thin.bad"},
    {"unavailable", "[/s.fleets_look_unavailable]", "textFaint", "bar.thin"},
};

void FleetLook::UpdateValue(Context& context) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const Ref<ProxyFleet> proxy = fleets ? fleets->GetFleetFromBaseId(context.GetValueOrElse("Id", "")) : nullptr;
    const Ref<BaseFleetController> fleet = proxy ? proxy->BaseFleet() : nullptr;
    if (!fleet) return;
    mState = proxy->GetSimpleState();
    if (m_Picture) {
        std::string picture = "ui_common_emptysprite";
        for (const auto& [slot, ship] : fleet->GetFleetShips())
            if (ship->IsAvailableShip()) {
                picture = ship->Node().GetValueOrElse("type.iconSprite", "");
                break;
            }
        m_Picture->SetName(picture);
    }
    const std::string_view shown = mState == "docked" && fleet->IsOverweight() ? "overweight" : std::string_view(mState);
    const auto* look = std::ranges::find(LOOKS, shown, [](const auto& row) { return row.State; });
    if (look == std::end(LOOKS)) return;
    if (m_State) {
        m_State->SetText(look->Text);
        if (const Color* color = Theme::Current().FindColor(look->Color)) m_State->Object().Get<Label>()->SetColor(*color);
    }
    if (!m_Health) return;
    m_Health->SetName(look->Bar);
    m_Health->SetFillAmount(shown == "empty" ? 0 : context.GetValueOrElse("health", 0.f));
}

}  // namespace qd
