#include "Game/UIControllers/Common/Outfitting/DoubleiController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Game/Utils/Stats/StatRules.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

DESCRIBE(DoubleiController)
DESCRIBE(PickerRowButtons)

using Filter = TBarHelper::CATEGORY_FILTERS;
static constexpr std::string_view PARTS = "dialog.outfit.parts.", TABS = "dialog.outfit.tabs.",
                                  IS_KNOWN = "dialog.outfit.isKnown";  // 0 until the server has sent the design

static std::string_view IconOf(Filter tab) {
    using enum TBarHelper::CATEGORY_FILTERS;

    struct Row {
        std::string_view Icon;
        std::vector<Filter> Tabs;
    };

    static const std::vector<Row> ROWS{{"ui_icons_stat_dps", {Weapons, Base_Weapon, Ship_Weapon, PvPWeapons}},
        {"ui_icons_stat_health", {Armor, Ship_Armor, Base_Armor, PvPArmor, HeavyArmor}},
        {"ui_icons_stat_shield", {Shields, Ship_Shield, Base_Shield, PvPShields}},
        {"ui_icons_stat_special", {Special, Ship_Special, Base_Special, PvPSpecial}},
        {"ui_icons_stat_hangar", {Hanger, PvPHangar}}, {"ui_icons_stat_nightfall_upgrade", {Upgrade}},
        {"ui_icons_stat_resistance", {Resistance, PvPResistance}}, {"ui_icons_stat_ops", {Mega}},
        {"ui_icons_stat_armor_ablative", {LifeStealArmor, PvPLifeStealArmor}},
        {"ui_icons_stat_phase_screen", {PhaseScreen, PvPPhaseScreen}}, {"ui_icons_stat_spawner", {Spawner, PvpSpawner}},
        {"ui_icons_stat_skin", {Skin, ModuleSkin}}, {"ui_icons_stat_consumable_weapon", {ConsumableWeapon}},
        {"ui_icons_stat_experimental_salvage", {ExperimentalSalvage}}, {"ui_icons_stat_ward_shield", {Ward}},
        {"ui_icons_stat_deflector_shield", {Deflector}}, {"ui_icons_stat_modifier", {Modification}},
        {"ui_icons_stat_base_officer", {Base_Officer}}};
    const auto row = std::ranges::find_if(
        ROWS, [&](const Row& one) { return std::ranges::find(one.Tabs, tab) != one.Tabs.end(); });
    return row == ROWS.end() ? "ui_icons_stat_special" : row->Icon;
}

static std::string Colored(std::string_view text, const char* colorName) {
    const Color* color = Theme::Current().FindColor(colorName);
    return color ? "<font color = '" + ToText(*color) + "'>" + std::string(text) + "</font>" : std::string(text);
}

static std::string TypeAt(std::string_view path) { return std::string(path.substr(path.rfind('.') + 1)); }

// ---- The design whose parts are listed ----

void DoubleiController::OnCreated() {
    DynamixZelTableSelectedItemAction::OnCreated();
    Context::Root().SetItem(IS_KNOWN, 0);
}

void DoubleiController::OnFirstFrame() {
    m_Tabs->OnTabSelectedEvent.Add<&DoubleiController::ResponseOnTab>(this);
    doors::RootView::OnBaseChanged.Add<&DoubleiController::ResponseOnBase>(this);
    OutfitArea* area = Area();
    if (!area) return;
    area->OnDesignChanged.Add<&DoubleiController::ResponseOnDesign>(this);
    area->OnMissing.Add<&DoubleiController::OnMissing>(this);
    area->m_Slots->OnItemSlotClicked.Add<&DoubleiController::ResponseOnSlot>(this);
    area->m_Slots->OnPaperdollSlotsLoadedComplete.Add<&DoubleiController::ResponseOnSlotsChanged>(this);
    area->m_Slots->OnLayoutViewChanged.Add<&DoubleiController::ResponseOnSide>(this);
    if (area->Design()) ResponseOnDesign();
    else ResponseOnSlotsChanged();
}

