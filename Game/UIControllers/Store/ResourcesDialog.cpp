#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Store/StoreController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Common/StoreFlow.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static Ref<StoreController> FindResourceStore() { return FindInBase<StoreController>(); }

// Sells packs of resources, and protection from raids for some hours. There is a card for each offer. The server
// sends the offers after the dialog has opened.
class ResourcesDialogController : public StoreFlowDialogController {
    DESCRIBED(ResourcesDialogController, StoreFlowDialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Items);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Loading);
    METHOD(OnStorageClick);
    DESCRIBED_END
public:
    static bool CanOpen(ResourcesStoreInitData& /*record*/) { return BaseAttack::AllowsDialog("buaim"); }

    void InitDialog(ResourcesStoreInitData& /*record*/) {
        FollowStore();
        doors::RootView::OnBaseChanged.Add<&ResourcesDialogController::Refresh>(this);
        m_Loading->Ask(Call::Make<&ResourcesDialogController::OpenStore>(this));
    }

    std::string_view DialogTag() const override { return "Resources"; }

    // Opens the dialog in which the player can build another storage building. If they can't have more of them, opens
    // the upgrade of an existing one.
    void OnStorageClick() {
        const Ref<Context> objects = Context::Root().Get("objects");
        for (const std::string_view type : objects->Keys()) {
            const Context* module = objects->Exists(type);
            if (!module || module->GetValueOrElse("tag", "") != "Module"
                || module->GetValueOrElse("globalStorage", 0) <= 0)
                continue;
            std::string name(type);
            if (!BaseCounts::CanBuild(*module))
                for (const Context* next = module; next; next = next->Exists("upgradesTo"))
                    if (next->GetValueOrElse("cur", 0) > 0 && next->Exists("upgradesTo")) {
                        name = next->GetValueOrElse("upgradesTo.type", "");
                        break;
                    }
            Close();
            return ResearchHelper::LeadToModule(name);
        }
    }
protected:
    void OnZelDestroy() override {
        if (const Ref<StoreController> store = mStore.Hold()) store->CloseStore();
        StoreFlowDialogController::OnZelDestroy();
    }
private:
    void OpenStore() {
        if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->Store();
    }

    bool FollowStore() {
        const Ref<StoreController> store = FindResourceStore();
        if (!store) return false;
        mStore = store.Get();
        store->OnStoreDataLoaded.Add<&ResourcesDialogController::ShowItems>(this);
        store->OnPurchased.Add<&ResourcesDialogController::ResponseOnPurchase>(this);
        store->OnDisposed.Add<&ResourcesDialogController::Close>(this);
        return true;
    }

    std::vector<std::string> Paths() const {
        std::vector<std::string> paths;
        const Context* items = mStore->Node().Exists("obj");
        if (items)
            for (const std::string_view key : items->Keys()) {
                const std::string item(key);
                if (!items->Exists(item)) continue;  // a single value of a server, and no offer
                // A resource with the price 0 is free. Protection from raids with the price 0 isn't for sale.
                const bool isSold = items->GetValueOrElse(item + ".cost", -1) != 0
                    || items->Exists(item + ".resourceType");
                if (isSold) paths.push_back(mStore->Path() + ".obj." + item);
            }
        std::ranges::sort(
            paths, {}, [](const std::string& path) { return Context::Root().GetValueOrElse(path + ".id", 0); });
        return paths;
    }

    void ShowItems() {
        m_Loading->Finish();
        Refresh();
        m_Items->ShowItems(Paths());
    }

    void ResponseOnPurchase() { AudioEngine::PlayBank("uicollect"); }

    void Refresh() {
        // some servers create the store's object only when it is requested
        if (!mStore && FollowStore() && mStore->IsOpen()) return ShowItems();
        if (m_Loading->IsWaiting() || !mStore || mStore->IsDisposed()) return;
        bool isFull = false;
        for (const std::string& path : Paths()) {
            Context& item = Context::Root().At(path);
            const Context* resource = item.Exists("resourceType");  // null for protection from raids
            const int room = resource
                ? resource->GetValueOrElse("instance.max", 0) - resource->GetValueOrElse("instance.cur", 0)
                : INT_MAX;
            item.SetItem("price", -item.GetValueOrElse("cost", 0));
            item.SetItem("isRest", resource ? 0 : 1);
            // The amount of a resource is shown as a number, since on some servers it depends on the player's storage.
            // Protection from raids may have a text instead.
            const bool isCounted = item.GetValueOrElse("amount", 0) > 0 && (resource || !item.Item("type.amountText"));
            item.SetPlainText("shownAmount", item.Process(isCounted ? "[amount:,]" : "[type.amountText]"));
            const bool hasRoom = room >= item.GetValueOrElse("amount", 0);
            item.SetItem("hasRoom", hasRoom ? 1 : 0);
            isFull |= !hasRoom;
        }
        mStore->Node().SetItem("isFull", isFull ? 1 : 0);
    }

    WeakRef<StoreController> mStore;
};
DESCRIBE(ResourcesDialogController)

