#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/FleetStrength.h"
#include "Game/UIControllers/Events/TargetList.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Loot/LootHelper.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

static constexpr std::string_view SECTOR = "dialog.targets.sector", OWNER = "dialog.targets.owner";

std::vector<std::string> TargetList::Of(const Context& owner) {
    std::vector<std::string> paths;
    const auto add = [&](const std::string& type) {
        const std::string path = "/objects." + type;
        if (!type.empty() && std::ranges::count(paths, path) == 0) paths.push_back(path);
    };
    add(owner.GetValueOrElse("base_siege", ""));
    if (const Context* targets = owner.Exists("targets"))
        for (const std::string_view key : targets->Keys()) add(targets->GetValueOrElse(std::string(key) + ".type", ""));
    return paths;
}

// Writes the event and its sector to the data tree, where the rows of the list read them. The number of the sector is
// in the event, or in its "baseEncounter".
void TargetList::SetOwner(const Context& owner) {
    int sector = 0;
    if (!FromText(owner.GetValueOrElse("targetSector", ""), sector)) sector = owner.GetValueOrElse("targetSector", 0);
    if (sector < 1) sector = owner.GetValueOrElse("baseEncounter.targetSector", 0);
    Context::Root().SetItem(SECTOR, sector);
    Context::Root().SetPlainText(OWNER, owner.GetValueOrElse("Id", ""));
}

void TargetList::Show(DynamicZelTableComponent& table, const Context& owner) {
    SetOwner(owner);
    table.ShowItems(Of(owner));
}

// A row for a kind of fleet that is a target of an event or activity. It shows the fleet's loot, and a button that
// leads to such a fleet.
class EventTargetItem : public DynamicZelTableContextOnlyItem {
    DESCRIBED(EventTargetItem, DynamicZelTableContextOnlyItem)
    FIELD(std::vector<WeakRef<ContextPathComponent>>, m_Loot);
    // says how many kinds of loot aren't shown for lack of room; a tap shows all
    REQUIRED_FIELD(WeakRef<Label>, m_More);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Picture);
    METHOD(OnLocateClick);
    METHOD(ShowLootDialog);
    DESCRIBED_END
public:
    void OnLocateClick() {
        const Context* fleet = Context::Root().Exists(Path());
        if (!fleet) return;
        const auto target = FleetQuery::OfActivity(fleet->GetValueOrElse("type", ""), fleet->GetValueOrElse("rank", 0));
        const int sector = Context::Root().GetValueOrElse(SECTOR, 0);
        if (const auto activities = FindInBase<ZezuRoduController>())
            activities->SetLastTarget(*fleet, sector, Context::Root().GetValueOrElse(OWNER, ""));
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        doors::Maps::LocateFleet(target, sector);
    }

    void ShowLootDialog() {
        const std::vector<std::string> tables = LootTables();
        if (tables.empty()) return;
        const auto loot = New<PossibleLootInitData>(tables);
        PutInFront(*loot);
        UIManager::Inst().QueueDialog(loot);
    }
protected:
    void OnCreate() override {
        DynamicZelTableContextOnlyItem::OnCreate();
        ShowLoot();
        const Context* fleet = Context::Root().Exists(Path());
        const std::string key = fleet ? fleet->GetValueOrElse("resistanceKey", "") : "";
        m_Picture->SetName(fleet ? PictureOfFleet(*fleet) : "");
        const Ref<BaseController> base = doors::RootView::Base();
        if (base) base->OnLootTableOverrideComplete.Add<&EventTargetItem::ShowLoot>(this);
        if (base && !key.empty())
            base->Requests().RequestDamageResistance(key, Call::Make<&DescribeResistance>(nullptr, Path()));
    }
private:
    static void DescribeResistance(std::string path) {
        if (const Ref<Context> fleet = Context::Root().Exists(path))
            fleet->SetItem("resistanceString", GameContextUtils::GetResistanceString(*fleet, true));
    }

    std::vector<std::string> LootTables() const {
        std::vector<std::string> tables;
        if (const Context* fleet = Context::Root().Exists(Path()))
            for (const char* key : {"generalLoot", "loot"})
                if (std::string table = fleet->GetValueOrElse(key, ""); !table.empty())
                    tables.push_back(std::move(table));
        return tables;
    }

    void ShowLoot() const {
        const CurrentLootVersions versions{doors::RootView::FeatureState(GameFeatureController::FLAG_LOOT),
            doors::RootView::FeatureState(GameFeatureController::FLAG_BLUEPRINT_VERSION)};
        const std::vector<std::string> items = LootHelper::GetLootItems(LootTables(), versions, true, false);
        const bool hasMore = items.size() > m_Loot.size();
        const size_t shown = hasMore ? m_Loot.size() - 1 : items.size();
        for (size_t i = 0; i < m_Loot.size(); ++i) {
            m_Loot[i]->Object().SetActive(i < shown);
            if (i < shown) m_Loot[i]->SetPath("/" + items[i] + ".type");
        }
        m_More->Object().Parent()->SetActive(hasMore);
        m_More->SetText("+" + ToText(items.size() - shown));
    }
};
DESCRIBE(EventTargetItem)

}  // namespace qd
