#include "Game/UIControllers/Hud/DesktopTopRightController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/Base/LocateModule.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(DesktopTopRightController)

static void WriteWork(std::string_view name, std::string_view icon) {
    Context::Root().SetPlainText("hud.currentWork.name", name);
    Context::Root().SetItem("hud.currentWork.iconSprite", icon);
}

// Shows what the building is working on: a ship, research, an item, or the repair of a fleet. If there is no such work,
// shows the building itself, which is being built or upgraded.
static void ShowWork(const Context& building, const std::string& tag) {
    if (const Context* fleet = tag == "repairfleet" ? building.Exists("repairing") : nullptr)
        return WriteWork(
            fleet->GetValueOrElse("name", ""), building.GetValueOrElse("type.iconSprite", "ui_common_emptysprite"));
    constexpr std::string_view MAKING[] = {"conship", "refitship", "research", "craft"};
    const Context* product = std::ranges::find(MAKING, tag) == std::end(MAKING) ? nullptr : building.Exists("product");
    const Context* shown = product ? product : &building;
    // for a recipe, shows the name and icon of its product
    for (const std::string_view key : {"type", "productType"})
        if (const Context* type = shown->Exists(key)) shown = type;
    const std::string icon = shown->GetNonEmptyStringOrElse(
        "iconSprite", building.GetValueOrElse("type.iconSprite", "ui_common_emptysprite"));
    WriteWork(StringUtil::StripHTML(shown->Process("[name]")),
        // a ship's own picture shows the skin that the player has chosen
        product ? product->GetNonEmptyStringOrElse("picture", icon) : icon);
}

void DesktopTopRightController::OnCreated() {
    ZelBehaviour::OnCreated();
    WriteWork("", "ui_common_emptysprite");
}

void DesktopTopRightController::OnFrame() {
    if (TimeManager::TimeFifthSecondPassed) UpdateQueueTimer();
}

void DesktopTopRightController::UpdateQueueTimer() {
    const Ref<BaseController> base = doors::RootView::Base();
    // the construction, research or repair that ends first, as a path in the data tree
    const std::string shortest = base ? base->Queues().GetShortestQueue() : "";
    if (!shortest.empty()) {
        mQueueTimer->Object().SetActive(true);
        const std::string queue = shortest.substr(1, shortest.rfind('.')),
                          path = "/instances.base." + Context::Root().GetValueOrElse(queue + "buildingId", "");
        if (mQueueTimer->Path() != path) mQueueTimer->SetPath(path);
        if (mWork->Path() != shortest) mWork->SetPath(shortest);
        if (const Context* building = Context::Root().Exists(path.substr(1)))
            ShowWork(*building, Context::Root().GetValueOrElse(queue + "contype", ""));
    }
    if (std::exchange(mQueueVisible, !shortest.empty()) != mQueueVisible && QueueTween) QueueTween->Play(mQueueVisible);
}

void DesktopTopRightController::OnQueueButtonPress() const {
    const std::string& path = mQueueTimer->Path();
    if (mQueueVisible) LocateModule(path.substr(path.rfind('.') + 1));
}

}  // namespace qd
