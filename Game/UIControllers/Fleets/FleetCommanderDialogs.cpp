// The dialogs about the player's fleet commanders: who they are, what they improve, and which fleets they lead.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Fleets/CommanderRules.h"
#include "Game/UIControllers/Fleets/FleetDialogs.h"
#include "Game/Utils/Stats/FleetCommanderXP.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr std::string_view COMMANDER_CARDS = "dialog.commanders.", CHOSEN_COMMANDER = "dialog.commander";

static Ref<FleetCommanderController> OwnCommander(std::string_view type) {
    return FindInBase<FleetCommanderController>([&](const FleetCommanderController& one) {
        return one.CurrentContext() && one.Node().GetValueOrElse("type.type", "") == type;
    });
}

static std::string LeaderOf(std::string_view fleetId) {  // the type of the fleet's commander, such as "CMD_REB_01"
    const auto leader = FindInBase<FleetCommanderController>([&](const FleetCommanderController& one) {
        return one.CurrentContext() && ToText(one.Node().GetValueOrElse("fleetid", 0)) == fleetId;
    });
    return leader ? leader->Node().GetValueOrElse("type.type", "") : std::string();
}

static int AvailableFleets() {
    return static_cast<int>(std::ranges::count_if(
        AllInBase<BaseFleetController>(), [](const auto& fleet) { return CommanderRules::IsAvailable(*fleet); }));
}

// ---- The bonuses of a commander: now, at the next level and at the highest level ----

static void WriteBonuses(ContextList& list, std::string_view names, int now, int next, int most) {
    std::vector<Ref<Context>> rows;
    for (const CommanderRules::Bonus& bonus : CommanderRules::BonusesAt(names, most)) {
        const auto effectAt = [&](int level) {
            for (const CommanderRules::Bonus& one : CommanderRules::BonusesAt(bonus.Name, level))
                return CommanderRules::EffectOf(one);
            return std::string("–");  // the commander gets this bonus at a later level
        };
        const auto effectAtNext = [&] {
            int first = next;
            while (first < most && CommanderRules::BonusesAt(bonus.Name, first).empty()) ++first;
            if (first == next) return effectAt(next);
            return Context::Filled("[/s.commander_from]", {first});
        };
        const Ref<ContextMap> row = New<ContextMap>();
        row->SetItem("component", ">!/objects." + bonus.Component);
        row->SetItem("now", now < most ? effectAt(now) : "");
        row->SetItem("next", next < most ? effectAtNext() : "");
        row->SetItem("most", effectAt(most));
        rows.emplace_back(row);
    }
    list.Replace(rows);
}

