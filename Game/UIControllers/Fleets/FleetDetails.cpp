#include "Game/UIControllers/Fleets/FleetDetails.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/UIControllers/Fleets/CommanderRules.h"
#include "Game/UIControllers/Fleets/FleetDialogs.h"
#include "Game/UIControllers/Fleets/FleetRules.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Values/Pictures.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/Pointer.h"
#include <fmt/format.h>

namespace qd {

DESCRIBE(FleetSlotV2)
DESCRIBE(FleetDetails)

static char32_t ValidateFleetName(std::string_view text, int /*place*/, char32_t typed) {
    return ProfanityFilter::Inst().ValidateNameCharacter(text, typed);
}

void FleetDetails::OnCreated() {
    ZelBehaviour::OnCreated();
    Context::Root().SetItem("dialog.fleetmanager.isMoving", 0);
    m_Name->Validate.SetFunction<&ValidateFleetName>();
    m_Name->OnSelected.Add<&FleetDetails::ResponseOnNameSelected>(this);
    doors::RootView::OnBaseChanged.Add<&FleetDetails::ResponseOnChange>(this);
    if (const Ref<BaseController> base = doors::RootView::Base())
        base->OnShipUpgraded.Add<&FleetDetails::ResponseOnShipUpgraded>(this);
    mTransfers->OnEnded.Add<&FleetDetails::ResponseOnChange>(this);
    mTransfers->OnNoAnswerShown.Add<&FleetDetails::ResponseOnChange>(this);
}

void FleetDetails::OnZelDestroy() {
    mTransfers->FinishInBackground();
    if (mCarried) mCarried->Destroy();
    ZelBehaviour::OnZelDestroy();
}

// ---- The fleet and its ships ----

Ref<BaseFleetController> FleetDetails::Fleet() const { return FindInBase<BaseFleetController>(mFleetId); }

Ref<BaseShipController> FleetDetails::ShipIn(int slot) const {
    const Ref<BaseFleetController> fleet = Fleet();
    if (!fleet) return nullptr;
    const auto ships = fleet->GetFleetShips();
    const auto found = ships.find(slot);
    return found == ships.end() || !found->second->IsAvailableShip() ? nullptr : found->second;
}

static void ShowFormation(const BaseFleetController& fleet) {
    const std::string id = fleet.Node().GetValueOrElse("formation", "");
    fleet.Node().SetItem(
        "formationType", id.empty() ? id : Context::Root().GetValueOrElse("instances.base." + id + ".type.type", ""));
}

void FleetDetails::SetFleet(std::string_view id) {
    if (const Ref<BaseFleetController> old = Fleet(); old && mFleetId != id) {
        old->OnBaseProperty.Remove<&FleetDetails::ResponseOnChange>(this);
        old->OnStatsUpdate.Remove<&FleetDetails::ResponseOnChange>(this);
        old->OnOverweight.Remove<&FleetDetails::PlayOverweightSound>(this);
    }
    const bool isOther = std::exchange(mFleetId, std::string(id)) != id;
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (isOther && fleets) {
        if (const Ref<ProxyFleet> old = mProxy.Hold())
            old->OnContextMenuStateChange.Remove<&FleetDetails::ResponseOnChange>(this);
        mProxy = fleets->GetFleetFromBaseId(id);
        if (mProxy) mProxy->OnContextMenuStateChange.Add<&FleetDetails::ResponseOnChange>(this);
    }
    const Ref<BaseFleetController> fleet = Fleet();
    if (!fleet || !isOther) return;
    fleet->OnBaseProperty.Add<&FleetDetails::ResponseOnChange>(this);
    fleet->OnStatsUpdate.Add<&FleetDetails::ResponseOnChange>(this);
    fleet->OnOverweight.Add<&FleetDetails::PlayOverweightSound>(this);
    ShowFormation(*fleet);
    m_Path->SetPath("/instances.fleet." + mFleetId);
    m_ShipStatus->ShowPage(false);
    mShownName.clear();
    mIsNameHalfTyped = false;
    mNameOrder = 0;
    Choose(FirstShip());
    Refresh();
}

int FleetDetails::FirstShip() const {
    int first = 0;
    while (first < BaseFleetController::MAX_SHIPS && !ShipIn(first)) ++first;
    return first;
}

void FleetDetails::OnFrame() {
    if (mIsNameHalfTyped && IsInFront()) m_Name->SetSelected(true);
    if (std::exchange(mHasChanged, false) || mIsWaiting) Refresh();
    ShowUpgraded();
}

void FleetDetails::Refresh() {
    const Ref<BaseFleetController> fleet = Fleet();
    if (!fleet || !fleet->CurrentContext()) return;
    const bool isReachable = ShipTransfers::CanChange(fleet.Get());
    // the ship's fleet has left
    if (mMoving && !mCarried && !ShipTransfers::CanMove(mMoving.Get())) mMoving = nullptr;
    const Ref<BaseShipController> moving = mMoving.Hold();
    // In an empty fleet no ship is selected until the player adds one.
    constexpr int NONE = BaseFleetController::MAX_SHIPS;
    if (const int first = FirstShip(); first == NONE || mChosen == NONE) mChosen = first;
    // Only the first empty place says that the fleet is away.
    bool isToBeTold = StatusNow(fleet.Get()) == FleetStatus::AWAY;
    bool isFirst = isReachable;  // the tutorial points at the first empty place
    for (const auto& slot : m_Slots) {
        const Ref<BaseShipController> ship = ShipIn(slot->m_SlotId);
        slot->Show(ship.Get(), isReachable);
        slot->m_Away->SetActive(!ship && std::exchange(isToBeTold, false));
        SetScriptId(slot->Object(), !ship && std::exchange(isFirst, false) ? "fleets.add" : "");
        slot->m_Button->SetSelected(ship && slot->m_SlotId == mChosen);
        slot->m_Waiting->SetActive(mTransfers->IsChanging(mFleetId, slot->m_SlotId));
        const bool isFree = !ship
            || ShipTransfers::CanMove(ship.Get());  // the ship that is in this place must make room for the other one
        slot->m_Target->SetActive(moving && isReachable && isFree && ship.Get() != moving.Get());
    }
    // Only a fleet in the base can get another formation. If the fleet is away, an unconfirmed order is about something
    // else.
    const bool isFormationConfirmed = !(isReachable && PendingOrder::IsAnyUnderWay(mFleetId)),
               isCommanderConfirmed = std::ranges::none_of(
                   doors::RootView::Base()->FindAllObjectsOf<FleetCommanderController>(),
                   [](const auto& commander) { return PendingOrder::IsAnyUnderWay(commander->Id()); });
    Context::Root().SetItem("dialog.fleetmanager.formationWaits", isFormationConfirmed ? 0 : 1);
    Context::Root().SetItem("dialog.fleetmanager.commanderWaits", isCommanderConfirmed ? 0 : 1);
    mIsWaiting = !isFormationConfirmed || !isCommanderConfirmed;
    // 1 while the player is choosing a new place for a ship
    Context::Root().SetItem("dialog.fleetmanager.isMoving", moving && !mCarried ? 1 : 0);
    m_ShipStatus->SetShip(ShipIn(mChosen).Get());
    m_ShipStatus->UpdatePanel();
    m_FleetStatus->UpdatePanel(*fleet, ShipIn(mChosen).Get());
    const std::string name = fleet->Node().GetValueOrElse("name", "");
    if (name != mShownName && !m_Name->IsSelected() && fleet->Comms()->HasAck(mNameOrder))
        m_Name->SetValue(mShownName = name);
    ShowFormation(*fleet);
    mBonuses.SetFleet(*fleet);
    SetupXP(*fleet);
}

void FleetDetails::PlayOverweightSound() { AudioEngine::PlayBank("uifleetheavy"); }

// The server adds the upgraded ship to the fleet a little later. It gets the place of the old ship, which is remembered
// here.
void FleetDetails::ResponseOnShipUpgraded(BaseShipController& /*ship*/, std::string_view oldId) {
    mHasChanged = true;
    const std::string old = fmt::format("/instances.base.{}", oldId);
    for (const auto& slot : m_Slots)
        if (slot->m_Ship->Object().IsActive() && slot->m_Ship->Path() == old) {
            mUpgradedSlot = slot->m_SlotId;
            AudioEngine::PlayBank("uishipupgrade");
        }
}

void FleetDetails::ShowUpgraded() {
    const int upgraded = std::exchange(mUpgradedSlot, -1);
    const auto slot = std::ranges::find_if(m_Slots, [&](const auto& one) { return one->m_SlotId == upgraded; });
    if (slot != m_Slots.end())
        Motion::Pulse(m_ShipStatus->IsShipPageOpen() ? *m_ShipStatus->m_Doll : (*slot)->Object());
}

// ---- The sums of the ships' values ----

// `Fleet` is the key of a sum. `Ship` is the key of the value that each ship adds to it.
static constexpr struct {
    std::string_view Fleet, Ship;
} SUMS[] = {
    {"dps", "dps"},
    {"phasicDPS", "phasicDPS"},
    {"repair", "repair_time"},
    {"health", "totalHealth"},
    {"shield", "shield_health"},
    {"lifeStealArmor", "lifeStealArmor_health"},
    {"phaseHealth", "phaseScreen_health"},
    {"cargo", "type.cargo_capacity"},
};

// Writes the sums, and returns the keys of all values that it has written.
static std::vector<std::string> WriteSums(Context& stats, const BaseFleetController& fleet) {
    std::map<std::string, int, std::less<>> sums{{"haveShield", 0}, {"haveLifeStealArmor", 0}, {"mapSpeed", 0}};
    float charge = 1, drain = 1;
    for (const auto& sum : SUMS) sums[std::string(sum.Fleet)] = 0;
    for (const auto& [slot, ship] : fleet.GetFleetShips()) {
        if (!ship->IsAvailableShip() || !ship->CurrentContext()) continue;
        const Context& node = ship->Node();
        for (const auto& sum : SUMS) sums[std::string(sum.Fleet)] += node.GetValueOrElse(sum.Ship, 0);
        const int shield = node.GetValueOrElse("type.shieldType", 0), speed = node.GetValueOrElse("type.mapSpeed", 0);
        if (shield == 1) sums["haveShield"] = 1;
        if (shield == 2) sums["haveLifeStealArmor"] = 1;
        if (int& slowest = sums["mapSpeed"]; slowest == 0 || speed < slowest) slowest = speed;
        charge += node.GetValueOrElse("phaseScreen_phaseChargePercent", 0.f);
        drain += node.GetValueOrElse("phaseScreen_phaseDrainPercent", 0.f);
    }
    const int phase = sums["phaseHealth"];
    sums["shield_health"] = sums["shield"];
    sums["lifeStealArmor_health"] = sums["lifeStealArmor"];
    sums["phaseScreen_health"] = phase;
    sums["defense_health"] = phase + sums["lifeStealArmor"] + sums["shield"];
    std::vector<std::string> keys;
    for (const auto& [key, value] : sums) {
        stats.SetItem(key, value);
        keys.push_back(key);
    }
    const auto writePhase = [&](const char* key, float percent, std::string_view factor) {
        const float part = percent * Context::Root().GetValueOrElse(factor, 0.f);
        stats.SetItem(key, phase < 1 ? 0.f : part * static_cast<float>(phase));
        keys.emplace_back(key);
    };
    writePhase("phaseScreen_phaseCharge", charge, "global.vars.phaseChargePercent");
    writePhase("phaseScreen_phaseDrain", drain, "global.vars.phaseDrainPercent");
    return keys;
}

// Highlights the values that a bonus raises.
static void WriteHighlights(Context& stats, const std::vector<std::string>& keys) {
    std::map<std::string, float> highlights;
    for (const std::string& key : keys) highlights[key] = 0;
    const Context* bonuses = Context::Root().Exists(StackingBonusesController::NODE_PATH);
    for (const char* kind : {"redirect.fleetStatMultiply", "redirect.fleetStatAdd"}) {
        std::map<std::string, float> raised;
        for (int i = 0; bonuses && i < bonuses->GetValueOrElse("count", 0); ++i)
            if (const Context* bonus = bonuses->Exists(ToText(i)))
                if (const std::string stat = bonus->GetValueOrElse(kind, ""); !stat.empty())
                    raised[stat == "shield" ? "defense_health" : stat] += bonus->GetValueOrElse("value", -1.f);
        for (const auto& [stat, value] : raised) highlights[stat] = value;
    }
    for (const auto& [stat, value] : highlights) stats.SetItem(stat + "Highlight", value > 0 ? 1 : 0);
}

static void WriteExperience(Context& stats, const BaseFleetController& fleet) {
    const auto begins = [](int level) {
        return Context::Root().GetValueOrElse("fleetlevels." + ToText(level) + ".xp", int64_t(0));
    };
    const int64_t xp = fleet.CalculateFleetXP(), from = begins(fleet.Level()), to = begins(fleet.Level() + 1);
    stats.SetItem("fleetxp", xp);
    stats.SetItem("xp", from);
    stats.SetItem("xpMax", to);
    stats.SetItem("xpPart",
        xp < 1 || to <= from ? 0.f
                             : std::clamp(static_cast<float>(xp - from) / static_cast<float>(to - from), 0.f, 1.f));
}

void FleetDetails::SetupXP(const BaseFleetController& fleet) const {
    const Ref<Context> stats = Context::Root().Get("dialog.fleetmanager.fleet");
    WriteHighlights(*stats, WriteSums(*stats, fleet));
    const ProxyFleet* there = OwnFleet(fleet.Id());
    const int load = there ? there->Node().GetValueOrElse("cargo", 0) : 0;
    stats->SetItem("load", load > 0 ? StringUtil::ProcessTextFormat(ToText(load), ",") + " / " : "");
    const std::string support = GetCarrierBoostName(fleet);
    stats->SetItem("carrierBoost", support.empty() ? "[/s.fleetmanager_ship_nosupport_short]" : support);
    stats->SetItem("hasSupport", support.empty() ? 0 : 1);
    WriteExperience(*stats, fleet);
}

// ---- Moving ships ----

void FleetDetails::Choose(int slot) {
    mChosen = slot;
    mHasChanged = true;
}

void FleetDetails::OnSlotClicked(int slot) {
    const Ref<BaseShipController> moving = mMoving.Hold();
    // a tap on the ship that is being moved cancels the move
    if (moving && ShipIn(slot).Get() == moving.Get()) return BeginMove();
    if (moving) return MoveTo(slot, moving);
    if (ShipIn(slot)) return Choose(slot);
    OpenShipsFor(slot);
}

void FleetDetails::OpenShipsFor(int slot, std::string_view ship) {
    if (const Ref<BaseFleetController> fleet = Fleet(); fleet && ShipTransfers::CanChange(fleet.Get()))
        OpenDialog<ShipSelectorInitData>(mFleetId, slot, ship);
}

void FleetDetails::AddShip(std::string_view ship) {
    for (const auto& slot : m_Slots)
        if (!ShipIn(slot->m_SlotId)) return OpenShipsFor(slot->m_SlotId, ship);
}

void FleetDetails::MoveTo(int slot, const Ref<BaseShipController>& ship) {
    mHasChanged = true;
    const Ref<BaseFleetController> fleet = Fleet();
    // the ship can't be put there, but the player can try another place
    if (!fleet || !mTransfers->Put(*ship, *fleet, slot)) return;
    mMoving = nullptr;
    AudioEngine::PlayBank("uifleetshipadd");
    mMoveTime = TimeManager::GetGameTimeSeconds();
    Choose(slot);
}

// A double tap removes the ship from the fleet, unless the first tap has just put the ship there.
void FleetDetails::OnSlotDoubleClicked(int slot) {
    constexpr double DOUBLE_TAP = 1;
    if (TimeManager::GetGameTimeSeconds() > mMoveTime + DOUBLE_TAP) TakeOut(slot);
}

void FleetDetails::TakeOut(int slot) {
    const Ref<BaseShipController> ship = ShipIn(slot);
    if (!ship || !mTransfers->TakeOut(*ship)) return;
    mHasChanged = true;
    ClientSettingsManager::Inst().AddHull(ship->Id());
    AudioEngine::PlayBank("uifleetshipremove");
}

void FleetDetails::BeginMove() {
    const Ref<BaseShipController> ship = mMoving ? nullptr : ShipIn(mChosen);
    mMoving = ShipTransfers::CanMove(ship.Get()) ? ship.Get() : nullptr;
    if (mMoving) m_ShipStatus->ShowPage(false);
    mHasChanged = true;
}

bool FleetDetails::GoBack() {
    if (mMoving) {
        BeginMove();
        return true;
    }
    if (!m_ShipStatus->IsShipPageOpen()) return false;
    m_ShipStatus->ShowPage(false);
    return true;
}

// The place to which a dragged ship would go, or null.
FleetSlotV2* FleetDetails::SlotAtPointer() const {
    const Vector2 place = Pointer::Shared().WorldPosition();
    for (const auto& slot : m_Slots)
        if (const auto* element = slot->Object().Get<InterfaceElement>();
            element && element->WorldRect().Contains(place))
            return slot.Get();
    return nullptr;
}

void FleetDetails::PickUp(int slot) {
    const Ref<BaseShipController> ship = ShipIn(slot);
    if (mCarried || !ShipTransfers::CanMove(ship.Get())) return;
    mMoving = ship.Get();
    mCarried = New<SceneObject>("Carried", &Object());
    auto& picture = mCarried->Add<Sprite>();
    picture.Resize({196, 147});
    picture.SetName(ship->Node().GetValueOrElse("picture", ""));
    picture.SetDepth(1000);
    AudioEngine::PlayBank("uiitempickup");
    Choose(slot);
    Drag();
}

void FleetDetails::Drag() {
    if (mCarried) mCarried->SetPosition({Pointer::Shared().WorldPosition(), mCarried->Position().z});
}

void FleetDetails::Drop() {
    if (!mCarried) return;
    std::exchange(mCarried, nullptr)->Destroy();
    const Ref<BaseShipController> ship = mMoving.Hold();
    mMoving = nullptr;
    const FleetSlotV2* slot = SlotAtPointer();
    if (ship && slot && ShipIn(slot->m_SlotId).Get() != ship.Get()) return MoveTo(slot->m_SlotId, ship);
    mHasChanged = true;
    AudioEngine::PlayBank("uiitemdrop");
}

// ---- Orders to the fleet ----

bool FleetDetails::IsInFront() const {
    return UIManager::Inst().FrontDialog() == Object().GetInAncestors<DialogController>();
}

// If the player taps beside the name field, the new name is sent. Escape restores the old name. If another dialog has
// opened in front, neither happens, and the player can go on typing afterwards.
void FleetDetails::ResponseOnNameSelected(bool isSelected) {
    if (!isSelected && !IsInFront()) mIsNameHalfTyped = true;
    else if (std::exchange(mIsNameHalfTyped, false) && isSelected) return;
    else if (isSelected) mNameBefore = m_Name->GetValue();
    else if (Pointer::Shared().Key().Key == KeyCode::ESCAPE) m_Name->SetValue(mNameBefore);
    else ChangeFleetName();
}

void FleetDetails::ChangeFleetName() {
    const Ref<BaseFleetController> fleet = Fleet();
    const std::string clean = ProfanityFilter::Inst().FilterMessage(m_Name->GetValue(), ' '), name(Trimmed(clean));
    if (!fleet || (name == mShownName && !name.empty())) return;
    if (name.empty()) {
        const std::string last = mShownName.empty() ? fleet->Node().GetValueOrElse("name", "") : mShownName;
        if (last.empty()) return;
        m_Name->SetValue(last);
        return (void)doors::Popups::Show({.Tag = "name"});
    }
    m_Name->SetValue(mNameBefore = name);  // the name was sent, so Escape restores this one now
    mShownName.clear();                    // makes `Refresh` show the server's name once the server has answered
    fleet->Comms()->Property(mFleetId, "name", name);
    mNameOrder = fleet->Comms()->RequestTutorialVersion();
    fleet->Comms()->OnAck.Add<&FleetDetails::ResponseOnChange>(this);
}

void FleetDetails::OpenFleetBonusesDialog() { OpenDialog<FleetBonusesDialogInitData>(); }

void FleetDetails::OnFormationClick() { OpenDialog<FleetFormationInitData>(mFleetId); }

void FleetDetails::OnFleetCommanderClick() {
    const Ref<BaseFleetController> fleet = Fleet();
    if (!fleet) return;
    if (CommanderRules::IsAvailable(*fleet)) OpenDialog<FleetCommanderInitData>(mFleetId);
    else
        doors::Popups::Add(
            {.Tag = "commanderAway", .Title = "[/s.fleet_commander_dialog_title]", .Message = "[/s.commander_away]"});
}

// ---- One place for a ship ----

FleetDetails* FleetSlotV2::Details() const { return Object().GetInAncestors<FleetDetails>(); }

void FleetSlotV2::Show(const BaseShipController* ship, bool isReachable) {
    m_Empty->SetActive(!ship && isReachable);
    m_Ship->Object().SetActive(ship != nullptr);
    m_Button->SetButtonEnabled(ship || isReachable);
    m_Number->SetActive(!ship || ship->Node().GetValueOrElse("type.flagship", 0) == 0);
    if (!ship) return m_Work->SetActive(false);
    if (const std::string path = ship->Path(); m_Ship->Path() != path) m_Ship->SetPath(path);
    const Ref<BaseFleetController> fleet = Details() ? Details()->Fleet() : nullptr;
    const bool isInRepair = fleet && fleet->IsReparing() && ship->Node().GetValueOrElse("health", 1.f) < 1;
    m_Work->SetActive(isInRepair || ship->IsInFactory());
    if (m_Work->IsActive())
        m_WorkTime->SetText(isInRepair ? "[/instances.base.RepairYard.repairfleet.rem:c]"
                                       : "[/buildqueues.shipconstruction.build.rem:c]");
}

void FleetSlotV2::OnSlotClick() {
    if (FleetDetails* details = Details()) details->OnSlotClicked(m_SlotId);
}

void FleetSlotV2::OnDoubleClick() {
    if (FleetDetails* details = Details()) details->OnSlotDoubleClicked(m_SlotId);
}

void FleetSlotV2::OnStartDrag() {
    if (FleetDetails* details = Pointer::Shared().CanDragAway() ? Details() : nullptr) details->PickUp(m_SlotId);
}

void FleetSlotV2::OnDrag() {
    if (FleetDetails* details = Details()) details->Drag();
}

void FleetSlotV2::OnEndDrag() {
    if (FleetDetails* details = Details()) details->Drop();
}

}  // namespace qd
