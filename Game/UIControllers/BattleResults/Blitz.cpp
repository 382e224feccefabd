#include "Game/UIControllers/BattleResults/Blitz.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/BlitzController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/BattleResults/BattleRewards.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/PreviewShip.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Common/Toasts/RewardToast.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Loot/LootHelper.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Opens after a victory. Here the player can buy instant victories over the same enemy, and sees the loot of each. The
// code calls this offer a "blitz".
class BlitzDialogController : public DialogController {
    DESCRIBED(BlitzDialogController, DialogController)
public:
    FIELD(std::vector<WeakRef<MultiStateButton>>, m_PurchaseButtons);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_EarnedTable);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ResultTable);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ShipTable);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_LootTable);
    REQUIRED_FIELD(WeakRef<PreviewShip>, m_Enemy);
    FIELD(TemplateRef, m_ItemTemplate);
    FIELD(TemplateRef, m_ShipTemplate);
    METHOD(BuySingle);
    METHOD(BuyMultiple);
    METHOD(OnCloseButton);
    DESCRIBED_END
    void InitDialog(InstantVictoryInitData& record);
    bool IsShown() const { return !mBlitzId.empty(); }

    void BuySingle() { Ask(false); }

    void BuyMultiple() { Ask(true); }

    void OnCloseButton() { End(); }

    void BackButtonClose() override { End(); }

    void Close() override;
protected:
    void OnFrame() override;
private:
    // seconds
    static constexpr float MINIMUM_BLITZ_DELAY_DURATION = 10;
    static constexpr std::string_view STATE = "dialog.blitz.state", WORDS = "dialog.blitz.words",
                                      BOUGHT = "dialog.blitz.bought";
    void ResponseOnLootChosen(const Value&, std::string_view path);
    std::vector<std::string> LootTables() const;
    void ShowLoot();
    void ShowEnemy() const;
    void ShowPoints();
    std::vector<std::string> PointsOnOffer() const;
    void ShowShips(Context& node) const;
    void ShowItems(SceneObject& place, Context& node, std::string_view list) const;
    int PriceOf(bool isMultiple) const;
    void Ask(bool isMultiple);
    void Buy(bool isMultiple);
    void OnBuyEnded();
    void OnGetBuyResult();
    void OnTimeOver();
    void OnServerCompleted();
    void ShowUnreadResult() const;
    static void ShowResult(std::string_view blitzId, int attacks);
    static int Bought() { return Context::Root().GetValueOrElse(BOUGHT, 1); }
    void End();

    void SetState(std::string_view state) { Context::Root().SetItem(STATE, state); }

    void EnableButtons(bool areEnabled) {
        for (const auto& button : m_PurchaseButtons) button->SetButtonEnabled(areEnabled);
    }

    WeakRef<BlitzController> mBlitz;
    std::string mBlitzId;
    bool mHasEnded = false;  // the player has ended the offer, or its time is over
    float mDelay = 0;
    // when the player has had enough time to read the last result, as `TimeManager::GetTimeSeconds`
    double mReadAt = 0;
    const Ref<PendingOrder> mBuying = New<PendingOrder>();
};
DESCRIBE(BlitzDialogController)

static std::vector<Ref<BlitzController>> RunningBlitzes() {
    auto all = AllInBase<BlitzController>();
    std::erase_if(all, [](const auto& blitz) { return blitz->IsDisposed() || blitz->RemainingTime() <= 0; });
    return all;
}

// Another fleet may have won a battle, too, so this looks for the offer of this battle. An offer without a battle's id
// fits any battle.
bool AnnounceBlitzOf(std::string_view battleId) {
    const auto follows = [&](const Ref<BlitzController>& blitz) {
        return blitz->BattleId().empty() || blitz->BattleId() == battleId;
    };
    const auto all = RunningBlitzes();
    const auto found = std::ranges::find_if(all, follows);
    if (found != all.end()) (*found)->Announce(BlitzController::AnnounceAfter::BATTLE);
    return found != all.end();
}