// Whether the fleet is about to attack another player. This ends the protection from raids, even if the attack was
// ordered before the protection began.
static bool WillAttackPlayer(const ProxyFleet& fleet) {
    const Ref<MetaFleetController> there = fleet.MetaFleet();
    const MetaObjectController* target = there ? there->Target() : nullptr;
    return target && !fleet.FleetInCombat() && fleet.EscortState() == 0 && target->IsWarship() && !target->IsAIFleet()
        && !target->IsOwnedByLocalPlayer();
}

static bool IsProtectionEnding() {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    return fleets && doors::RootView::FeatureState(GameFeatureController::FLAG_ATTACK_PROTECTION_WARNING) != 0
        && std::ranges::any_of(fleets->ProxyFleets(), [](const auto& fleet) { return WillAttackPlayer(*fleet); });
}

class PurchaseStoreButton : public ZelBehaviour {
    DESCRIBED(PurchaseStoreButton, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Item);
    METHOD(OnPurchaseClick);
    DESCRIBED_END
public:
    void OnPurchaseClick() {
        const Context* item = Context::Root().Exists(m_Item->Path());
        const PriceQuote quote = mQuote.Meant();
        if (!item || quote.Item.empty()) return;
        const int coins = static_cast<int>(quote.Costs.at("Coins"));
        const auto question = New<SpendConfirmInitData>(coins,
            Call::Make<&PurchaseStoreButton::OnPurchaseConfirm>(this, Type(), quote), &Object(),
            "store_purchase_" + std::to_string(item->GetValueOrElse("id", 0)));
        question->For(*item, "[shownAmount] [type.name:X]");
        if (item->GetValueOrElse("isRest", 0) > 0) {
            question->AlwaysShow = IsProtectionEnding();
            question->SetText("text", question->AlwaysShow ? "[/s.store_quiet_ends]" : "[/s.store_quiet_question]");
        }
        UIManager::Inst().QueueDialog(question);
    }
protected:
    void OnCreated() override {
        doors::RootView::OnBaseChanged.Add<&PurchaseStoreButton::Refresh>(this);
        m_Item->OnContextChanged.Add<&PurchaseStoreButton::Refresh>(this);
    }
    void OnFirstFrame() override { Refresh(); }
private:
    std::string Type() const { return m_Item->Path().substr(m_Item->Path().rfind('.') + 1); }

    // Updates the price. Also called when the card shows another pack than before.
    void Refresh() {
        const Ref<StoreController> store = FindResourceStore();
        if (!store || m_Item->Path().empty()) return;
        if (std::exchange(mShown, Type()) != Type()) mQuote.OnSelected(store->QuoteOf(mShown));
        else mQuote.OnUpdated(store->QuoteOf(mShown));
    }

    void OnPurchaseConfirm(std::string_view type, PriceQuote quote) {
        const Ref<StoreController> store = FindResourceStore();
        const Context* item = Context::Root().Exists(m_Item->Path());
        if (!store || !store->PurchaseFromStore(type, quote) || !item) return;
        StoreFlowAnalyticsManager::AnalyticsPurchaseData bought{
            .PurchaseCategory = item->GetValueOrElse("resourceType.type", ""),
            .Quantity = item->GetValueOrElse("amount", 0)};
        bought.Type->Set("resourceType", type);
        bought.Cost->Set("coinCost", std::to_string(quote.Costs.at("Coins")));
        StoreFlowAnalyticsManager::Inst().PerformPurchaseWithinDialog(bought);
    }

    ShownQuote mQuote;
    std::string mShown;
};
DESCRIBE(PurchaseStoreButton)

static const RegisteredDialog RESOURCE_DIALOGS[] = {
    {"Resources", 50, 0, "GameAssets/UI/Desktop/Store/ResourcesDialog.template",
        &RegisteredDialogs::Add<ResourcesDialogController, ResourcesStoreInitData>},
};
static const RegisteredDialogs RESOURCES(RESOURCE_DIALOGS);

}  // namespace qd
