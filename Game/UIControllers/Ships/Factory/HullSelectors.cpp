#include "Game/UIControllers/Ships/Factory/HullSelectors.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Ships/Factory/ShipFactoryDialogController.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ShipFactoryHullFactionSelectorDialogController)
DESCRIBE(ShipFactoryHullSelectorDialogController)

static constexpr std::string_view FACTIONS = "dialog.hullFactions.",
                                  FACTION_NAME = "dialog.hullSelectorDialog.factionName",
                                  HULLS = "dialog.hullSelectorDialog.hulls.";

static std::string LastKeyOf(std::string_view path) { return std::string(path.substr(path.rfind('.') + 1)); }

static std::string NameOf(const Context* faction, std::string_view key) {
    return faction && faction->Item(key) ? faction->Process("[" + std::string(key) + "]") : std::string();
}

// ---- Factions ----

void ShipFactoryHullFactionSelectorDialogController::InitDialog(HullFactionSelectorInitData&) {
    ShowFactions();
    doors::RootView::OnBaseChanged.Add<&ShipFactoryHullFactionSelectorDialogController::ShowFactions>(this);
    m_Table->OnItemSelected.Add<&ShipFactoryHullFactionSelectorDialogController::HandleOnItemSelected>(this);
}

// Also called when the base changes, since the player may have researched a hull or found a blueprint.
void ShipFactoryHullFactionSelectorDialogController::ShowFactions() {
    const std::vector<PlayerHulls::Hull> hulls = PlayerHulls::All();
    std::vector<std::string> cards;
    for (const std::string& faction : PlayerHulls::FactionsOf(hulls)) {
        const Context* record = PlayerHulls::FactionRecord(faction);
        const Ref<Context> card = Context::Root().Get(std::string(FACTIONS) + faction);
        int all = 0, open = 0;
        std::string largest;  // the hull whose model is shown on the card
        for (const PlayerHulls::Hull& hull : hulls) {
            if (hull.Faction != faction) continue;
            ++all;
            open += PlayerHulls::StateOf(hull.Type) == PlayerHulls::State::NORMAL;
            largest = hull.Type;
        }
        card->SetItem("name", NameOf(record, "longName"));
        card->SetItem("description", NameOf(record, "description"));
        card->SetItem("model", Context::Root().GetValueOrElse("objects." + largest + ".template", ""));
        card->SetItem("open", open);
        card->SetItem("all", all);
        cards.push_back("/" + std::string(FACTIONS) + faction);
    }
    m_Table->ShowItems(cards);
}

void ShipFactoryHullFactionSelectorDialogController::HandleOnItemSelected(
    const Value& /*item*/, std::string_view path) {
    const std::string faction = LastKeyOf(path);
    if (!faction.empty()) OpenDialog<ShipFactoryHullSelectorInitData>(faction);
}

// ---- Hulls ----

void ShipFactoryHullSelectorDialogController::InitDialog(ShipFactoryHullSelectorInitData& record) {
    Context::Root().SetItem(FACTION_NAME, NameOf(PlayerHulls::FactionRecord(record.Faction), "name"));
    const ShipFactoryDialogController* factory = ShipFactoryDialogController::Current();
    const Ref<EditHullController> design = factory ? factory->EditHull() : nullptr;
    const std::string present = design ? design->ShipType() : "";
    mFaction = record.Faction;
    ListHulls();
    // the player may finish a research or find a blueprint while the dialog is open
    doors::RootView::OnBaseChanged.Add<&ShipFactoryHullSelectorDialogController::ListHulls>(this);
    m_Hulls->OnItemSelected.Add<&ShipFactoryHullSelectorDialogController::HandleOnItemSelected>(this);
    m_Hulls->OnItemDoublePress.Add<&ShipFactoryHullSelectorDialogController::HandleOnItemDoublePress>(this);
    if (m_Hulls->GetNumItems() == 0) return Close();
    if (!m_Hulls->Choose(Value("/" + std::string(HULLS) + present))) m_Hulls->Choose(m_Hulls->Data()->GetItem(0));
}

void ShipFactoryHullSelectorDialogController::OnZelDestroy() {
    Context::Root().SetItem(FACTION_NAME, "");
    DialogController::OnZelDestroy();
}

void ShipFactoryHullSelectorDialogController::UpdateSwitchState(const std::string& type) {
    const Ref<Context> row = Context::Root().Get(std::string(HULLS) + type);
    const Context* hull = DefinitionOf(type);
    const PlayerHulls::State state = PlayerHulls::StateOf(type);
    if (!row->GetRawValue("_inherits")) {
        row->SetItem("_inherits", ">/objects." + type);
        // the name without its colour, since the frame already shows the rarity
        row->SetItem("name", hull ? StringUtil::StripHTML(hull->Process("[name]")) : type);
        row->SetItem("categoryName",
            hull ? hull->Process("[/s.hull_category_" + hull->GetValueOrElse("hullCategory", "") + "]")
                    + hull->Process("[/s.ship_factory_mark]")
                 : std::string());
    }
    // A hull that can't be built has a lock on its picture. If the player can research it, its row also has an icon.
    row->SetItem("hullState", state == PlayerHulls::State::RESEARCHABLE ? "available" : "");
    row->SetItem("isLocked", state == PlayerHulls::State::NORMAL ? 0 : 1);
}

void ShipFactoryHullSelectorDialogController::ListHulls() {
    std::vector<std::string> rows;
    for (const PlayerHulls::Hull& hull : PlayerHulls::All()) {
        if (!mFaction.empty() && hull.Faction != mFaction) continue;
        UpdateSwitchState(hull.Type);
        rows.push_back("/" + std::string(HULLS) + hull.Type);
    }
    m_Hulls->ShowItems(rows);
}

void ShipFactoryHullSelectorDialogController::HandleOnItemSelected(const Value& /*item*/, std::string_view path) {
    if (!path.empty()) mChosen = LastKeyOf(path);
}

void ShipFactoryHullSelectorDialogController::HandleOnItemDoublePress(const Value& /*item*/, std::string_view path) {
    if (LastKeyOf(path) == mChosen) OnSelectShipPressed();
}

void ShipFactoryHullSelectorDialogController::OnSelectShipPressed() {
    ShipFactoryDialogController* factory = ShipFactoryDialogController::Current();
    if (mChosen.empty() || PlayerHulls::StateOf(mChosen) != PlayerHulls::State::NORMAL) return;
    // The factory's dialog may have closed, since the player can close the design on another device. It opens again
    // with the selected hull.
    if (!factory) {
        const auto anew = New<EditNewShipInitData>();
        anew->ShipType = mChosen;
        UIManager::Inst().QueueDialog(anew);
        return GoBack();
    }
    const Ref<EditHullController> design = factory->EditHull();
    // the design already has this hull, so nothing changes
    if (design && design->ShipType() == mChosen) return GoBack();
    factory->m_Area->LeaveFor(
        "[/s.hull_choice_select]", Call::Make<&ShipFactoryHullSelectorDialogController::DesignChosen>(this));
}

void ShipFactoryHullSelectorDialogController::DesignChosen() {
    if (ShipFactoryDialogController* factory = ShipFactoryDialogController::Current())
        factory->LoadDialogFromIdOrType(mChosen, false);
    GoBack();
}

void ShipFactoryHullSelectorDialogController::GoBack() {
    Close();
    UIManager::Inst().CloseDialogWithTag("HullFactionSelector");
}

}  // namespace qd