// Shows the offer with the least time left, except the one that has just ended.
static void AnnounceNextBlitz(std::string_view endedId) {
    auto all = RunningBlitzes();
    std::erase_if(all, [&](const Ref<BlitzController>& blitz) { return blitz->Id() == endedId; });
    const auto next = std::ranges::min_element(all, {}, [](const auto& blitz) { return blitz->RemainingTime(); });
    if (next != all.end()) (*next)->Announce(BlitzController::AnnounceAfter::EARLIER_ATTACK);
}

void BlitzDialogController::InitDialog(InstantVictoryInitData& record) {
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<BlitzController> blitz = base ? base->FindObj<BlitzController>(record.BlitzId) : nullptr;
    if (!blitz || blitz->IsDisposed()) return DialogController::Close();
    mBlitz = blitz.Get();
    mBlitzId = blitz->Id();
    doors::Popups::IsBlitzOpen.Set<&BlitzDialogController::IsShown>(this);
    blitz->OnTimerCompleted.Add<&BlitzDialogController::OnTimeOver>(this);
    blitz->OnServerCompleted.Add<&BlitzDialogController::OnServerCompleted>(this);
    blitz->OnGetBuyResult.Add<&BlitzDialogController::OnGetBuyResult>(this);
    Context& node = blitz->Node();
    SetState("");
    Context::Root().SetItem("dialog.blitz.title",
        Context::Root().Process(record.IsSubsequent ? "[/s.blitz_dialog_header]" : "[/s.battle_victory]"));
    // The enemy's last words may arrive later, but the label reads this value from the start.
    if (Context::Root().GetValueOrElse(WORDS, "").empty()) Context::Root().SetItem(WORDS, "");
    Object().Get<ContextPathComponent>()->SetPath(blitz->Path());
    ShowShips(node);
    ShowEnemy();
    ShowItems(*m_EarnedTable, node, "dropped");
    if (BattleRewards* rewards = BattleRewards::Current())
        rewards->OnPointsChanged.Add<&BlitzDialogController::ShowPoints>(this);
    ShowPoints();
    m_LootTable->OnItemSelected.Add<&BlitzDialogController::ResponseOnLootChosen>(this);
    base->OnLootTableOverrideComplete.Add<&BlitzDialogController::ShowLoot>(this);
    base->Requests().RequestOwnLoot(LootTables());
    ShowLoot();
    const float delay = static_cast<float>(
                            doors::RootView::FeatureState(GameFeatureController::FLAG_BLITZ_PURCHASE_BUTTON_DELAY))
        / 1000;
    if (!record.IsSubsequent)
        mDelay = std::min(delay, std::max(blitz->RemainingTime() - MINIMUM_BLITZ_DELAY_DURATION, 0.f));
    EnableButtons(mDelay <= 0);
}

void BlitzDialogController::OnFrame() {
    if (mDelay <= 0 || (mDelay -= TimeManager::GetDt()) > 0) return;
    EnableButtons(!mBuying->IsWaiting() && mBlitz && mBlitz->RemainingTime() > 0);
}

void BlitzDialogController::ShowShips(Context& node) const {
    RowRecycler rows(*m_ShipTable, m_ShipTemplate.Get());
    for (const int i : ContextUtils::NumberedKeys(node.Exists("ships"), node.GetValueOrElse("ships.count", 0)))
        if (Context* ship = node.Exists(fmt::format("ships.{}", i))) {
            // Some servers don't say which of the player's ships it is. Then it is shown without its skin.
            const std::string own = "instances.base." + ship->GetValueOrElse("id", "") + ".picture";
            ship->SetItem(
                "picture", Context::Root().GetNonEmptyStringOrElse(own, ship->GetValueOrElse("type.iconSprite", "")));
            rows.Next().Get<ContextPathComponent>()->SetPath(fmt::format("/{}.ships.{}", mBlitz->FullContextStr(), i));
        }
}