void DoubleiController::ResponseOnDesign() {
    BaseObjectController* design = Area()->Design();
    FollowWeight(design);
    if (design) return Show(PartCatalogue::ListFor(*design));
    mKinds.clear();  // the parts of the previous hull can't be fitted now
    Context::Root().SetItem(IS_KNOWN, 0);
    ShowTabs();
}

void DoubleiController::FollowWeight(BaseObjectController* design) {
    const Ref<BaseObjectController> last = mWeighed.Hold();
    if (auto* ship = dynamic_cast<BaseShipController*>(last.Get()))
        ship->OnOverweight.Remove<&DoubleiController::OnShipOverweight>(this);
    if (auto* module = dynamic_cast<EditModuleController*>(last.Get()))
        module->OnOverweight.Remove<&DoubleiController::OnModuleOverweight>(this);
    mWeighed = design;
    if (auto* ship = dynamic_cast<BaseShipController*>(design))
        ship->OnOverweight.Add<&DoubleiController::OnShipOverweight>(this);
    if (auto* module = dynamic_cast<EditModuleController*>(design))
        module->OnOverweight.Add<&DoubleiController::OnModuleOverweight>(this);
}

void DoubleiController::OnZelDestroy() {
    FollowWeight(nullptr);
    DynamixZelTableSelectedItemAction::OnZelDestroy();
}

void DoubleiController::OnShipOverweight() { AudioEngine::PlayBank("uishipheavy"); }

void DoubleiController::OnModuleOverweight() { AudioEngine::PlayBank("uimoduleheavy"); }

const FittedSlot* DoubleiController::ChosenSlot() const {
    const OutfitArea* area = Area();
    if (!area) return nullptr;
    const auto& slots = area->m_Slots->Slots();
    const auto slot = std::ranges::find(slots, area->m_Slots->SelectedSlot(), &FittedSlot::Id);
    return slot == slots.end() ? nullptr : &*slot;
}

// ---- Tabs ----

void DoubleiController::Show(std::vector<GenericCategory> categories) {
    mKinds.clear();
    Take(std::move(categories));
    Context::Root().SetItem(IS_KNOWN, 1);
    mShownTabs = TabsOfSlots();
    ShowTabs();
}

void DoubleiController::Take(std::vector<GenericCategory> categories) {
    const std::vector<Kind> last = std::exchange(mKinds, {});
    for (GenericCategory& category : categories) {
        const std::string first = ShownPartOf(category);
        // Parts of the same kind share a row, which shows the best of them. If the player has chosen a part that is no
        // longer the best, the others get rows, too, so that the chosen part stays visible.
        const bool isOpen = std::ranges::any_of(last, [&](const Kind& kind) {
            return kind.Data.Category == category.Category
                && (kind.IsOpen || (kind.First != first && kind.First == ChosenItem()));
        });
        mKinds.push_back({std::move(category), first, isOpen});
    }
}

// Parts of the same kind have one row in the list, until the player opens the kind. The row shows the best part that
// the player can have, or the first one if they can have none.
std::string DoubleiController::ShownPartOf(const GenericCategory& category) const {
    const OutfitArea* area = Area();
    const BaseObjectController* design = area ? area->Design() : nullptr;
    const auto best = std::find_if(category.Items.rbegin(), category.Items.rend(),
        [&](const std::string& type) { return !design || PartCatalogue::CanEquip(*design, type); });
    return best == category.Items.rend() ? category.Items.front() : *best;
}

