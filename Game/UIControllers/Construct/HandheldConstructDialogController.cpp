#include "Game/UIControllers/Construct/HandheldConstructDialogController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/TimeTokens.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Game/Utils/Prices/Price.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include <fmt/format.h>

namespace qd {

DESCRIBE(HandheldConstructDialogController)
DESCRIBE(HandheldConstructItemCard)

// The building that the present mission requires. The list scrolls to its card and highlights its button.
static std::string MissionBuildingType() { return Context::Root().GetValueOrElse("hud.missionTarget", ""); }

static bool CanBuild(const Context* type) { return type && BaseCounts::CanBuild(*type); }

static std::string BuildingNow() { return Context::Root().GetValueOrElse("buildqueues.build.type", "none"); }

bool HandheldConstructDialogController::CanOpen(ConstructInitData&) { return CheckAndTell(BaseWork::BUILD); }

void HandheldConstructDialogController::InitDialog(ConstructInitData& record) {
    if (!record.ModuleType.empty()) AudioEngine::PlayBank("uibuttonbuild");
    GoTo(record);
}

bool HandheldConstructDialogController::GoTo(ConstructInitData& record) {
    if (!record.ModuleType.empty()) Choose("/objects." + record.ModuleType);
    return true;
}

// ---- Choosing the buildings for the list ----

std::vector<std::string> HandheldConstructDialogController::ModuleList() {
    std::vector<std::string> tags, types;
    const std::string building = BuildingNow();
    for (const std::string& type : GameState::CurrentLists().ModuleList) {
        const Context* module = DefinitionOf(type);
        if (!module || type == building || !BaseCounts::IsOffered(*module)) continue;
        types.push_back(type);
        const std::string tag = module->GetValueOrElse("tag", "");
        if (std::ranges::find(tags, tag) == tags.end()) tags.push_back(tag);
    }
    // Sorts the buildings by kind. The gold mine comes first.
    std::ranges::stable_sort(types, {}, [&](const std::string& type) {
        const std::string tag = DefinitionOf(type)->GetValueOrElse("tag", "");
        return tag == BaseNames::TAG_GOLDMINE ? -1 : std::ranges::find(tags, tag) - tags.begin();
    });
    if (DefinitionOf(building)) types.insert(types.begin(), building);
    for (std::string& type : types) type.insert(0, "/objects.");
    return types;
}

// ---- The dialog ----

void HandheldConstructDialogController::OnCreated() {
    ScrollingCardDialogController::OnCreated();
    if (doors::RootView::BaseInCombat()) return CloseAll();
    if (BuildingNow() == "none") ScriptTriggerController::Start("CM1");
    doors::RootView::OnBaseCombatStateChanged.Add<&HandheldConstructDialogController::ResponseOnCombat>(this);
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return;
    base->HandleOnConstructionStateChange.Add<&HandheldConstructDialogController::ResponseOnConstruction>(this);
    base->OnNewBaseObject.Add<&HandheldConstructDialogController::ResponseOnNewObject>(this);
    doors::RootView::OnBaseChanged.Add<&HandheldConstructDialogController::ResponseOnBase>(this);
}

// Called when the base has changed. The server may offer more buildings now, for example after an upgrade of the
// bridge.
void HandheldConstructDialogController::ResponseOnBase() {
    mHasChanged |= std::ranges::any_of(
        ModuleList(), [this](const std::string& path) { return std::ranges::find(mModules, path) == mModules.end(); });
}

void HandheldConstructDialogController::ResponseOnNewObject(BaseObjectController& object) {
    if (dynamic_cast<GoldMineController*>(&object)) Close();
}

void HandheldConstructDialogController::OnFrame() {
    if (!std::exchange(mHasChanged, false)) return;
    const std::vector<std::string> modules = ModuleList();
    // When a construction begins or ends, only the order of the buildings changes. The cards stay where they are then.
    if (std::ranges::is_permutation(modules, mModules)) return;
    mModules = modules;
    DestroyCardList();
    const auto canBuild = [](const std::string& path) { return CanBuild(Context::Root().Exists(path)); };
    const auto isListed = [this](
                              const std::string& path) { return std::ranges::find(mModules, path) != mModules.end(); };
    std::string chosen = mChosen;
    if (const std::string wanted = "/objects." + MissionBuildingType();
        chosen.empty() && isListed(wanted) && (MissionBuildingType() == BuildingNow() || canBuild(wanted)))
        chosen = wanted;
    // If the dialog wasn't opened for a certain building, selects the one that the player selected last time.
    const std::string last = ClientSettingsManager::Inst().GetSettingOrElse(SettingsPath("LastCat"), "");
    const bool isBack = chosen.empty() && isListed(last) && canBuild(last);
    if (isBack) chosen = last;
    if (!isListed(chosen)) {
        const auto first = std::ranges::find_if(mModules, canBuild);
        chosen = mModules.empty() ? std::string() : mModules[0];
        if (first != mModules.end()) chosen = *first;
    }
    mChosen = chosen;
    const int index = static_cast<int>(std::ranges::find(mModules, mChosen) - mModules.begin());
    mCardTable->SetLongItem(index, static_cast<float>(m_Growth));
    // The saved scroll position is wrong while a building is under construction, since that building's card comes first
    // then.
    InitialiseCardsFromStrings(mModules, isBack && BuildingNow() == "none" ? -1 : index);
}

void HandheldConstructDialogController::OnZelDestroy() {
    if (!mChosen.empty()) ClientSettingsManager::Inst().SetSetting(SettingsPath("LastCat"), mChosen);
    ScrollingCardDialogController::OnZelDestroy();
}

std::string HandheldConstructDialogController::GetCardType(const Value& item) const {
    return item.Text() == mChosen ? "chosen" : ScrollingCardDialogController::GetCardType(item);
}

void HandheldConstructDialogController::Choose(std::string_view path) {
    if (path == mChosen) return;
    mChosen = path;
    const auto found = std::ranges::find(mModules, path);
    if (found == mModules.end()) return;  // `OnFrame` will add the card
    const int index = static_cast<int>(found - mModules.begin());
    mCardTable->SlideToLongItem(index, static_cast<float>(m_Growth));
}

// ---- One card ----

std::string HandheldConstructItemCard::Type() const {
    const std::string path = Path();
    return path.substr(path.rfind('.') + 1);
}

const Context* HandheldConstructItemCard::Definition() const { return DefinitionOf(Type()); }

static void SendBuild(Order::Way way, std::string_view type) {
    using namespace BaseOrders;
    ConstructModuleOnBaseLoad(type, way == Order::Way::BUYS_MISSING ? Missing::IS_BOUGHT : Missing::IS_REFUSED,
        way == Order::Way::AT_ONCE ? BuildSpeed::INSTANT : BuildSpeed::USUAL);
}

void HandheldConstructItemCard::Init() { Refresh(); }

void HandheldConstructItemCard::OnCreated() {
    ScrollingCardController::OnCreated();
    doors::RootView::OnBaseChanged.Add<&HandheldConstructItemCard::Refresh>(this);
}

void HandheldConstructItemCard::Refresh() {
    if (Id() < 0) return;
    const Context* module = Definition();
    const std::string building = BuildingNow();
    const bool isBuilding = building == Type(), isBusy = building != "none", canBuild = CanBuild(module);
    m_ConstructItem->SetActive(!isBuilding && canBuild);
    m_ConstructProcess->SetActive(isBuilding || (isBusy && canBuild && m_Buttons));
    if (m_Buttons) m_Buttons->SetActive(canBuild && !isBusy);
    if (m_Order)
        m_Order->SetOrder({.Item = "/objects." + Type(),
            .Reason = "buildmodule",
            .Send = Order::Sender::Make<&SendBuild>(nullptr, Type())});
    using enum BaseCounts::Seller;
    const BaseCounts::Seller seller = module && !isBuilding ? BaseCounts::SellerOf(*module) : BASE;
    if (m_ByRank) m_ByRank->SetActive(seller == RANKS);
    if (m_ForCoins) m_ForCoins->SetActive(seller == COIN_STORE);
    const std::string bridge = m_Bridge && module && !isBuilding && !canBuild && seller == BASE
        ? DependencyUtils::GetBridgeFor(*module)
        : "";
    if (m_Bridge) m_Bridge->Object().SetActive(!bridge.empty());
    if (!bridge.empty()) m_Bridge->SetPath(bridge);
    m_Missing->Object().SetActive(
        !isBuilding && !canBuild && bridge.empty() && !(m_ByRank && (seller == RANKS || seller == COIN_STORE)));
    const int upgraded = module ? BaseCounts::CountUpgraded(*module) : 0;
    const int count = module ? module->GetValueOrElse("cur", 0) + upgraded : 0;
    if (module) m_Count->SetText(fmt::format("{} / {}", count, module->GetValueOrElse("max", 0) + upgraded));
    if (!module || isBuilding || canBuild) return;
    if (seller != BASE) {
        const char* why = seller == RANKS ? "[/s.hud_build_by_rank]" : "[/s.hud_build_for_coins]";
        return m_Missing->SetText(module->Process(seller == NOBODY ? "[/s.hud_build_not_now]" : why));
    }
    const std::string need = DependencyUtils::GetNeedOfBuilding(*module);
    int most = 0;
    // If the server doesn't allow any of these buildings yet, `count` and `most` are 0, and `isFull` must be false.
    const bool isFull = count > 0 && module->TryGetValue("max", most) && count >= most + upgraded;
    const char* otherwise = isFull ? "[/s.hud_build_all]" : "[/s.hud_build_not_now]";
    m_Missing->SetText(module->Process(need.empty() ? otherwise : "[/s.hud_build_needs]") + need);
}

void HandheldConstructItemCard::OnConfirmConstruct(std::string_view type) {
    if (type == Type() && m_Order) m_Order->OnBeginClick();  // the card may show another building by now
}

void HandheldConstructItemCard::OnConfirmMines(std::string_view type) {
    if (type == Type() && m_Order) m_Order->OnMinesClick();
}

void HandheldConstructItemCard::SpawnConstructPopup() {
    const auto record = New<ItemPopupInitData>("/objects." + Type());
    if (m_Buttons && m_Buttons->IsActive() && m_Order && m_Order->OffersMines())
        record->Actions = {
            {"[/s.empty_mines]", Call::Make<&HandheldConstructItemCard::OnConfirmMines>(this, Type()), "button.first"}};
    else if (m_Buttons && m_Buttons->IsActive())
        record->Actions = {{Price("/objects." + Type()).HasResources ? "[/s.hud_build]" : "[/s.get_resources]",
            Call::Make<&HandheldConstructItemCard::OnConfirmConstruct>(this, Type()), "button.first"}};
    UIManager::Inst().QueueDialog(record);
}

void HandheldConstructItemCard::OnInstantCurrentBuildClick() {
    FinishWorkIn(BaseNames::BUILD_QUEUE_BUILD, &Object(), "build_accelerateblocker");
}

void HandheldConstructItemCard::OnRanksClick() { OpenDialog<VIPIncentivesInitData>(); }

void HandheldConstructItemCard::OnCoinStoreClick() { OpenDialog<CoinStoreInitData>(); }

static const RegisteredDialog CONSTRUCT_DIALOGS[] = {
    {"Store", 50, 10, "UIAssets/Platforms/HandheldDevice/ConstructModule/Handheld-ConstructModuleDialog.template",
        &RegisteredDialogs::Add<HandheldConstructDialogController, ConstructInitData>},
};
static const RegisteredDialogs CONSTRUCT(CONSTRUCT_DIALOGS);

static const MenuAction<ModuleController> CONSTRUCT_MENU[] = {
    {ContextButton::Construct, [](ModuleController&) { OpenDialog<ConstructInitData>(); },
        [](const ModuleController&) { return WhyNot(BaseWork::BUILD); }},
};
static const MenuActions<ModuleController> CONSTRUCT_ACTIONS(CONSTRUCT_MENU);

}  // namespace qd