// Writes the values of a commander that dialogs show. If the player is offered XP for the commander, also writes the
// level that the commander would reach.
static void WriteCommanderValues(const std::string& type, int64_t offeredXP = 0, int levelThen = 0) {
    Context& root = Context::Root();
    const Context* definition = root.Exists("objects." + type);
    if (!definition) return;
    const Ref<FleetCommanderController> commander = OwnCommander(type);
    constexpr int HIGHEST = 1000;  // `WriteBonuses` tries each level up to the commander's highest one
    const int level = commander ? std::clamp(commander->Node().GetValueOrElse("level", 1), 1, HIGHEST) : 1,
              most = std::min(definition->GetValueOrElse("maxLevel", 100), 100);
    const int fleetId = commander ? commander->Node().GetValueOrElse("fleetid", 0) : 0;
    const Ref<BaseFleetController> fleet = fleetId > 0 ? FindInBase<BaseFleetController>(ToText(fleetId)) : nullptr;
    const Ref<Context> shown = root.Get(CHOSEN_COMMANDER);
    int next = level + 1;
    if (offeredXP > 0) next = levelThen > level ? levelThen : most;
    const bool isShown = shown->GetValueOrElse("type.type", "") == type && shown->GetValueOrElse("level", 0) == level
        && shown->GetValueOrElse("next", 0) == next;
    shown->SetItem("next", next);
    shown->SetItem("type", ">!/objects." + type);
    shown->SetItem("level", level);
    const FleetCommanderXP::Level rise = FleetCommanderXP::GetFleetCommanderLevelFromTotalXP(
        FleetCommanderXP::GetFleetCommanderTotalXP(
            level, commander ? commander->Node().GetValueOrElse("xp", int64_t{0}) : 0),
        most);
    const Context* research = commander ? nullptr : root.Exists("objects.RES_" + type);
    shown->SetItem("way", research ? research->Process("[/s.commander_by_research]") : "");
    if (offeredXP > 0) {
        shown->SetItem("gain", offeredXP);
        shown->SetItem(
            "way", shown->Process(levelThen > level ? "[/s.commander_gains_level]" : "[/s.commander_gains]"));
    }
    shown->SetItem("xp", rise.XP);
    shown->SetItem("levelXP", commander ? rise.LevelXP : 0);
    const auto header = [&](const char* key, int at, const char* text) {
        shown->SetItem(key, at > 0 ? Context::Filled(text, {at}) : std::string());
    };
    header("nowHeader", level < most ? level : 0, "[/s.commander_now]");
    header("nextHeader", next < most ? next : 0, offeredXP > 0 ? "[/s.commander_then]" : "[/s.commander_next]");
    header("mostHeader", most, "[/s.commander_best]");
    if (!isShown)
        for (const char* list : {"bonuses", "fleetBonuses"})
            WriteBonuses(*shown->Get<ContextList>(list), definition->GetValueOrElse(list, ""), level, next, most);
    std::string conditions;
    bool isMet = fleet != nullptr;
    constexpr int MOST_CONDITIONS = 3;  // the highest number of conditions in a definition
    for (int i = 1; i <= std::min(definition->GetValueOrElse("numBonusConditions", 1), MOST_CONDITIONS); ++i) {
        const auto [text, isThisMet] = CommanderRules::ConditionOf(
            definition->GetValueOrElse(i == 1 ? "fleetBonusCondition" : "fleetBonusCondition" + ToText(i), ""),
            fleet.Get());
        isMet = isMet && isThisMet;
        if (!text.empty()) (conditions += conditions.empty() ? "" : "\n") += text;
    }
    shown->SetPlainText("conditions", conditions);
    const Ref<ContextList> rows = shown->Get<ContextList>("fleetBonuses");
    for (int i = 0; i < rows->ListCount(); ++i) rows->SetItem(ToText(i) + ".isOff", isMet ? 0 : 1);
}

// If `fleetId` is "0", the commander leads no fleet from then on.
static void OrderToLead(const FleetCommanderController& commander, std::string_view fleetId) {
    PendingOrder::Send("[/" + commander.FullContextStr() + ".fleetid]", [&] { commander.AssignFleet(fleetId); });
}

// ---- The list of commanders ----

class FleetCommanderDialogController : public DialogController {
    DESCRIBED(FleetCommanderDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_TabController);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    METHOD(OnAssignClick);
    METHOD(OnUnassignClick);

    DESCRIBED_END
    static bool CanOpen(FleetCommanderInitData&) { return BaseAttack::AllowsDialog("buafc"); }

    void InitDialog(FleetCommanderInitData& record);
    void OnAssignClick();
    void OnUnassignClick();
private:
    void ResponseOnCombat(bool isAttacked) {
        if (isAttacked) CloseAll();
    }

    void ResponseOnBaseChanged() {  // the player may have got or lost a commander, and the fleet may have left
        const Ref<BaseFleetController> fleet = FindInBase<BaseFleetController>(mFleetId);
        if (!mFleetId.empty() && (!fleet || !CommanderRules::IsAvailable(*fleet))) return Close();
        Refresh();
        ListCommanders(DynamicZelTableComponent::Keep::POSITION);
    }

    void ResponseOnTab() { ListCommanders(DynamicZelTableComponent::Keep::NOTHING); }

    void ListCommanders(DynamicZelTableComponent::Keep keep);
    void Refresh();
    std::string mFleetId;
    std::vector<std::string> mTypes;
};