// Adds parts that the player has made, bought or found since the list was opened.
void DoubleiController::ResponseOnBase() {
    const OutfitArea* area = Area();
    const BaseObjectController* design = area ? area->Design() : nullptr;
    if (!UIManager::Inst().GetDialogPackageWithTag("StatsPopup")) mMissing.clear();
    if (design && !mMissing.empty() && PartCatalogue::CanEquip(*design, mMissing)) {
        const bool isRead = UIManager::Inst().DialogPackageWithTagExistsAndVisible("StatsPopup");
        const std::string found = std::exchange(mMissing, {});
        UIManager::Inst().CloseDialogWithInitData<ItemPopupInitData>();
        // The popup opens again with the button to fit the part, unless the player has gone on to something else.
        if (isRead) ShowDetails(found);
    }
    std::vector<std::string> items;
    for (const Kind& kind : mKinds) items.insert(items.end(), kind.Data.Items.begin(), kind.Data.Items.end());
    const size_t known = items.size();
    if (design && !design->IsDisposed())
        for (const GenericCategory& category : PartCatalogue::ListFor(*design))
            std::ranges::copy_if(category.Items, std::back_inserter(items),
                [&](const std::string& type) { return std::ranges::find(items, type) == items.end(); });
    const bool isSame = std::ranges::all_of(
        mKinds, [&](const Kind& kind) { return kind.First == ShownPartOf(kind.Data); });
    if (items.size() == known && isSame) return Refresh();
    Take(PartCatalogue::Sort(std::move(items)));
    List(DynamicZelTableComponent::Keep::POSITION);
}

std::vector<Filter> DoubleiController::TabsOfSlots() const {
    std::vector<Filter> tabs;
    if (const OutfitArea* area = Area())
        for (const FittedSlot& slot : area->m_Slots->Slots())
            if (const Filter tab = TBarHelper::TabGroupFromSlotType(slot.Type);
                tab != TBarHelper::None && std::ranges::find(tabs, tab) == tabs.end())
                tabs.push_back(tab);
    std::ranges::sort(tabs);  // ships of the same hull may list their slots in different orders
    return tabs;
}

void DoubleiController::ResponseOnSlotsChanged() {
    if (std::vector<Filter> tabs = TabsOfSlots(); std::exchange(mShownTabs, tabs) != tabs) return ShowTabs();
    // If the player has chosen a slot outside this list, the list opens the slot's tab.
    if (const FittedSlot* slot = ChosenSlot()) SelectTab(TBarHelper::TabGroupFromSlotType(slot->Type));
    Refresh();
}

// If the player can have one of the tab's parts, the tab's picture shows it.
std::string DoubleiController::PictureOf(Filter tab) const {
    const OutfitArea* area = Area();
    const Context* shown = nullptr;
    for (const Kind& kind : mKinds) {
        if (kind.Data.TabGroup != tab) continue;
        const bool isFree = !area || area->CanPickUp(kind.First);
        if (!shown || isFree) shown = DefinitionOf(kind.First);
        if (isFree) break;
    }
    return shown ? shown->GetValueOrElse("iconSprite", "") : "";
}

// The player has turned the hull to its other side. Selects the first slot there, and lists what fits into it.
void DoubleiController::ResponseOnSide() {
    HullSlotGroup& slots = *Area()->m_Slots;
    const int first = SlotRules::FindFirst(slots.Slots(), slots.IsInternalActive());
    if (first < 0) return;
    const FittedSlot slot = slots.Slots()[static_cast<size_t>(first)];
    slots.SelectSlot(slot.Id);
    SelectTab(TBarHelper::TabGroupFromSlotType(slot.Type));
    Refresh();
}

void DoubleiController::ShowTabs() {
    OutfitArea* area = Area();
    std::vector<std::string> paths;
    for (const Filter tab : mShownTabs) {
        const std::string name(EnumName(tab));
        std::string title = "[/s.";
        AppendLower(title, name);
        Context::Root().SetItem(std::string(TABS) + name + ".name", Context::Root().Process(title + "]"));
        const std::string picture = PictureOf(tab);
        Context::Root().SetItem(
            std::string(TABS) + name + ".picture", picture.empty() ? "ui_common_emptysprite" : picture);
        Context::Root().SetItem(
            std::string(TABS) + name + ".icon", picture.empty() ? std::string(IconOf(tab)) : "ui_common_emptysprite");
        paths.push_back("/" + std::string(TABS) + name);
    }
    if (area && !ChosenSlot())
        if (const int first = SlotRules::FindFirst(area->m_Slots->Slots(), area->m_Slots->IsInternalActive());
            first >= 0)
            area->m_Slots->SelectSlot(std::string(area->m_Slots->Slots()[static_cast<size_t>(first)].Id));
    if (const FittedSlot* slot = ChosenSlot())
        m_Tabs->SetStartTab(EnumName(TBarHelper::TabGroupFromSlotType(slot->Type)));
    m_Tabs->ReloadTabs(paths);
    if (paths.empty()) List(DynamicZelTableComponent::Keep::NOTHING);
}