// Points of an event have a name, but no picture.
static void ShowAsPoints(Context& item, const std::string& currency) {
    item.SetItem("name", Context::Root().Process("[" + currency + ".pointsName]"));
    item.SetItem("rootPath", "item/medal");
}

// Shows the rewards in a list. For the kind "loot", the name of a reward is the type of an item. For "intel", it is the
// event for which the points count.
void BlitzDialogController::ShowItems(SceneObject& place, Context& node, std::string_view list) const {
    static constexpr Logger log = Log::GetLoggerForClass<BlitzDialogController>();
    RowRecycler rows(place, m_ItemTemplate.Get());
    const Context* items = node.Exists(fmt::format("{}.item", list));
    if (!items) items = node.Exists(list);
    for (const int i : ContextUtils::NumberedKeys(items, node.GetValueOrElse(fmt::format("{}.count", list), 0))) {
        const Context* item = items->Exists(ToText(i));
        const std::string kind = item ? item->GetValueOrElse("kind", "") : "",
                          name = item ? item->GetValueOrElse("name", "") : "";
        const std::string path = kind == "loot" ? "objects." + name : "instances.base." + name + ".currencyData";
        if (kind != "loot" && kind != "intel") {
            log.Error("Invalid drop type: ", kind);
            continue;
        }
        if (!Context::Root().Exists(path)) continue;
        const std::string row = fmt::format("dialog.blitz.{}.{}", list, i);
        if (kind == "loot") Context::Root().SetItem(row + "._inherits", ">/" + path);
        else ShowAsPoints(*Context::Root().Get(row), path);
        Context::Root().SetItem(row + ".amount", item->GetValueOrElse("quantity", 1));
        rows.Next().Get<ContextPathComponent>()->SetPath("/" + row);
    }
}

// After other battles a toast shows the points, but here this dialog replaces the toast.
void BlitzDialogController::ShowPoints() {
    const BattleRewards* rewards = BattleRewards::Current();
    if (mBlitz && rewards)
        Context::Root().SetPlainText("dialog.blitz.points", rewards->LinesOfPoints(mBlitz->BattleId()));
}

std::vector<std::string> BlitzDialogController::LootTables() const {
    std::vector<std::string> tables;
    const Context* items = mBlitz ? mBlitz->Node().Exists("loot.item") : nullptr;
    if (!items) return tables;
    for (const int i : ContextUtils::NumberedKeys(items, mBlitz->Node().GetValueOrElse("loot.count", 0)))
        tables.push_back(items->GetValueOrElse(fmt::format("{}.name", i), ""));
    return tables;
}

// Each fleet has a loot table of its own, by which this finds the definition of the beaten fleet.
static const Context* FindFleetByLootTable(std::string_view loot) {
    const Context* all = loot.empty() ? nullptr : Context::Root().Exists("objects");
    if (!all) return nullptr;
    for (const std::string_view type : all->Keys())
        if (const Context* fleet = all->Exists(type); fleet && fleet->GetValueOrElse("generalLoot", "") == loot)
            return fleet;
    return nullptr;
}

void BlitzDialogController::ShowEnemy() const {
    const std::vector<std::string> loot = LootTables();
    const Context* enemy = loot.empty() ? nullptr : FindFleetByLootTable(loot.front());
    if (!enemy) return;
    Context::Root().SetItem("dialog.blitz.enemy", enemy->Process("[name]"));
    const Context* largest = nullptr;
    // a number of ships, their hull and its parts: "2*HULL,SLOT:PART"
    for (const char* key : {"ship0", "ship1", "ship2", "ship3"}) {
        const std::string ship = enemy->GetValueOrElse(key, "");
        const size_t from = ship.find('*') + 1;
        const Context* hull = DefinitionOf(ship.substr(from, ship.find(',') - from));
        const auto massOf = [](const Context& type) { return type.GetValueOrElse("mass", 0.f); };
        if (!ship.empty() && hull && (!largest || massOf(*hull) > massOf(*largest))) largest = hull;
    }
    if (largest) m_Enemy->Load(largest->GetValueOrElse("template", ""));
}

