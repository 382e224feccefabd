#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"

namespace qd {

namespace {

struct Row {
    BaseWork Work;
    std::string_view Building;  // the building that the work needs; empty: none
    bool NeedsPower = false;
    // The popup that tells the player that the base is attacked, by its name in "dialog.messagebox" in the data tree.
    std::string_view WhenAttacked = "buap";
    // The server may switch this feature off. The work isn't possible then.
    GameFeatureController::Flag Feature = GameFeatureController::FLAG_INVALID;
};

constexpr Row ROWS[] = {
    // clang-format off
    {.Work = BaseWork::BUILD, .Building = {}, .WhenAttacked = "buas"},
    {.Work = BaseWork::SHIPS, .Building = BaseNames::TAG_SHIPFACTORY, .NeedsPower = true},
    // The fleets' dialog opens even without power, as it shows the player what is wrong with the repair yard.
    {.Work = BaseWork::FLEETS, .Building = BaseNames::TAG_REPAIRYARD},
    {.Work = BaseWork::CRAFTING, .Building = BaseNames::TAG_WORKSHOP, .Feature = GameFeatureController::FLAG_CRAFTING},
    {.Work = BaseWork::INVENTORY, .Building = {}, .Feature = GameFeatureController::FLAG_CRAFTING},
    // clang-format on
};

struct Obstacle {
    std::string_view Message;
    Ref<ModuleController> Building;
};

Obstacle Find(BaseWork work) {
    const Row& row = *std::ranges::find(ROWS, work, &Row::Work);
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return {"gone", nullptr};
    if (row.Feature != GameFeatureController::FLAG_INVALID && base->FeatureState(row.Feature) == 0)
        return {"nocraft", nullptr};
    if (doors::RootView::BaseInCombat()) return {row.WhenAttacked, nullptr};
    if (row.Building.empty()) return {};
    const Ref<ModuleController> building = base->GetMainBaseObject<ModuleController>(row.Building);
    if (!building) return {"need", nullptr};
    return row.NeedsPower && !building->IsPowered() ? Obstacle{"unpowered", building} : Obstacle{};
}

}  // namespace

std::string WhyNot(BaseWork work) {
    const Obstacle obstacle = Find(work);
    return obstacle.Message.empty() ? "" : "[/dialog.messagebox." + std::string(obstacle.Message) + ".message]";
}

bool CheckAndTell(BaseWork work) {
    const Obstacle obstacle = Find(work);
    if (obstacle.Message.empty()) return true;
    doors::Popups::Add(
        {.Tag = std::string(obstacle.Message), .ContextPath = obstacle.Building ? obstacle.Building->Path() : ""});
    return false;
}

}  // namespace qd
