#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/ObjectController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Utils/Loot/LootHelper.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// One kind of loot with its picture and amount. A tap opens a dialog about the item.
class ContextMenuLootItem : public ZelBehaviour {
    DESCRIBED(ContextMenuLootItem, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Amount);
    METHOD(OnItemPressed);
    DESCRIBED_END
public:
    void ShowAmountOf(std::string_view entry) { m_Amount->SetPath("/" + std::string(entry)); }

    void OnItemPressed() {
        const auto* place = Object().Get<ContextPathComponent>();
        if (const Context* item = place ? Context::Root().Exists(place->Path()) : nullptr) ItemActions::ShowInfo(*item);
    }
};
DESCRIBE(ContextMenuLootItem)

// Shows up to four things that a fleet may drop. Hidden if there are none.
class ContextMenuLootPanel : public ContextMenuPanel {
    DESCRIBED(ContextMenuLootPanel, ContextMenuPanel)
    FIELD(std::vector<WeakRef<ContextPathComponent>>, m_Items);
    FIELD(int, m_LootSize) = 50;
    FIELD(int, m_BlueprintSize) = 60;  // for loot tables, which stand for several possible items
    DESCRIBED_END
public:
    int GetHeight() const override { return 75; }

    bool OnAddPanel(ExpandableContextPanel&) override {
        if (const Ref<BaseController> base = doors::RootView::Base())
            base->OnLootTableOverrideComplete.Add<&ContextMenuLootPanel::DisplayLootItems>(this);
        return DisplayLootItems() > 0;
    }
private:
    size_t DisplayLootItems() {
        for (const WeakRef<ContextPathComponent>& item : m_Items) item->Object().SetActive(false);
        mShown = 0;
        const Ref<ObjectController> target = mController ? mController->CurrentContextTarget() : nullptr;
        if (!target) return 0;
        const CurrentLootVersions versions{doors::RootView::FeatureState(GameFeatureController::FLAG_LOOT),
            doors::RootView::FeatureState(GameFeatureController::FLAG_BLUEPRINT_VERSION)};
        const auto table = [&](const char* key) {
            const std::string name = target->Node().GetValueOrElse(key, "");
            return name.empty() ? name : "lootTables." + name;
        };
        const std::string general = table("fleetTemplate.generalLoot"), specific = table("fleetTemplate.loot");
        const Context* generalTable = general.empty() ? nullptr : Context::Root().Exists(general);
        const auto canShow = [&](const Context& type) {
            return type.GetValueOrElse("tag", "") != "LootTable"
                || LootHelper::TableHasValidItem(type.GetValueOrElse("type", ""), versions);
        };
        if (const auto* list = generalTable ? dynamic_cast<const ContextList*>(generalTable->Exists("items"))
                                            : nullptr) {
            for (int i = 0; i < list->ListCount(); ++i) {
                const Context* entry = list->ValueAt(i).GetContext();
                const Context* type = entry && LootHelper::CanDisplayLootItem(*entry, versions) ? entry->Exists("type")
                                                                                                : nullptr;
                if (type && canShow(*type) && LootHelper::CanDisplayLootTable(entry))
                    Show(general + ".items." + std::to_string(i) + ".type", type->GetValueOrElse("tag", ""));
            }
        } else if (generalTable) {
            for (const std::string_view key : generalTable->Keys()) {
                const std::string path = std::string(key) + ".type";
                const Context* type = generalTable->Exists(path);
                if (type && canShow(*type) && LootHelper::CanDisplayLootTable(type))
                    Show(general + "." + path, type->GetValueOrElse("tag", ""));
            }
        }
        if (!specific.empty() && LootHelper::TableHasValidItem(specific.substr(specific.find('.') + 1), versions)
            && LootHelper::CanDisplayLootTable(Context::Root().Exists(specific)))
            Show(specific, "LootTable");
        return mShown;
    }

    void Show(const std::string& path, std::string_view tag) {
        if (mShown >= m_Items.size()) return;
        ContextPathComponent& item = *m_Items[mShown++];
        const int size = tag == "LootTable" ? m_BlueprintSize : m_LootSize;
        if (auto* widget = item.Object().Get<Widget>()) widget->SetSize(size, size);
        item.SetPath("/" + path);
        if (auto* shown = item.Object().Get<ContextMenuLootItem>())
            shown->ShowAmountOf(path.substr(0, path.rfind(".type")));
        item.Object().SetActive(true);
    }

    size_t mShown = 0;
};
DESCRIBE(ContextMenuLootPanel)

}  // namespace qd
