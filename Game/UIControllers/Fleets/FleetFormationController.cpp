#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/Switches/SwitchGroup.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Fleets/CommanderRules.h"
#include "Game/UIControllers/Fleets/FleetDialogs.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Lets the player choose a formation for a fleet. There is a card for each formation that the player has or can get.
// The card's state and the text of its button are in the data tree below "dialog.formations".
class FleetFormationController : public DialogController {
    DESCRIBED(FleetFormationController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<SwitchGroup>, m_Formations);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    METHOD(OnEquipClicked);
    DESCRIBED_END
    void InitDialog(FleetFormationInitData& record);
    void OnEquipClicked();
private:
    static constexpr std::string_view CARDS = "dialog.formations.";
    void ListFormations();
    void UpdateCards();
    void ResponseOnDoubleClick();
    std::string mFleetId;
    std::vector<std::string> mTypes;
};

static bool IsOwned(const Context& formation) {
    return formation.GetValueOrElse("cb", 0) > 0 || formation.GetValueOrElse("cur", 0) > 0;
}

void FleetFormationController::InitDialog(FleetFormationInitData& record) {
    const Ref<BaseFleetController> fleet = FindInBase<BaseFleetController>(record.FleetId);
    if (!fleet) return Close();
    mFleetId = record.FleetId;
    Object().Get<ContextPathComponent>()->SetPath(fleet->Path());
    doors::RootView::OnBaseChanged.Add<&FleetFormationController::ListFormations>(this);
    m_Formations->OnSwitchDoubleClicked.Add<&FleetFormationController::ResponseOnDoubleClick>(this);
    m_Formations->mStartTab = fleet->Node().Process("[/instances.base.[formation].type.type]");
    ListFormations();
}

// Also called while the dialog is open, since the player may find a blueprint for another formation.
void FleetFormationController::ListFormations() {
    std::vector<std::string> types, cards;
    for (const std::string& type : GameState::CurrentLists().FormationList)
        if (DependencyUtils::GetBlueprintState(type) != DependencyObjectState::UndiscoveredBlueprint)
            types.push_back(type);
    const bool isSame = std::exchange(mTypes, types) == types;
    UpdateCards();
    if (isSame) return;
    for (const std::string& type : mTypes) cards.push_back("/" + std::string(CARDS) + type);
    if (const std::string chosen = m_Details->ChosenId(); !chosen.empty()) m_Formations->mStartTab = chosen;
    m_Formations->InitSwitchesFromData(cards);
}

void FleetFormationController::ResponseOnDoubleClick() {
    const Context* card = Context::Root().Exists(std::string(CARDS) + m_Details->ChosenId());
    if (card && card->GetValueOrElse("state", "") == "available" && card->GetValueOrElse("why", "").empty())
        OnEquipClicked();
}

void FleetFormationController::UpdateCards() {
    Context& root = Context::Root();
    const Ref<BaseFleetController> fleet = FindInBase<BaseFleetController>(mFleetId);
    const std::string why = fleet && CommanderRules::IsAvailable(*fleet) ? "" : root.Process("[/s.formation_away]");
    const std::string own = root.Process("[/instances.base.[/instances.base." + mFleetId + ".formation].type.type]");
    for (const std::string& type : mTypes) {
        const Context* formation = root.Exists("objects." + type);
        if (!formation) continue;
        const bool isOwn = type == own, isOwned = IsOwned(*formation);
        const Ref<Context> card = root.Get(std::string(CARDS) + type);
        card->SetItem("type", type);
        card->SetItem("formation", ">!/objects." + type);
        card->SetItem("ships", ">/instances.base." + mFleetId + ".slots");
        card->SetItem("why", why);
        card->SetItem("order", root.Process(isOwn ? "[/s.equipped]" : "[/s.equip]"));
        const auto show = [&](std::string_view state, const std::string& text) {
            card->SetItem("state", state);
            card->SetItem("stateText", text);
        };
        if (isOwn) show("done", root.Process("[/s.formation_in_use]"));
        else if (isOwned) show("available", root.Process("[/s.formation_ready]"));
        else {
            const std::string missing = DependencyUtils::GetFirstMissing(type);
            show("locked", missing.empty() ? missing : Context::Filled("[/s.formation_needs]", {missing}));
        }
    }
}

void FleetFormationController::OnEquipClicked() {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (comms && !m_Details->ChosenId().empty())
        PendingOrder::Send(
            "[/instances.base." + mFleetId + ".formation]", [&] { comms->Formation(mFleetId, m_Details->ChosenId()); });
    Close();
}

static const RegisteredDialog FORMATION_DIALOGS[] = {
    {"Fleet Formation", 50, 7, "UIAssets/Fleets/FleetFormationDialog.template",
        &RegisteredDialogs::Add<FleetFormationController, FleetFormationInitData>},
};
static const RegisteredDialogs FORMATIONS(FORMATION_DIALOGS);

DESCRIBE(FleetFormationController)

}  // namespace qd