// The events for which a further victory brings points, as rows for the list.
std::vector<std::string> BlitzDialogController::PointsOnOffer() const {
    const Context& node = mBlitz->Node();
    std::vector<std::string> paths;
    for (const int i : ContextUtils::NumberedKeys(node.Exists("intel.item"), node.GetValueOrElse("intel.count", 0))) {
        const std::string currency = fmt::format(
            "instances.base.{}.currencyData", node.GetValueOrElse(fmt::format("intel.item.{}.name", i), ""));
        if (!Context::Root().Exists(currency)) continue;
        const std::string row = fmt::format("dialog.blitz.intel.{}", i);
        Context::Root().SetItem(row + ".isPoints", 1);
        ShowAsPoints(*Context::Root().Get(row + ".type"), currency);
        paths.push_back("/" + row);
    }
    return paths;
}

// Lists what the enemy may still drop, without blueprints that the player has completed.
void BlitzDialogController::ShowLoot() {
    const CurrentLootVersions versions{doors::RootView::FeatureState(GameFeatureController::FLAG_LOOT),
        doors::RootView::FeatureState(GameFeatureController::FLAG_BLUEPRINT_VERSION)};
    std::vector<std::string> paths = LootHelper::GetLootItems(LootTables(), versions, true, true);
    std::erase_if(paths, [](const std::string& path) { return LootHelper::IsComplete(Context::Root().At(path)); });
    for (std::string& path : paths) path = "/" + path;
    std::ranges::move(PointsOnOffer(), std::back_inserter(paths));
    m_LootTable->ShowItems(paths);
}

void BlitzDialogController::ResponseOnLootChosen(const Value&, std::string_view path) {
    const Context* entry = Context::Root().Exists(path);
    const Context* item = entry && entry->GetValueOrElse("isPoints", 0) == 0 ? entry->Exists("type") : nullptr;
    if (item) ItemActions::ShowInfo(*item);
}

// ---- Buying instant victories ----

int BlitzDialogController::PriceOf(bool isMultiple) const {
    return mBlitz->Node().GetValueOrElse(isMultiple ? "multiple.price" : "price", 0);
}

void BlitzDialogController::Ask(bool isMultiple) {
    if (!mBlitz || mBlitz->IsDisposed() || mBuying->IsWaiting()) return;
    const auto buy = Call::Make<&BlitzDialogController::Buy>(this, isMultiple);
    const auto question = New<SpendConfirmInitData>(PriceOf(isMultiple), buy, &Object(), "blitz");
    question->Work = mBlitz.Hold();
    question->For(mBlitz->Node(), isMultiple ? "[/s.blitz_buy_multiple]" : "[/s.blitz_buy_single]")
        .SetText("text", "[/s.blitz_question]")
        .At(mBlitz->FullContextStr() + (isMultiple ? ".multiple.price" : ".price"));
    UIManager::Inst().QueueDialog(question);
}

void BlitzDialogController::Buy(bool isMultiple) {
    if (!mBlitz || mBuying->IsWaiting() || !mBlitz->OnBuy(isMultiple)) return;
    Context::Root().SetItem(BOUGHT, isMultiple ? mBlitz->Node().GetValueOrElse("multiple.count", 1) : 1);
    (void)mBuying->Begin(mBlitzId, Call::Make<&BlitzDialogController::OnBuyEnded>(this));
    mBuying->SetLossNotice(mBlitz->Node().Process(isMultiple ? "[/s.blitz_buy_multiple]" : "[/s.blitz_buy_single]"));
    SetState("waiting");
    EnableButtons(false);
}

void BlitzDialogController::OnBuyEnded() {
    SetState("");
    EnableButtons(mBlitz && mBlitz->RemainingTime() > 0);
}