void DoubleiController::SelectTab(Filter tab) {
    const Tab* open = m_Tabs->GetSelectedTab();
    if (m_Tabs->GetTabByString(EnumName(tab)) && (!open || open->mTabId != EnumName(tab)))
        m_Tabs->SelectTabByString(EnumName(tab));
}

void DoubleiController::ResponseOnTab() {
    const Tab* open = m_Tabs->GetSelectedTab();
    if (!open || !EnumValue(open->mTabId, mTab)) return;
    const auto isOfTab = [&](const FittedSlot& slot) { return TBarHelper::TabGroupFromSlotType(slot.Type) == mTab; };
    const FittedSlot* slot = ChosenSlot();
    if (OutfitArea* area = Area(); area && (!slot || !isOfTab(*slot))) {
        const auto& slots = area->m_Slots->Slots();
        auto next = std::ranges::find_if(
            slots, [&](const FittedSlot& one) { return isOfTab(one) && one.Item.empty(); });
        if (next == slots.end()) next = std::ranges::find_if(slots, isOfTab);
        if (next != slots.end()) area->m_Slots->SelectSlot(std::string(next->Id));
        slot = ChosenSlot();
    }
    List(DynamicZelTableComponent::Keep::NOTHING);
    if (!(slot && !slot->Item.empty() && SelectItem(std::string(slot->Item))) && !mListed.empty())
        Choose(std::string(mListed.front()));
}

void DoubleiController::ResponseOnSlot(HullSlot& clicked) {
    const FittedSlot slot = clicked.Slot();
    Area()->m_Slots->SelectSlot(slot.Id);
    const Filter tab = TBarHelper::TabGroupFromSlotType(slot.Type);
    SelectTab(tab);
    if (!slot.Item.empty()) SelectItem(slot.Item);
    Refresh();
    if (tab == TBarHelper::Resistance && mListed.empty()) doors::Popups::Add({.Tag = "srrp"});
}

// ---- The list ----

void DoubleiController::List(DynamicZelTableComponent::Keep keep) {
    mListed.clear();
    for (const Kind& kind : mKinds) {
        if (kind.Data.TabGroup != mTab) continue;
        mListed.push_back(kind.First);
        if (kind.IsOpen)
            std::ranges::copy_if(kind.Data.Items, std::back_inserter(mListed),
                [&](const std::string& type) { return type != kind.First; });
    }
    Refresh();
    // `Clear` would remove the tapped row, which must stay so that it receives the second tap of a double tap.
    m_Items->SetData(New<ArrayZelTableDataView>());
    for (const std::string& type : mListed) m_Items->AddItem("/" + std::string(PARTS) + type);
    m_Items->OnDataUpdated(keep);
}

bool DoubleiController::SelectItem(std::string_view itemType) {
    const std::string type(itemType);
    const auto kind = std::ranges::find_if(
        mKinds, [&](const Kind& one) { return std::ranges::find(one.Data.Items, type) != one.Data.Items.end(); });
    if (kind == mKinds.end()) return false;
    const bool hasToOpen = !kind->IsOpen && kind->First != type;
    kind->IsOpen |= hasToOpen;
    const Filter tab = kind->Data.TabGroup;
    if (tab != mTab) SelectTab(tab);
    else if (hasToOpen) List(DynamicZelTableComponent::Keep::POSITION);
    if (tab == mTab) Choose(type);
    return true;
}

std::string DoubleiController::ChosenItem() const { return TypeAt(CurrentSelectedData().Text()); }

