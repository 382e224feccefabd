#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"

namespace qd {

static int FlagState(GameFeatureController::Flag flag) {
    return flag == GameFeatureController::FLAG_INVALID ? 0 : doors::RootView::FeatureState(flag);
}

BaseCounts::BaseCounts(Ref<GameState> gameState) : mGameState(std::move(gameState)) {}

BaseCounts::~BaseCounts() = default;

void BaseCounts::Update() {
    if (std::exchange(mRefreshModuleCount, false)) CalculateUnbuiltModuleCount();
    if (std::exchange(mRefreshShipCount, false)) CalculateShipCount();
}

void BaseCounts::CalculateShipCount() const {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return;
    const auto isOne = [](const Ref<BaseShipController>& ship) {
        return ship->IsAvailableShip() || ship->IsConstructing();
    };
    Context::Root().SetItem(
        "hud.numShips", static_cast<int>(std::ranges::count_if(base->FindAllObjectsOf<BaseShipController>(), isOne)));
}

bool BaseCounts::HasRoomForShip() {
    const int most = doors::RootView::FeatureState(GameFeatureController::FLAG_MAX_HULLS);
    return most < 1 || Context::Root().GetValueOrElse("hud.numShips", 0) < most;
}

void BaseCounts::CalculateUnbuiltModuleCount() const {
    int level = 0;
    if (!mGameState || !Context::Root().TryGetValue("instances.base.Outpost.type.level", level)) return;
    int64_t total = 0;
    for (const std::string& type : mGameState->Lists().ModuleList) {
        if (const Context* module = Context::Root().Exists("objects." + type)) total += FreeFor(*module);
    }
    Context::Root().SetItem(
        "hud.availabletobuild", static_cast<int>(std::min<int64_t>(total, std::numeric_limits<int>::max())));
}

bool BaseCounts::CanBeBuilt(const Context& module) {
    using Features = GameFeatureController;
    const std::string tag = module.GetValueOrElse("tag", "");
    if (!BaseNames::IsIn(BaseNames::MODULE_TAGS_ALL, tag) || module.GetValueOrElse("level", 0) != 1
        || module.GetValueOrElse("race", "") == "federation"
        || module.GetValueOrElse("moduleVersion", 0) > FlagState(Features::FLAG_MODULE_VERSION))
        return false;
    const std::string needed = module.GetValueOrElse("requiresGameFlag", "");
    if (needed.empty() || FlagState(Features::GetFeatureFlag(needed))) return true;
    // The gold mine may be shown before players can buy it.
    return tag == BaseNames::TAG_GOLDMINE && !FlagState(Features::FLAG_HIDE_COMMERCE_MODULE)
        && FlagState(Features::FLAG_COMMERCE_MODULE_UNPURCHASABLE_STATE);
}

bool BaseCounts::HasRoom(const Context& module) {
    return module.GetValueOrElse("cb", 0) == 1
        && module.GetValueOrElse("cur", 0) < module.GetValueOrElse("max", std::numeric_limits<int>::max());
}

BaseCounts::Seller BaseCounts::SellerOf(const Context& module) {
    using Features = GameFeatureController;
    if (module.GetValueOrElse("tag", "") != BaseNames::TAG_GOLDMINE
        || FlagState(Features::FLAG_COMMERCE_MODULE_PURCHASABLE))
        return Seller::BASE;
    const int state = FlagState(Features::FLAG_COMMERCE_MODULE_UNPURCHASABLE_STATE);
    if (state == 0) return Seller::COIN_STORE;
    return state == 2 ? Seller::RANKS : Seller::NOBODY;
}

bool BaseCounts::CanBuild(const Context& module) { return HasRoom(module) && SellerOf(module) == Seller::BASE; }

int BaseCounts::CountUpgraded(const Context& module) {
    constexpr int MOST = 100'000;  // so that a sum can't overflow
    int count = 0;
    const Context* next = module.Exists("upgradesTo");
    for (int level = 0; next && level < 100; ++level) {
        count += std::clamp(next->GetValueOrElse("cur", 0), 0, MOST);
        next = next->Exists("upgradesTo");
    }
    return count;
}

bool BaseCounts::IsOffered(const Context& module) {
    using namespace BaseNames;
    const std::string tag = module.GetValueOrElse("tag", "");
    if (!CanBeBuilt(module)) return false;
    if (tag == TAG_WORKSHOP) return module.GetValueOrElse("cur", 0) < 1 && CountUpgraded(module) < 1;
    const bool isAlone = tag == TAG_GOLDMINE || tag == TAG_RESEARCH || tag == TAG_SHIPFACTORY || tag == TAG_REPAIRYARD
        || tag == TAG_OUTPOST || module.GetValueOrElse("produces", "") == RESOURCE_ZYN;
    return !isAlone || HasRoom(module);
}

int BaseCounts::FreeFor(const Context& module) {
    int cur = 0, max = 0;
    if (!IsOffered(module) || !module.TryGetValue("cur", cur) || !module.TryGetValue("max", max)) return 0;
    return std::max(std::max(max, 0) - std::max(cur, 0), 0);
}

}  // namespace qd