void BlitzDialogController::OnGetBuyResult() {
    constexpr double TIME_TO_READ = 3;
    // For this many seconds after a purchase, the buttons are hidden. The next victory costs more, and the player must
    // see the new price before they press again.
    constexpr float HIDE_BUTTONS_TIME = 0.6f;
    if (!mBlitz) return;
    const int hits = mBlitz->Node().GetValueOrElse("hits", 0);
    // The player has bought this victory on another device, so the number of victories comes from the server.
    if (!mBuying->IsWaiting()) Context::Root().SetItem(BOUGHT, std::max(hits, 1));
    mReadAt = TimeManager::GetTimeSeconds() + TIME_TO_READ;
    mBuying->End();
    mDelay = std::max(mDelay, HIDE_BUTTONS_TIME);
    EnableButtons(false);
    ShowItems(*m_EarnedTable, mBlitz->Node(), "dropped");
    ShowItems(*m_ResultTable, mBlitz->Node(), "blitzed");
    ShowLoot();
    SetState(hits > 0 ? "result" : "nothing");
}

// ---- The end of the offer ----

// Does nothing while the player waits for the result of a victory that they have bought.
void BlitzDialogController::OnTimeOver() {
    if (mBuying->IsWaiting()) return;
    ShowUnreadResult();
    End();
}

void BlitzDialogController::OnServerCompleted() {
    ShowUnreadResult();
    Close();
}

// If the dialog closes before the player could read the last result, a popup shows it.
void BlitzDialogController::ShowUnreadResult() const {
    if (mBlitz && TimeManager::GetTimeSeconds() < mReadAt) ShowResult(mBlitzId, Bought());
}

void BlitzDialogController::ShowResult(std::string_view blitzId, int attacks) {
    const Ref<BlitzController> blitz = FindInBase<BlitzController>(blitzId);
    if (!blitz) return;
    const Context& node = blitz->Node();
    std::vector<std::pair<std::string, int64_t>> won;
    const Context* items = node.Exists("blitzed.item");
    for (const int i : ContextUtils::NumberedKeys(items, node.GetValueOrElse("blitzed.count", 0)))
        if (const Context* item = items->Exists(ToText(i)); item && item->GetValueOrElse("kind", "") == "loot")
            won.emplace_back(item->GetValueOrElse("name", ""), item->GetValueOrElse("quantity", 1));
    if (won.empty()) return;
    // The popup reads the number of victories from the data tree. The old number is written again afterwards.
    const int shown = Bought();
    Context::Root().SetItem(BOUGHT, attacks);
    ShowRewards(Context::Root().Process(attacks == 1 ? "[/s.blitz_result]" : "[/s.blitz_results]"), won);
    Context::Root().SetItem(BOUGHT, shown);
}

void BlitzDialogController::End() {
    const Ref<BlitzController> blitz = mBlitz.Hold();
    mHasEnded = true;
    Close();
    if (blitz) blitz->OnClose();
}

void BlitzDialogController::Close() {
    // `Close` may be called twice. The second time the id is empty.
    const std::string id = std::exchange(mBlitzId, "");
    if (const Ref<BlitzController> blitz = mBlitz.Hold(); blitz && !id.empty() && mBuying->IsWaiting())
        blitz->TellLateResult(Call::Make<&BlitzDialogController::ShowResult>(nullptr, id, Bought()));
    DialogController::Close();
    if (id.empty()) return;
    Context::Root().ClearData("dialog.blitz");
    // If the player hasn't ended this offer, the dialog opens for it again. A raid may have closed the dialog, for
    // example.
    AnnounceNextBlitz(mHasEnded ? id : "");
}

static const RegisteredDialog BLITZ_DIALOGS[] = {
    {"Blitz", 50, 10, "UIAssets/BattleResults/Blitz.template",
        &RegisteredDialogs::Add<BlitzDialogController, InstantVictoryInitData>},
};
static const RegisteredDialogs BLITZ(BLITZ_DIALOGS);

}  // namespace qd
