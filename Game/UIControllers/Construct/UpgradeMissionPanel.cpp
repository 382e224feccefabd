#include "Game/UIControllers/Construct/UpgradeMissionPanel.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(UpgradeMissionPanel)

// Finds an item that the next level needs and that the player doesn't have. If there are several, returns the last one
// in the list.
static const Context* MissingItem(const Context& nextLevel) {
    const Context* missing = nullptr;
    for (const std::string needs = nextLevel.GetValueOrElse("dependsOn", "");
        const std::string_view path : Split(needs, ','))
        if (const Context* need = path.empty() ? nullptr : Context::Root().Exists(path);
            need && need->GetValueOrElse("tag", "") == "Dependency" && need->GetValueOrElse("cur", 0) < 1)
            missing = need;
    return missing;
}

void UpgradeMissionPanel::Init(std::string_view moduleId, const Context& nextLevel) {
    const Context* item = MissingItem(nextLevel);
    Object().SetActive(item != nullptr);
    if (!item) return;
    mModuleId = moduleId;
    mDependencyItem = item->GetValueOrElse("type", "");
    if (const std::string path = "/objects." + mDependencyItem; m_Item->Path() != path) m_Item->SetPath(path);

    const auto* missions = FindInBase<MissionsController>();
    if (!missions || !missions->CurrentContext()) return;
    bool isInProgress = false;
    mMissionName.clear();
    for (const std::string_view key : missions->Node().Keys()) {
        const Context* mission = key.find("UPG") != key.npos ? missions->Node().Exists(key) : nullptr;
        if (!mission || mission->GetValueOrElse("type.item", "").find(mDependencyItem) == std::string::npos) continue;
        const std::string state = mission->GetValueOrElse("state", "");
        mMissionName = key;
        isInProgress = !state.empty() && state != "hide";
    }
    mStartMissionSection->SetActive(!isInProgress);
    mInProgressMissionSection->SetActive(isInProgress);
}

void UpgradeMissionPanel::OnStartMissionClicked() {
    // ignores a second tap, since the server would refuse a second order
    if (!mStarting->BeginWithAck(mModuleId)) return;
    doors::RootView::BaseComms()->TriggerModuleUpgradeMission(mModuleId);
    mStarting->NoteSent();
}

void UpgradeMissionPanel::OnViewMissionClicked() { OpenDialog<MissionHubInitData>(mMissionName); }

void UpgradeMissionPanel::OnGetDependencyItemClicked() {
    const Context* item = DefinitionOf(mDependencyItem);
    const int cost = item ? item->GetValueOrElse("cost.Coins", -1) : -1;
    if (cost < 0) return;
    const auto question = New<SpendConfirmInitData>(cost,
        Call::Make<&UpgradeMissionPanel::GetDependencyItemConfirmation>(this, mDependencyItem), &Object(),
        "dependency_purchase");
    question->AlwaysShow = true;
    question->At("objects." + mDependencyItem + ".cost.Coins");
    question->SetText("title", "[/s.purchase]")
        .SetText("text", Context::Filled("[/s.confirm_purchase_item]", {item->Process("[name]")}))
        .SetHideDisableCheckbox(true);
    UIManager::Inst().QueueDialog(question);
}

void UpgradeMissionPanel::GetDependencyItemConfirmation(std::string_view type) {
    const std::string item = fmt::format("objects.{}", type);
    // the player has got the item from a mission while the question was open
    if (Context::Root().GetValueOrElse(item + ".cur", 0) > 0)
        return PriceQuote::ShowNothingBought(fmt::format("[/{}.name:X]", item));
    PendingOrder::Send(
        fmt::format("[/objects.{}.cur]", type), [&] { doors::RootView::BaseComms()->PurchaseDependencyItem(type); });
}

}  // namespace qd
