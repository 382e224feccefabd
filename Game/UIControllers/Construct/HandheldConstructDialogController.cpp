#include "Game/UIControllers/Construct/HandheldConstructDialogController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/BaseOrders.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(HandheldConstructDialogController)
DESCRIBE(HandheldConstructItemCard)

// What the present mission asks for: it is seen first, and its button is the bright one.
static std::string Wanted() { return Context::Root().GetValueOrElse("hud.missionTarget", ""); }
static bool HasRoom(const Context& module) { return module.GetValueOrElse("cb", 0) == 1 && module.GetValueOrElse("cur", 0) < module.GetValueOrElse("max", std::numeric_limits<int>::max()); }
static std::string BuildingNow() { return Context::Root().GetValueOrElse("buildqueues.build.type", "none"); }

void HandheldConstructDialogController::Open() {
    UIManager::Inst().QueueDialog("Store", "UIAssets/Templates/Platforms/HandheldDevice/ConstructModule/Handheld-ConstructModuleDialog.template", DialogLoadCall::EmptyCall(), 50, 10);
}

// ---- Which buildings ----

// Some there is only one of, so those that stand already aren't shown.
static bool IsOffered(const Context& module) {
    using namespace BaseNames;
    const std::string tag = module.GetValueOrElse("tag", "");
    if (!BaseCounts::CanBeBuilt(module)) return false;
    if (tag == TAG_WORKSHOP) return module.GetValueOrElse("cur", 0) < 1;
    const bool isAlone = tag == TAG_GOLDMINE || tag == TAG_RESEARCH || tag == TAG_SHIPFACTORY || tag == TAG_REPAIRYARD || tag == TAG_OUTPOST;
    return !isAlone || HasRoom(module);
}
std::vector<std::string> HandheldConstructDialogController::ModuleList() {
    std::vector<std::string> tags, types;
    const GameState* state = GameState::Current();
    if (!state) return {};
    const auto definition = [](const std::string& type) { return Context::Root().Exists("objects." + type); };
    const std::string building = BuildingNow();
    for (const std::string& type : state->Lists().ModuleList) {
        const Context* module = definition(type);
        if (!module || type == building || !IsOffered(*module)) continue;
        types.push_back(type);
        const std::string tag = module->GetValueOrElse("tag", "");
        if (std::ranges::find(tags, tag) == tags.end()) tags.push_back(tag);
    }
    // Those of a kind stand together; the one for coins comes first.
    std::ranges::stable_sort(types, {}, [&](const std::string& type) {
        const std::string tag = definition(type)->GetValueOrElse("tag", "");
        return tag == BaseNames::TAG_GOLDMINE ? -1 : std::ranges::find(tags, tag) - tags.begin();
    });
    if (definition(building)) types.insert(types.begin(), building);
    for (std::string& type : types) type.insert(0, "/objects.");
    return types;
}

// ---- The dialog ----

void HandheldConstructDialogController::OnCreated() {
    ScrollingCardDialogController::OnCreated();
    if (doors::RootView::BaseInCombat()) return CloseAll();
    NOT_BUILT("ScriptTriggerController.Trigger", "CM1");
    doors::RootView::OnBaseCombatStateChanged.Add<&HandheldConstructDialogController::ResponseOnCombat>(this);
    if (const Ref<BaseController> base = doors::RootView::Base()) base->HandleOnConstructionStateChange.Add<&HandheldConstructDialogController::ResponseOnConstruction>(this);
}
void HandheldConstructDialogController::OnFrame() {
    if (!std::exchange(mHasChanged, false)) return;
    DestroyCardList();
    const std::vector<std::string> modules = ModuleList();
    const auto wanted = std::ranges::find(modules, "/objects." + Wanted());
    InitialiseCardsFromStrings(modules, wanted == modules.end() ? -1 : static_cast<int>(wanted - modules.begin()));
}

// ---- A card ----

std::string HandheldConstructItemCard::Type() const {
    const std::string path = Path();
    return path.substr(path.rfind('.') + 1);
}
const Context* HandheldConstructItemCard::Definition() const { return Context::Root().Exists("objects." + Type()); }
void HandheldConstructItemCard::Init() {
    m_Build->SetFrame(Wanted() == Type() ? "button.first" : "button.second");
    Refresh();
}
void HandheldConstructItemCard::OnFrame() {
    if (TimeManager::TimeFifthSecondPassed && Id() >= 0) Refresh();
}
void HandheldConstructItemCard::Refresh() {
    const bool isBuilding = BuildingNow() == Type();
    m_ConstructItem->SetActive(!isBuilding);
    m_ConstructProcess->SetActive(isBuilding);
    const Context* module = Definition();
    m_Build->SetButtonEnabled(module && HasRoom(*module));
}
void HandheldConstructItemCard::OnConstructModuleClick() {
    m_Build->SetButtonEnabled(false);
    BaseOrders::ConstructModuleOnBaseLoad(Type(), BaseOrders::Missing::IS_REFUSED, BaseOrders::Pace::USUAL);
    if (DialogController* dialog = Dialog()) dialog->CloseAll();
}

}  // namespace qd