void DoubleiController::Choose(const std::string& itemType) {
    const auto place = std::ranges::find(mListed, itemType);
    if (place == mListed.end()) return;
    const Value data("/" + std::string(PARTS) + itemType);
    if (!m_Items->GetVisualWithData(data)) m_Items->JumpToItem(static_cast<int>(place - mListed.begin()));
    const DynamicZelTableItem* row = m_Items->GetVisualWithData(data);
    const bool wasChoosing = std::exchange(mIsChoosing, true);
    m_Items->OnItemClicked(data, row ? row->Path() : std::string(PARTS) + itemType);
    mIsChoosing = wasChoosing;
}

void DoubleiController::OnItemSelected(const Value& item, std::string_view path) {
    SetCurrentSelectedData(item);
    if (m_Follow) {
        m_Follow->SetCurrentSelectedData(item);
        m_Follow->OnItemSelected(item, path);
    }
    if (item.IsNone() || mIsChoosing) return;
    if (Area() && Area()->HasTapFitted()) return Refresh();
    const std::string type = ChosenItem();
    // The player has tapped a part. Shows or hides the other levels of this part. If the part doesn't fit the chosen
    // slot, chooses one that it fits.
    const auto kind = std::ranges::find(mKinds, type, &Kind::First);
    const Context* part = DefinitionOf(type);
    const FittedSlot* slot = ChosenSlot();
    if (part && slot && !SlotRules::Takes(*slot, *part)) {
        HullSlotGroup& slots = *Area()->m_Slots;
        if (const int next = SlotRules::FindFor(slots.Slots(), *part); next >= 0)
            slots.SelectSlot(std::string(slots.Slots()[static_cast<size_t>(next)].Id));
    }
    if (kind == mKinds.end() || kind->Data.Items.size() < 2) {
        // a popup says how the player can get this part
        if (Area() && Area()->Design() && !Area()->CanPickUp(type)) ShowDetails(type);
        return Refresh();
    }
    Fold(type);
}

void DoubleiController::Fold(std::string_view first) {
    const auto kind = std::ranges::find(mKinds, first, &Kind::First);
    if (kind == mKinds.end()) return;
    kind->IsOpen = !kind->IsOpen;
    List(DynamicZelTableComponent::Keep::POSITION);
}

// ---- The details of a part ----

std::string PickerRowButtons::ItemType() const {
    const auto* row = Object().Get<DynamicZelTableItem>();
    return row ? TypeAt(row->Data().Text()) : "";
}

void PickerRowButtons::OnDetailsClick() {
    if (auto* picker = Object().GetInAncestors<DoubleiController>()) picker->ShowDetails(ItemType());
}

void PickerRowButtons::OnFoldClick() {
    if (auto* picker = Object().GetInAncestors<DoubleiController>()) picker->Fold(ItemType());
}

void PickerRowButtons::OnResearchClick() {
    if (auto* picker = Object().GetInAncestors<DoubleiController>()) picker->Research(ItemType());
}

void DoubleiController::ShowDetails(const std::string& itemType) {
    const Context* item = DefinitionOf(itemType);
    if (!item) return;
    const OutfitArea* area = Area();
    const BaseObjectController* design = area ? area->Design() : nullptr;
    const FittedSlot* slot = ChosenSlot();
    const bool canFit = design && PartCatalogue::CanEquip(*design, itemType),
               hasBlueprint = BlueprintHelper::IsBlueprintOrCreatedByBlueprint(*item);
    mMissing = canFit ? "" : itemType;
    // the player can buy the blueprint's pieces, so the popup shows the blueprint in place of the part
    const std::string blueprint = "objects.BLU_" + itemType;
    const auto record = New<ItemPopupInitData>(
        "/" + (!canFit && hasBlueprint && Context::Root().Exists(blueprint) ? blueprint : "objects." + itemType),
        slot && !slot->Item.empty() && slot->Item != itemType && SlotRules::Takes(*slot, *item)
            ? "/objects." + slot->Item
            : "");
    if (slot && slot->Item == itemType)
        record->Actions.push_back({"[/s.outfit_take_out]", Call::Make<&DoubleiController::TakeOut>(this, slot->Id)});
    else if (canFit)
        record->Actions.push_back(
            {"[/s.outfit_fit]", Call::Make<&DoubleiController::Fit>(this, itemType), "button.first"});
    else if (PartCatalogue::ResearchStateOf(*item) != PartCatalogue::ResearchState::NotResearchable && !hasBlueprint)
        record->Actions.push_back({"[/s.dialog_modulecontextmenus_ModuleContextMenuBuildResearchAccel_research_value]",
            Call::Make<&DoubleiController::Research>(this, itemType), "button.first"});
    UIManager::Inst().QueueDialog(record);
}