void FleetCommanderDialogController::InitDialog(FleetCommanderInitData& record) {
    if (!doors::RootView::Base()) return Close();
    mFleetId = record.FleetId;
    const std::string wanted = record.Wanted.empty() ? LeaderOf(mFleetId) : record.Wanted;
    Context::Root().SetItem(
        "dialog.wantedCommander", wanted.empty() ? "" : "/" + std::string(COMMANDER_CARDS) + wanted);
    doors::RootView::OnBaseCombatStateChanged.Add<&FleetCommanderDialogController::ResponseOnCombat>(this);
    const int version = doors::RootView::FeatureState(GameFeatureController::FLAG_FLEET_COMMANDER_VERSION);
    for (const std::string& type : GameState::CurrentLists().FleetCommanderList) {
        const Context* definition = Context::Root().Exists("objects." + type);
        if (definition && definition->GetValueOrElse("fleetCommanderVersion", 0) <= version) mTypes.push_back(type);
    }
    m_ItemTable->OnItemSelected.Add<&FleetCommanderDialogController::Refresh>(this);
    doors::RootView::OnBaseChanged.Add<&FleetCommanderDialogController::ResponseOnBaseChanged>(this);
    m_TabController->OnTabSelectedEvent.Add<&FleetCommanderDialogController::ResponseOnTab>(this);
    Refresh();
}

void FleetCommanderDialogController::ListCommanders(DynamicZelTableComponent::Keep keep) {
    const Tab* tab = m_TabController->GetSelectedTab();
    const bool isOwn = !tab || tab->mTabId == "YourCommander";
    std::vector<std::string> cards;
    for (const std::string& type : mTypes)
        if ((OwnCommander(type) != nullptr) == isOwn) cards.push_back("/" + std::string(COMMANDER_CARDS) + type);
    m_ItemTable->ShowItems(cards, keep);
}

void FleetCommanderDialogController::Refresh() {
    for (const std::string& type : mTypes) {
        const Ref<FleetCommanderController> commander = OwnCommander(type);
        const Ref<Context> card = Context::Root().Get(std::string(COMMANDER_CARDS) + type);
        const bool hasFleet = commander && commander->Node().GetValueOrElse("fleetid", 0) > 0;
        card->SetItem("type", ">!/objects." + type);
        card->SetItem("level", commander ? commander->Node().GetValueOrElse("level", 1) : 0);
        if (commander) {
            card->SetItem("state", hasFleet ? "running" : "free");
            card->SetItem("stateText", commander->Node().Process(hasFleet ? "[fleet.name]" : "[/s.commander_free]"));
        } else {
            card->SetItem("state", "locked");
            card->SetItem("stateText", Context::Root().Process("[/s.commander_not_owned]"));
        }
    }
    const std::string chosen = m_Details->ChosenId();
    const Ref<FleetCommanderController> commander = OwnCommander(chosen);
    const CommanderRules::Orders orders = commander ? CommanderRules::OrdersOf(*commander, mFleetId, AvailableFleets())
                                                    : CommanderRules::Orders();
    const Ref<Context> shown = Context::Root().Get(CHOSEN_COMMANDER);
    shown->SetItem("canAssign", orders.CanAssign ? 1 : 0);
    shown->SetItem("canUnassign", orders.CanUnassign ? 1 : 0);
    std::string_view why;
    if (commander && !orders.CanAssign && !orders.CanUnassign)
        why = commander->Node().GetValueOrElse("fleetid", 0) > 0 ? "[/s.commander_away]" : "[/s.commander_no_fleet]";
    shown->SetItem("whyNot", Context::Root().Process(why));
    if (!chosen.empty()) WriteCommanderValues(chosen);
}

void FleetCommanderDialogController::OnAssignClick() {
    const Ref<FleetCommanderController> commander = OwnCommander(m_Details->ChosenId());
    if (!commander) return;
    if (mFleetId.empty()) return OpenDialog<FleetCommanderSelectFleetInitData>(commander->Id());
    OrderToLead(*commander, mFleetId);
    Close();
}