void DoubleiController::Fit(std::string_view itemType) {
    if (OutfitArea* area = Area()) area->Equip(itemType);
}

void DoubleiController::TakeOut(std::string_view slotId) {
    if (OutfitArea* area = Area()) area->Remove(slotId);
}

void DoubleiController::Research(std::string_view itemType) {
    if (const Context* item = DefinitionOf(itemType); item && BlueprintHelper::IsBlueprintOrCreatedByBlueprint(*item))
        return ShowDetails(std::string(itemType));
    const std::string research = "RES_" + std::string(itemType);
    const Ref<ModuleController> lab = ResearchHelper::GetResearchLabForItem(research);
    const OutfitArea* area = Area();
    const auto* design = dynamic_cast<const EditModuleController*>(area ? area->Design() : nullptr);
    if (lab && design && design->Node().GetValueOrElse("_inherits.Id", "") == lab->Id()) {
        doors::Popups::Add({.Tag = "START_INLAB_RESEARCH",
            .Title = "[/s.common_engine_button_startresearch]",
            .Message = "[/s.engine_manage_research_module_research_alert]",
            .Buttons = {{"[/s.outfit_to_research]", "ok", ButtonType::Red}, popups::CANCEL},
            .Callback = PopupCall::Make<&DoubleiController::OnLeaveAnswer>(this, research)});
        return;
    }
    if (lab) return OpenDialog<ResearchDialogInitData>(lab->Id(), research);
    doors::Popups::Add({.Tag = "NoLab", .Title = "[/s.outfit_no_lab_title]", .Message = "[/s.outfit_no_lab]"});
}

void DoubleiController::OnLeaveAnswer(std::string_view button, std::string_view research) {
    const Ref<ModuleController> lab = ResearchHelper::GetResearchLabForItem(research);
    if (button != "ok" || !lab) return;
    const auto record = New<ResearchDialogInitData>(lab->Id(), research);
    record->ClosesOthers = true;
    UIManager::Inst().QueueDialog(record);
}

// ---- The values of the rows ----

void DoubleiController::OnFrame() {
    if (TimeManager::TimeFifthSecondPassed && mHasTimes) Refresh();
}

void DoubleiController::Refresh() {
    mHasTimes = false;
    for (const std::string& type : std::vector(mListed)) {
        const auto kind = std::ranges::find_if(
            mKinds, [&](const Kind& one) { return std::ranges::find(one.Data.Items, type) != one.Data.Items.end(); });
        if (kind != mKinds.end()) Write(type, *kind);
    }
}

// What a row shows beside a part that the player doesn't have.
struct PartAvailability {
    std::string Remark;
    std::string_view State;  // the state of the research for the part: "available", "running" or empty
    bool CanResearch;
};

static PartAvailability FindPartAvailability(const Context& item, const std::string& itemType) {
    using enum PartCatalogue::ResearchState;
    const PartCatalogue::ResearchState research = PartCatalogue::ResearchStateOf(item);
    const bool isOpen = research == CanResearch, isRunning = research == Researching,
               canResearch = research != NotResearchable,
               hasBlueprint = BlueprintHelper::IsBlueprintOrCreatedByBlueprint(item);
    const auto remark = [&]() -> std::string {
        if (item.GetValueOrElse("numEquipped", 0) > 0) return "[/s.outfit_in_use]";
        if (hasBlueprint && canResearch) return "[/s.purchase]";
        if (const Context* blueprint = hasBlueprint ? Context::Root().Exists("objects.BLU_" + itemType) : nullptr)
            return ToText(BlueprintHelper::GetNumPieces(*blueprint)) + blueprint->Process(" / [pieces]");
        if (isRunning)
            return "[/buildqueues.research_" + item.GetValueOrElse("techType", "") + ".building.research.rem:c]";
        if (isOpen) return "[/s.dialog_modulecontextmenus_ModuleContextMenuBuildResearchAccel_research_value]";
        return canResearch ? "[/s.mobile_research_busy]" : "";
    };
    const std::string_view state = isRunning ? "running" : "";
    return {item.Process(remark()), isOpen ? "available" : state, canResearch};
}

void DoubleiController::Write(const std::string& itemType, const Kind& kind) {
    const Context* item = DefinitionOf(itemType);
    if (!item) return;
    const OutfitArea* area = Area();
    const BaseObjectController* design = area ? area->Design() : nullptr;
    const FittedSlot* slot = ChosenSlot();
    const bool isFitted = slot && slot->Item == itemType,
               isFree = isFitted || !design || PartCatalogue::CanEquip(*design, itemType),
               isElsewhere = isFree && slot && !SlotRules::Takes(*slot, *item);
    const std::vector<StatRow> stats = StatRules::RowsOf("/objects." + itemType, StatRules::StatType::keyStats);
    const std::string stat = stats.empty() ? "" : stats.front().Stat;

    const PartAvailability way = isFree ? PartAvailability() : FindPartAvailability(*item, itemType);
    mHasTimes |= way.State == "running";
    std::string remark = way.Remark;
    if (isFitted) remark = item->Process("[/s.outfit_fitted]");
    else if (isElsewhere) {
        const std::string kinds = item->GetValueOrElse("equipSlotRestriction", "");
        if (const Context* slotKind = DefinitionOf(Split(kinds, ',').front())) remark = slotKind->Process("[name]");
    } else if (const Context* other = isFree && slot ? DefinitionOf(slot->Item) : nullptr)
        if (const auto change = StatRules::Compare(*item, *other, stat))
            remark = Colored(change->Text, change->ColorName());

    // The row shows the part's main value and its mass, or only one of them if there is also a remark. Paint has
    // neither, so its row shows the rarity.
    const std::string value = StatRules::NameAndValue(stat).second, mass = "[mass:,] t";
    const bool hasValue = !value.empty() && StatRules::PropertyOf(*item, stat) != "mass",
               hasMass = item->GetValueOrElse("mass", 0) != 0, hasWords = way.CanResearch || isElsewhere;
    std::string icon = hasMass ? "ui_icons_stat_mass" : "ui_icons_stat_skin",
                figures = hasMass ? mass : "[rarityType.name]";
    if (hasValue) {
        icon = StatRules::IconOf(stat, *item);
        figures = hasMass && !hasWords ? value + "   " + mass : value;
    }

    const Ref<Context> part = Context::Root().Get(std::string(PARTS) + itemType);
    part->SetItem("_inherits", ">/objects." + itemType);
    // without the name's colour, since the row's frame already shows the rarity
    part->SetItem("name", StringUtil::StripHTML(item->Process("[name]")));
    part->SetItem("statIcon", icon);
    part->SetItem("statText", item->Process(figures));
    part->SetItem("remark", remark);
    part->SetItem("partState", std::string(way.State));
    part->SetItem("isLocked", isFree ? 0 : 1);
    part->SetItem("canResearch", way.CanResearch ? 1 : 0);
    const int held = item->GetValueOrElse("consumableContext.displayCount", 0) + item->GetValueOrElse("numFree", 0);
    part->SetItem("held", held > 0 ? "×" + ToText(held) : std::string());
    const bool hasMore = itemType == kind.First && kind.Data.Items.size() > 1;
    part->SetItem("hasMore", hasMore ? 1 : 0);
    const char* fold = kind.IsOpen ? "icon.up" : "icon.down";
    part->SetItem("moreIcon", hasMore ? fold : "ui_common_emptysprite");
}

}  // namespace qd