void FleetCommanderDialogController::OnUnassignClick() {
    if (const Ref<FleetCommanderController> commander = OwnCommander(m_Details->ChosenId()))
        OrderToLead(*commander, "0");
    if (!mFleetId.empty()) Close();
}

// ---- Choosing a fleet for a commander ----

class FleetCommanderSelectFleetPopupController : public DialogController {
    DESCRIBED(FleetCommanderSelectFleetPopupController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Unassign);
    METHOD(OnUnassignClick);
    METHOD(OnHangarClick);
    DESCRIBED_END
    void InitDialog(FleetCommanderSelectFleetInitData& record);

    void OnUnassignClick() { Assign("0"); }

    void OnHangarClick() {
        CloseAll();
        OpenDialog<FleetManagerInitData>();
    }
private:
    // The path is empty if the selected fleet has left. This isn't a choice by the player.
    void ResponseOnFleet(const Value&, std::string_view path) {
        if (!path.empty()) Assign(path.substr(path.rfind('.') + 1));
    }

    void ListFleets();
    void Assign(std::string_view fleetId);
    std::string mCommanderId;
};

void FleetCommanderSelectFleetPopupController::InitDialog(FleetCommanderSelectFleetInitData& record) {
    mCommanderId = record.CommanderId;
    ListFleets();
    doors::RootView::OnBaseChanged.Add<&FleetCommanderSelectFleetPopupController::ListFleets>(this);
    m_ItemTable->OnItemSelected.Add<&FleetCommanderSelectFleetPopupController::ResponseOnFleet>(this);
}

void FleetCommanderSelectFleetPopupController::ListFleets() {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const Ref<FleetCommanderController> commander = FindInBase<FleetCommanderController>(mCommanderId);
    if (!commander || !fleets) return Close();
    const int fleetId = commander->Node().GetValueOrElse("fleetid", 0);
    const std::string present = ToText(fleetId);
    m_Unassign->SetActive(fleetId > 0);
    std::vector<std::string> free;
    for (const Ref<ProxyFleet>& fleet : fleets->ProxyFleets())
        if (fleet->BaseFleet() && CommanderRules::IsAvailable(*fleet->BaseFleet()) && fleet->Id() != present)
            free.push_back(fleet->Path());
    m_ItemTable->ShowItems(free, DynamicZelTableComponent::Keep::POSITION);
}

void FleetCommanderSelectFleetPopupController::Assign(std::string_view fleetId) {
    if (const Ref<FleetCommanderController> commander = FindInBase<FleetCommanderController>(mCommanderId))
        OrderToLead(*commander, fleetId);
    Close();
}

// ---- A single commander, such as a prize ----

class FleetCommanderInfoDialogController : public DialogController {
    DESCRIBED(FleetCommanderInfoDialogController, DialogController)
    DESCRIBED_END
public:
    void InitDialog(FleetCommanderInfoInitData& record) {
        WriteCommanderValues(record.Type, record.OfferedXP, record.LevelThen);
    }
};

static const RegisteredDialog COMMANDER_DIALOGS[] = {
    {"FleetCommander", 50, 5, "UIAssets/Fleets/FleetCommanderDialog.template",
        &RegisteredDialogs::Add<FleetCommanderDialogController, FleetCommanderInitData>},
    {"FleetCommanderFleetSelectPopup", 45, 0, "UIAssets/Fleets/FleetCommanderSelectFleet.template",
        &RegisteredDialogs::Add<FleetCommanderSelectFleetPopupController, FleetCommanderSelectFleetInitData>},
    {"FleetCommanderInfo", 45, 0, "UIAssets/Fleets/FleetCommanderInfo.template",
        &RegisteredDialogs::Add<FleetCommanderInfoDialogController, FleetCommanderInfoInitData>},
};
static const RegisteredDialogs COMMANDERS(COMMANDER_DIALOGS);

DESCRIBE(FleetCommanderDialogController)
DESCRIBE(FleetCommanderSelectFleetPopupController)
DESCRIBE(FleetCommanderInfoDialogController)

}  // namespace qd
